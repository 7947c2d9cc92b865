import { ChangeDetectionStrategy, Component } from '@angular/core';

/** Shows three times how the corners are drawn to those of the whiteboard. */
@Component({
  selector: 'app-whiteboard-instructions',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <svg viewBox="0 0 180 112" aria-hidden="true">
      <path class="board" d="M22 14 158 8 160 98 20 90Z" />
      <path class="line blue" d="M36 32h26m36-2h34M36 42h18" />
      <path class="line red" d="M40 74q14-20 26-9t26-14 30-3" />
      <path class="line" d="M112 70h26m-26 9h18" />
      <path class="outline" d="M22 14 158 8 160 98 20 90Z" />
      <circle class="first" cx="22" cy="14" r="4" />
      <circle class="second" cx="158" cy="8" r="4" />
      <circle class="third" cx="160" cy="98" r="4" />
      <circle class="fourth" cx="20" cy="90" r="4" />
    </svg>
  `,
  styles: `
    :host {
      display: block;
    }

    svg {
      display: block;
      width: 100%;
    }

    .board {
      fill: var(--white);
      stroke: var(--line-strong);
      stroke-width: 3;
    }

    .line {
      fill: none;
      stroke: #3a4148;
      stroke-linecap: round;
      stroke-width: 3;
    }

    .blue {
      stroke: #2d6cb5;
    }

    .red {
      stroke: #c8443c;
    }

    .outline {
      fill: rgb(255 218 51 / 18%);
      stroke: var(--ink);
      stroke-dasharray: 4 3;
      stroke-width: 2;
      animation: outline 7s var(--ease) 3;
    }

    circle {
      fill: var(--yellow);
      stroke: var(--ink);
      stroke-width: 2;
      animation: 7s var(--ease) 3;
    }

    .first {
      animation-name: first;
    }

    .second {
      animation-name: second;
    }

    .third {
      animation-name: third;
    }

    .fourth {
      animation-name: fourth;
    }

    @keyframes outline {
      0%,
      10% {
        d: path('M56 34 124 34 124 74 56 74Z');
      }

      25% {
        d: path('M22 14 124 34 124 74 56 74Z');
      }

      40% {
        d: path('M22 14 158 8 124 74 56 74Z');
      }

      55% {
        d: path('M22 14 158 8 160 98 56 74Z');
      }

      70%,
      100% {
        d: path('M22 14 158 8 160 98 20 90Z');
      }
    }

    @keyframes first {
      0%,
      10% {
        translate: 34px 20px;
      }

      25% {
        translate: none;
      }
    }

    @keyframes second {
      0%,
      25% {
        translate: -34px 26px;
      }

      40% {
        translate: none;
      }
    }

    @keyframes third {
      0%,
      40% {
        translate: -36px -24px;
      }

      55% {
        translate: none;
      }
    }

    @keyframes fourth {
      0%,
      55% {
        translate: 36px -16px;
      }

      70% {
        translate: none;
      }
    }
  `,
})
export class WhiteboardInstructionsComponent {}
