/*
 * Puts the modal that edits pairings into the settings, for the device whose settings are open.
 * Both outputs go to `OpenSettings`, which notes an unpairing as saved and closes the dialog.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { OpenSettings } from '../devices/settings/dialogs/setting-dialogs';
import { EditPairingsModalComponent } from './dialogs/edit-pairings-modal.component';

/** The row "Paired devices" of the settings. */
@Component({
  selector: 'app-paired-devices-setting',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [EditPairingsModalComponent],
  template: `
    <app-edit-pairings-modal
      title="List of paired devices"
      advice="To unpair a device, ensure it is not currently connected to the Morva headset or speakerphone."
      [device]="settings.device()"
      (unpaired)="settings.addSaved('Paired devices')"
      (closed)="settings.closeDialog()"
    />
  `,
})
export class PairedDevicesSettingComponent {
  /**
   * Not private, because Angular templates cannot reach private members.
   */
  protected readonly settings = inject(OpenSettings);
}
