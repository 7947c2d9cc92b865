/*
 * Announces scheduled updates and dismisses itself once none is left. One signal from the updates
 * service drives both the wording and the dismissal. A single device is named with a countdown to
 * its time; otherwise only the number of devices is told.
 */
import { ChangeDetectionStrategy, Component, effect, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { ButtonComponent } from '../../controls/button/button.component';
import { CountdownComponent } from '../../controls/countdown/countdown.component';
import { IconComponent } from '../../controls/icon/icon.component';
import { SnackCardComponent } from '../../controls/toasts/snack-card.component';
import { SnackInjectionToken } from '../../controls/toasts/snack-ref-adapter';
import { SnackStore } from '../../controls/toasts/snack-store';
import { UpdatesService } from '../updates.service';

/** Some devices are going to be updated by themselves. */
@Component({
  selector: 'app-update-countdown-snack',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonComponent, CountdownComponent, IconComponent, SnackCardComponent],
  providers: [SnackStore],
  template: `
    <app-snack-card>
      <app-icon slot="icon" name="exclamation" />
      @if (schedules().length === 1) {
        The {{ schedules()[0].deviceName }} will automatically update in
        <app-countdown [to]="schedules()[0].updateAt" over="a moment" /> if the device is not in use.
      } @else {
        {{ schedules().length }} devices are scheduled to automatically update when the devices are not in
        use.
      }
      During the update you will not be able to use Morva Pallex.
      <ng-container slot="buttons">
        <button appButton="quiet" (click)="snack.minify()">Minimize</button>
        <button appButton="quiet" (click)="navigateToUpdate()">More options</button>
      </ng-container>
    </app-snack-card>
  `,
})
export class UpdateCountdownSnackComponent {
  /**
   * Comes from this component's own providers, so each snack has a store to itself.
   */
  protected readonly snack = inject(SnackStore);
  private readonly router = inject(Router);
  /**
   * The observable has to emit on subscribing, or toSignal throws; the template can therefore read
   * the length at once.
   */
  protected readonly schedules = toSignal(inject(UpdatesService).automaticFirmwareUpdates$, {
    requireSync: true,
  });

  constructor() {
    // Fetched outside the effect, because inject() needs the injection context of the constructor.
    const ref = inject(SnackInjectionToken);
    // Runs once at the start too, which covers a list that became empty while this component was
    // still being loaded.
    effect(() => {
      if (this.schedules().length === 0) ref.dismiss();
    });
  }

  protected navigateToUpdate(): void {
    // Going to the page doesn't dismiss the snack; here only an empty list does that.
    void this.router.navigateByUrl('/updates');
  }
}
