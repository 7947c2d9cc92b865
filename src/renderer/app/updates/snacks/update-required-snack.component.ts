/*
 * Names the device, or tells the number of devices, that must be connected differently before they
 * can be updated. The list belongs to the snack service, which opens this notice; the notice only
 * reads it, for its wording and to dismiss itself when nothing is left.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject } from '@angular/core';
import { Router } from '@angular/router';
import { ButtonComponent } from '../../controls/button/button.component';
import { IconComponent } from '../../controls/icon/icon.component';
import { SnackCardComponent } from '../../controls/toasts/snack-card.component';
import { SnackInjectionToken } from '../../controls/toasts/snack-ref-adapter';
import { SnackStore } from '../../controls/toasts/snack-store';
import { UpdateSnackService } from './update-snack.service';

/** Some devices need an update that can't be installed over their present connection. */
@Component({
  selector: 'app-update-required-snack',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonComponent, IconComponent, SnackCardComponent],
  providers: [SnackStore],
  template: `
    <app-snack-card>
      <app-icon slot="icon" name="exclamation" />
      There is a firmware update available for {{ which() }} to the computer using a Morva Bluetooth adapter
      or USB cable to start the update.
      <ng-container slot="buttons">
        <button appButton="quiet" (click)="snack.minify()">Minimize</button>
        <button appButton="quiet" (click)="navigateToUpdate()">Go to updates</button>
      </ng-container>
    </app-snack-card>
  `,
})
export class UpdateRequiredSnackComponent {
  protected readonly snack = inject(SnackStore);
  private readonly router = inject(Router);
  /**
   * A read-only view of the service's signal, so a list set there reaches an open notice without
   * opening it again.
   */
  private readonly devices = inject(UpdateSnackService).requiredDevicesToUpdate;

  /**
   * Fills the middle of the template's sentence, so it must end where "to the computer" can
   * follow. Three devices give "3 Morva devices. Connect each device", a single one its name and
   * "Connect your device".
   */
  protected readonly which = computed(() => {
    const devices = this.devices();
    return devices.length === 1
      ? `${devices[0].deviceName}. Connect your device`
      : `${devices.length} Morva devices. Connect each device`;
  });

  constructor() {
    const ref = inject(SnackInjectionToken);
    // Reading the signal here subscribes the effect to it: when the service takes in an empty
    // list, the notice closes.
    effect(() => {
      if (this.devices().length === 0) ref.dismiss();
    });
  }

  protected navigateToUpdate(): void {
    void this.router.navigateByUrl('/updates');
  }
}
