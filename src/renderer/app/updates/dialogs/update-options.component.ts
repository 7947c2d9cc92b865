/*
 * Turns an update question into a microphone switch and a set of dropdown lists. Both are derived
 * from the question input, and what the user changes goes to the update flow instead of being
 * stored here. The switch is bound to the value in the question, whereas a dropdown is given its
 * choice as a default option.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { DropdownControlComponent } from '../../controls/forms/dropdown-control.component';
import { IconComponent } from '../../controls/icon/icon.component';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';
import { type UpdateQuestion } from '../update-flow';
import { UpdateFlowService } from '../update-flow.service';
import { microphoneSwitch, optionLists } from '../update-options';

/** What comes with the new firmware: languages, regions, and whether a camera has its microphone on. */
@Component({
  selector: 'app-update-options',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DropdownControlComponent, IconComponent, TooltipDirective],
  template: `
    @if (microphone(); as option) {
      <label class="row">
        {{ option.name }} on {{ question().device.deviceName }}
        <input
          type="checkbox"
          role="switch"
          [checked]="!!option.value"
          (change)="flow.chooseOption({ ...option, value: !option.value })"
        />
      </label>
    }
    <!-- A list shows what was chosen when it was made: another prescribed choice makes another list. -->
    @for (list of lists(); track list.isManaged ? list.guid + list.chosen?.id : list.guid) {
      <div class="row">
        <app-dropdown-control
          [dropdownLabel]="list.label"
          [dropdownOptions]="list.options"
          [defaultOption]="list.chosen"
          [disabled]="list.isManaged"
          (selectedOption)="flow.chooseOption({ guid: list.guid, name: list.guid, value: +$event.id })"
        />
        @if (list.isManaged) {
          <app-icon name="locked" [appTooltip]="list.managedNote" />
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--space-3);
    }

    :host:not(:empty) {
      padding-top: var(--space-3);
    }

    .row {
      display: flex;
      align-items: end;
      justify-content: space-between;
      gap: var(--space-3);
    }

    app-dropdown-control {
      flex: 1;
    }

    app-icon {
      margin-bottom: var(--space-2);
    }
  `,
})
export class UpdateOptionsComponent {
  /**
   * Input signals compare by identity: it takes a new question object to recompute the switch and
   * the lists, and a change made inside the old one goes unnoticed.
   */
  readonly question = input.required<UpdateQuestion>();

  protected readonly flow = inject(UpdateFlowService);
  /**
   * A falsy result leaves the switch out. On a change the flow gets a copy of the option with the
   * value negated, and the object held here stays as it was.
   */
  protected readonly microphone = computed(() => microphoneSwitch(this.question()));
  /**
   * A list that isn't managed is tracked by its guid alone, so the user's own pick keeps the same
   * dropdown in place.
   */
  protected readonly lists = computed(() => optionLists(this.question()));
}
