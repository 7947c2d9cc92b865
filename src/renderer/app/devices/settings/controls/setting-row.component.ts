import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IconComponent } from '../../../controls/icon/icon.component';
import { managedNote } from '../../../controls/managed-note';
import { TooltipDirective } from '../../../controls/tooltip/tooltip.directive';

/** One row of the settings: what it is called, what it does, and the control that its host places inside. */
@Component({
  selector: 'app-device-setting',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IconComponent, TooltipDirective],
  template: `
    <div class="name" [id]="nameId()">{{ name() }}</div>
    <p class="help">{{ helpText() }}</p>
    <div class="control" tooltipPlacement="top" [appTooltip]="hint()"><ng-content /></div>
    <div class="lock">
      @if (isLocked()) {
        <app-icon name="locked" tooltipPlacement="left" [appTooltip]="managedNote" />
      }
    </div>
  `,
  styleUrl: './setting-row.component.css',
  host: { '[class.dimmed]': 'isDimmed()' },
})
export class DeviceSettingComponent {
  readonly name = input.required<string>();
  /** Controls name themselves by this element. */
  readonly nameId = input.required<string>();
  readonly helpText = input('');
  readonly isLocked = input(false);
  readonly isDimmed = input(false);
  /** Why the control can't be used. */
  readonly hint = input('');
  protected readonly managedNote = managedNote;
}
