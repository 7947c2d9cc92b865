import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { type WindowType, windowPages } from '@shared/models';

/** Knows which pages there are. What would lead to a page that doesn't exist yet is not offered. */
@Injectable({ providedIn: 'root' })
export class PagesService {
  private readonly router = inject(Router);

  /** The address of a page without its child pages, such as "/pairing". */
  has(address: string): boolean {
    return this.router.config.some(({ path }) => `/${path}` === address);
  }

  hasWindow(type: WindowType): boolean {
    return this.has(`/${windowPages[type]}`);
  }
}
