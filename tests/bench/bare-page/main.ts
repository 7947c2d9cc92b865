/*
 * Starts an Angular page that holds one button, with change detection that runs without zone.js.
 */
import { ChangeDetectionStrategy, Component, provideZonelessChangeDetection } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';

@Component({
  selector: 'bare-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<button>Bare</button>`,
})
class BarePage {}

void bootstrapApplication(BarePage, { providers: [provideZonelessChangeDetection()] });
