/*
 * Draws one button that starts pairing with the dongle given in `device`. A click reads the id
 * from that input and takes one of two ways: a one-way message over IPC when `isDashboard` is set,
 * or else a direct call to DevicesService. The component keeps no state of its own, so the parent
 * decides through the inputs what is paired and when the button is locked.
 */
import { ChangeDetectionStrategy, Component, booleanAttribute, inject, input } from '@angular/core';
import { TrayDashboardEvents } from '@shared/events';
import { type SerializedDevice } from '@shared/models';
import { ButtonComponent } from '../../controls/button/button.component';
import { IpcWrapperService } from '../../window/channels/ipc-wrapper.service';
import { IconComponent } from '../../controls/icon/icon.component';
import { DevicesService } from '../devices.service';

/** Leads to the pairing page, which then searches with this dongle. */
@Component({
  selector: 'device-pairing-button',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonComponent, IconComponent],
  template: `
    <button type="button" appButton [disabled]="inCriticalState()" (click)="pairNewDevice()">
      <app-icon name="bluetooth" /> Pair new device
    </button>
  `,
  styles: `
    button {
      width: 100%;
      white-space: nowrap;
    }
  `,
})
export class DevicePairingButtonComponent {
  readonly device = input.required<SerializedDevice>();
  /** In the tray window, which has no pages of its own: the main window comes up. */
  readonly isDashboard = input(false, { transform: booleanAttribute });
  /**
   * While the parent sets this, the button is disabled and a click doesn't reach `pairNewDevice`.
   */
  readonly inCriticalState = input(false);

  private readonly devices = inject(DevicesService);
  private readonly ipc = inject(IpcWrapperService);

  protected pairNewDevice(): void {
    const { deviceId } = this.device();
    if (this.isDashboard()) this.ipc.send(TrayDashboardEvents.TrayPairDeviceClicked, deviceId);
    else void this.devices.openPairing(deviceId);
  }
}
