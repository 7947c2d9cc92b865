/*
 * Shows the postponement choices as radio buttons and passes the picked number of minutes to the
 * update flow. Which choices there are follows from when the device's update was first scheduled
 * and from whether the computer is managed. The current choice comes in with the input, so no copy
 * of it is kept here.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { CountdownComponent } from '../../controls/countdown/countdown.component';
import { postponeOffer } from '../postponement';
import { type Postponement } from '../update-flow';
import { UpdateFlowService } from '../update-flow.service';
import { UpdateRulesService } from '../update-rules.service';
import { UpdatesService } from '../updates.service';

/** How long an automatic update can still be put off. */
@Component({
  selector: 'app-postpone-options',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CountdownComponent],
  template: `
    <div role="radiogroup" aria-label="Postpone by">
      @for (option of offer().options; track option.minutes) {
        <label>
          <input
            type="radio"
            name="postpone"
            [disabled]="option.isDisabled ?? false"
            [checked]="postponement().choice === option.minutes"
            (change)="flow.chooseWhen(option.minutes)"
          />
          {{ option.text }}
        </label>
      }
    </div>
    @if (offer().limit; as limit) {
      <p>You can postpone the automatic update for up to <app-countdown [to]="limit" /> in total.</p>
    }
  `,
  styles: `
    div {
      display: grid;
      gap: var(--space-3);
      margin-block: var(--space-2) var(--space-4);
    }

    label {
      display: flex;
      align-items: center;
      gap: var(--space-2);
    }
  `,
})
export class PostponeOptionsComponent {
  readonly postponement = input.required<Postponement>();

  protected readonly flow = inject(UpdateFlowService);
  private readonly rules = inject(UpdateRulesService);
  /**
   * With requireSync, toSignal throws unless a value arrives on subscribing; in return the signal
   * has no undefined to handle.
   */
  private readonly isManagedByOndrix = toSignal(inject(UpdatesService).isManagedByOndrix$, {
    requireSync: true,
  });
  /**
   * Either source is enough. A managed computer loses the choice of not updating at all.
   */
  private readonly isManaged = computed(
    () => this.isManagedByOndrix() || this.rules.areAutomaticUpdatesPrescribed(),
  );
  /**
   * Another choice with the same Date object leaves this value equal, so the offer isn't computed
   * again.
   */
  private readonly firstScheduled = computed(() => this.postponement().device.firstScheduleUpdate);
  /**
   * First scheduled 6 hours ago, an update has 240 of its 600 minutes left: "4 hours" is disabled,
   * the shorter times stay open.
   */
  protected readonly offer = computed(() => postponeOffer(this.firstScheduled(), this.isManaged()));
}
