/*
 * Shows the current device of the devices service and leaves when there is none. While
 * `deviceSettingsOpen` is true, `device` holds on to the record it had; readiness, pairing button
 * and update offer follow this held record, whereas the display name follows the live one. Leaving
 * is a flag in the sidebar service, which also puts the class `leaving` on the host element.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  linkedSignal,
  signal,
} from '@angular/core';
import { TrayDashboardEvents } from '@shared/events';
import { type SerializedDevice } from '@shared/models';
import { ButtonComponent } from '../../controls/button/button.component';
import { IpcWrapperService } from '../../window/channels/ipc-wrapper.service';
import { AutoFocusDirective } from '../../controls/forms/auto-focus.directive';
import { IconComponent } from '../../controls/icon/icon.component';
import { OnboardingComponent } from '../../network/wizard/onboarding.component';
import { SidebarNpsService } from '../../page/sidebar/sidebar-nps.service';
import { UpdatesService } from '../../updates/updates.service';
import { isConnectedViaWrongPort } from '../device-kinds';
import { DevicesService } from '../devices.service';
import { DevicePairingButtonComponent } from '../shared/device-pairing-button.component';
import { PasswordProtectionComponent } from '../password/password-protection.component';
import { DevicePictureComponent } from '../pictures/device-picture.component';
import { DeviceUtilComponent } from '../shared/device-util.component';
import { DeviceDetailsComponent } from './device-details.component';

/** The page of the current device. */
@Component({
  selector: 'app-device',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AutoFocusDirective,
    ButtonComponent,
    DeviceDetailsComponent,
    DevicePairingButtonComponent,
    DevicePictureComponent,
    DeviceUtilComponent,
    IconComponent,
    OnboardingComponent,
    PasswordProtectionComponent,
  ],
  templateUrl: './device.component.html',
  styleUrl: './device.component.css',
  host: { '[class.leaving]': 'sidebar.isLeaving()' },
})
export class DeviceComponent {
  private readonly devices = inject(DevicesService);
  private readonly ipc = inject(IpcWrapperService);
  private readonly updates = inject(UpdatesService);
  protected readonly sidebar = inject(SidebarNpsService);

  protected readonly deviceSettingsOpen = signal(false);
  protected readonly currentDevice = this.devices.currentDevice;
  /** Behind the open settings the page keeps still. */
  protected readonly device = linkedSignal<
    { device?: SerializedDevice; isHeld: boolean },
    SerializedDevice | undefined
  >({
    source: () => ({ device: this.currentDevice(), isHeld: this.deviceSettingsOpen() }),
    // Open the settings on record 1, and an arriving record 2 is ignored until they close; then
    // the computation runs again and yields record 2. An unplugged device stays in place the same
    // way. With no earlier value to hold, the current device is taken even while held.
    computation: ({ device, isHeld }, previous) => (isHeld && previous?.value) || device,
  });
  /**
   * Reads the live record, so a new name appears even behind open settings.
   */
  protected readonly deviceDisplayName = computed(() => {
    const device = this.currentDevice();
    return device ? this.devices.getDisplayNameDividedByWhitespace(device) : [];
  });
  /**
   * Judged by the held record: a restart that begins while the settings are open doesn't change
   * the answer until they close. No device counts as not ready.
   */
  protected readonly isReady = computed(() => {
    const device = this.device();
    return (
      !!device && !device.isRestarting && !device.isInFirmwareUpdateMode && !isConnectedViaWrongPort(device)
    );
  });
  protected readonly shouldShowPairingButton = computed(() =>
    this.devices.shouldShowPairingButton(this.device()),
  );
  protected readonly update = computed(() => {
    const device = this.device();
    return device && this.updates.offerFor(device);
  });

  constructor() {
    // The device was unplugged, or nobody has chosen one. A new window may know the devices later than its page.
    effect(() => {
      // During 'asked' an empty list only means that no answer has come, and leaving then would
      // close the page of a device about to be listed. `loadDevices` adds the devices before it
      // sets 'known', so they can be found by then. After 'failed' the page leaves too.
      if (!this.currentDevice() && this.devices.listing() !== 'asked') this.sidebar.isLeaving.set(true);
    });
  }

  /**
   * Only sends the id; no result is awaited here.
   */
  protected updateClicked({ deviceId }: SerializedDevice): void {
    this.ipc.send(TrayDashboardEvents.TrayUpdateClicked, deviceId);
  }
}
