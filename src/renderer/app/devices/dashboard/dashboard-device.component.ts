/*
 * Draws one attached device beside the tray icon and turns clicks on it into IPC messages that
 * carry its id. What the template shows is computed from the device record passed in, from the
 * critical state and from the updates service. Two facts are missing from the record and are
 * looked up separately: whether the camera controller is supported and whether the Tilora view is
 * on. Both feed the window buttons, and these together with the update offer and the pairing
 * button decide whether there is anything to act on.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, resource } from '@angular/core';
import { TrayDashboardEvents } from '@shared/events';
import { type SerializedDevice, enumDeviceFeature } from '@shared/models';
import { ButtonComponent } from '../../controls/button/button.component';
import { IpcWrapperService } from '../../window/channels/ipc-wrapper.service';
import { CountdownComponent } from '../../controls/countdown/countdown.component';
import { IconComponent } from '../../controls/icon/icon.component';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';
import { UpdatesService } from '../../updates/updates.service';
import { displayName } from '../device-name';
import { injectDeviceWindows } from '../device-window';
import { reachableId } from '../device-kinds';
import { DevicesService } from '../devices.service';
import { DevicePairingButtonComponent } from '../shared/device-pairing-button.component';
import { DevicePictureComponent } from '../pictures/device-picture.component';
import { DeviceUtilComponent } from '../shared/device-util.component';
import { followTiloraView } from '../tilora-view';
import { windowButtons } from './window-buttons';

/** A spinner that only flashes looks like a fault. */
const SPINNER_MS = 1000;

/** One device beside the tray icon: how it is, and what is most likely wanted of it. */
@Component({
  selector: 'app-dashboard-device',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ButtonComponent,
    CountdownComponent,
    DevicePairingButtonComponent,
    DevicePictureComponent,
    DeviceUtilComponent,
    IconComponent,
    TooltipDirective,
  ],
  templateUrl: './dashboard-device.component.html',
  styleUrl: './dashboard-device.component.css',
  host: { '[class.idle]': 'inCriticalState()' },
})
export class DashboardDeviceComponent {
  readonly device = input.required<SerializedDevice>();
  /** When its firmware is going to be updated by itself. */
  readonly updateAt = input<Date>();
  readonly inCriticalState = input(false);

  private readonly ipc = inject(IpcWrapperService);
  private readonly devices = inject(DevicesService);
  private readonly updates = inject(UpdatesService);
  /**
   * The rest time keeps `opening` set for another second after the attempt to open a window has
   * ended, whether it worked or failed.
   */
  protected readonly windows = injectDeviceWindows(SPINNER_MS);

  protected readonly deviceDisplayName = computed(() => displayName(this.device()));
  protected readonly isBeingUpdated = computed(() => this.updates.isBeingUpdated(this.device()));
  /**
   * In the critical state no recovery is announced, whatever the updates service would say.
   */
  protected readonly deviceNeedsRecovery = computed(
    () => !this.inCriticalState() && this.updates.needsRecovery(this.device()),
  );
  /**
   * Only both conditions together withhold the offer. A device in update mode while nothing
   * critical runs still gets one, and so does an ordinary device during the critical state if the
   * updates service has one for it.
   */
  protected readonly update = computed(() => {
    const isOutOfReach = this.device().isInFirmwareUpdateMode && this.inCriticalState();
    return isOutOfReach ? undefined : this.updates.offerFor(this.device());
  });
  protected readonly shouldShowPairingButton = computed(() =>
    this.devices.shouldShowPairingButton(this.device()),
  );

  private readonly deviceId = computed(() => this.device().deviceId);
  /**
   * While the device restarts the parameter is undefined, so the loader doesn't run and there is
   * no value; once the id is back the question is asked again.
   */
  private readonly cameraController = resource({
    params: () => reachableId(this.device()),
    loader: ({ params: deviceId }) => this.devices.isFeatureSupported(deviceId, enumDeviceFeature.Video),
  });
  /**
   * Takes the input signal itself, not its value: a required input can't be read yet while the
   * fields are being initialised.
   */
  private readonly tiloraView = followTiloraView(this.device);
  /**
   * `hasValue()` has to come before `value()`, since reading the value of a failed resource
   * throws. Until the answer is there, the camera controller counts as unsupported.
   */
  protected readonly buttons = computed(() =>
    this.device().isRestarting
      ? []
      : windowButtons(this.device(), {
          isCameraControllerSupported: this.cameraController.hasValue() && this.cameraController.value(),
          isTiloraViewEnabled: this.tiloraView.isEnabled(),
        }),
  );

  protected readonly hasActions = computed(
    () => this.buttons().length > 0 || !!this.update() || this.shouldShowPairingButton(),
  );

  /**
   * A device in update mode is led to the updates instead of its own page, by the same message as
   * the update button sends.
   */
  protected deviceClicked(): void {
    if (this.device().isInFirmwareUpdateMode) this.updateClicked();
    else this.ipc.send(TrayDashboardEvents.TrayDeviceClicked, this.deviceId());
  }

  protected updateClicked(): void {
    this.ipc.send(TrayDashboardEvents.TrayUpdateClicked, this.deviceId());
  }
}
