import { ChangeDetectionStrategy, Component } from '@angular/core';

/**
 * A page of the main window: the rail on the left, the page's sheet beside it.
 *
 *   <app-main-page>
 *     <sidebar />
 *     <h1>Settings</h1>
 *     …
 *   </app-main-page>
 *
 * With the class `filled`, what stands in it covers the whole sheet and scrolls by itself.
 */
@Component({
  selector: 'app-main-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ng-content select="sidebar" />
    <main data-tone="light"><ng-content /></main>
  `,
  styles: `
    :host {
      display: flex;
      height: 100%;
    }

    main {
      flex: 1;
      position: relative;
      min-width: 0;
      margin-top: var(--frame-height);
      padding: var(--space-6) var(--space-7) max(var(--space-6), var(--notices));
      overflow: auto;
      border-top-left-radius: var(--radius-lg);
      background: var(--page);
    }

    /* Nothing moves aside when a scroll bar comes; the room for it is taken from the margin. */
    :host(:not(.filled)) main {
      padding-right: calc(var(--space-7) - var(--space-3));
      scrollbar-gutter: stable;
    }
  `,
})
export class MainPageComponent {}
