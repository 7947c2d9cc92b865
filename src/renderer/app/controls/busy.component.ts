import { ChangeDetectionStrategy, Component } from '@angular/core';

/** Something is under way, and its text says what: `<app-busy>Searching</app-busy>`. */
@Component({
  selector: 'app-busy',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<span class="spinner" aria-hidden="true"></span><ng-content />`,
  styles: `
    :host {
      display: inline-flex;
      align-items: center;
      gap: var(--space-2);
    }

    .spinner {
      flex: none;
      width: 1em;
      height: 1em;
      border: 2px solid currentcolor;
      border-right-color: transparent;
      border-radius: 50%;
      animation: turn 0.8s linear infinite;
    }

    @keyframes turn {
      to {
        transform: rotate(1turn);
      }
    }
  `,
})
export class BusyComponent {}
