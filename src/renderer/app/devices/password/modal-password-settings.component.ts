/*
 * Picks the password step that the settings dialog shows and guards what the user has typed in it.
 * The step stays 'opening' until it is known whether the device is protected; from then on a value
 * in `chosen` goes before the default derived from that answer. Saving records the change with the
 * open settings and closes the dialog.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  resource,
  signal,
  viewChild,
} from '@angular/core';
import { BusyComponent } from '../../controls/busy.component';
import { ButtonComponent } from '../../controls/button/button.component';
import { DevicesService } from '../devices.service';
import { protectEdits } from '../protect-edits';
import { OpenSettings } from '../settings/dialogs/setting-dialogs';
import { BootstrapModalComponent } from '../../controls/dialogs/bootstrap-modal.component';
import { DevicePasswordComponent, type PasswordChange } from './device-password.component';

/** The password of a device's settings, in those settings. */
@Component({
  selector: 'modal-password-settings',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BootstrapModalComponent, BusyComponent, ButtonComponent, DevicePasswordComponent],
  templateUrl: './modal-password-settings.component.html',
  styles: `
    p + app-device-password {
      margin-top: var(--space-4);
    }
  `,
})
export class ModalPasswordSettingsComponent {
  protected readonly settings = inject(OpenSettings);
  private readonly devices = inject(DevicesService);
  protected readonly form = viewChild(DevicePasswordComponent);

  private readonly isDeviceProtected = resource({
    loader: () => {
      const { deviceId, isSettingProtectionEnabled } = this.settings.device();
      // A failed request falls back to the flag the device object already carries, so the step can
      // still leave 'opening'.
      return this.devices.getDevicePasswordProtection(deviceId).catch(() => isSettingProtectionEnabled);
    },
  });
  protected readonly chosen = signal<PasswordChange | undefined>(undefined);
  /**
   * With nothing chosen, a protected device gives 'choice' and an unprotected one gives 'create'.
   */
  protected readonly step = computed(() => {
    if (!this.isDeviceProtected.hasValue()) return 'opening';
    return this.chosen() ?? (this.isDeviceProtected.value() ? 'choice' : 'create');
  });

  constructor() {
    // Must run in the constructor, because it injects services. While no form is rendered, the
    // optional call counts as no entries.
    protectEdits(
      () => this.settings.device().deviceId,
      () => !!this.form()?.hasEntries(),
    );
  }

  protected onSaved(): void {
    this.settings.addSaved('Password protection');
    this.settings.closeDialog();
  }
}
