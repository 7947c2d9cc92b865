/*
 * Draws one row with an icon, a title and a switch whose position comes from the parent alone. A
 * click is cancelled before the checkbox can keep its new state, and the opposite of the current
 * input goes out instead; the row changes once the parent passes a new value in.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IconComponent } from '../../controls/icon/icon.component';
import { type IconName } from '../../controls/icon/icons';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';

/**
 * Shared by the whole module, so that each label finds its own input however many rows stand on
 * the page.
 */
let count = 0;

/**
 * Something that the camera does or doesn't. The switch only tells the user's wish: it moves when the camera has
 * followed. What stands inside comes before the switch.
 */
@Component({
  selector: 'camera-controller-feature-control',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IconComponent, TooltipDirective],
  template: `
    <label [for]="id" [appTooltip]="tooltip()" tooltipPlacement="bottom-left">
      <app-icon [name]="icon()" /> {{ cameraControllerTitle() }}
    </label>
    <ng-content />
    <input
      type="checkbox"
      role="switch"
      [id]="id"
      [checked]="isToggleEnabled()"
      [disabled]="isDisabled()"
      (click)="$event.preventDefault(); toggleState.emit(!isToggleEnabled())"
    />
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--space-1);
      min-height: 2.75rem;
      padding-inline: var(--space-4);
    }

    label {
      display: flex;
      flex: 1;
      align-items: center;
      gap: var(--space-3);
      min-width: 0;
    }

    app-icon {
      font-size: 1.125rem;
    }

    input {
      margin-left: var(--space-2);
    }
  `,
})
export class CameraControllerFeatureControlComponent {
  readonly icon = input.required<IconName>();
  readonly cameraControllerTitle = input.required<string>();
  readonly isToggleEnabled = input.required<boolean>();
  readonly isDisabled = input(false);
  readonly tooltip = input('');
  /**
   * With isToggleEnabled at false a click emits true, and a second click before the parent has
   * changed the input emits true again.
   */
  readonly toggleState = output<boolean>();

  /**
   * Counted up before use: the first row gets camera-feature-1, the second camera-feature-2.
   */
  protected readonly id = `camera-feature-${++count}`;
}
