import { HashLocationStrategy } from '@angular/common';
import { Injectable } from '@angular/core';

/** Pages move by their own links only: without a history, a mouse's "back" button leaves the page where it is. */
@Injectable()
export class NoHistoryLocationStrategy extends HashLocationStrategy {
  override pushState(state: unknown, title: string, path: string, queryParams: string): void {
    this.replaceState(state, title, path, queryParams);
  }
}
