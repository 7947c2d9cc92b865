/*
 * Offers the windows and settings of one device, or the one reason that keeps it from working.
 * Opening the settings passes the password gate, reads the rows from the device and puts them into
 * `settings`. That signal decides whether the settings are open: one effect derives `settingsOpen`
 * from it, another the state of the back button, and clearing it closes them. The protection state
 * is read on its own and read again whenever the devices service reports a password change.
 */
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  computed,
  effect,
  inject,
  input,
  model,
  resource,
  signal,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { type MorvaDeviceSetting, type SerializedDevice, WindowType } from '@shared/models';
import { type PasswordProtectionComponent } from '../password/password-protection.component';
import { ButtonComponent } from '../../controls/button/button.component';
import { HintComponent } from '../../controls/hint.component';
import { IconComponent } from '../../controls/icon/icon.component';
import { LoggingService } from '../../window/logging.service';
import { SidebarNpsService } from '../../page/sidebar/sidebar-nps.service';
import { SoftphoneService } from '../../settings/softphone.service';
import { ToastService } from '../../controls/toasts/toast.service';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';
import { UpdatesService } from '../../updates/updates.service';
import { isConnectedViaWrongPort, reachableId } from '../device-kinds';
import { noCameraController, restarting } from '../device-texts';
import { injectDeviceWindows } from '../device-window';
import { DevicesService } from '../devices.service';
import { DeviceSettingsComponent } from '../settings/device-settings.component';
import { followTiloraView } from '../tilora-view';

/** What can be done with a device: its windows, its settings, its softphones; or what keeps it from working. */
@Component({
  selector: 'app-device-details',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ButtonComponent,
    DeviceSettingsComponent,
    HintComponent,
    IconComponent,
    RouterLink,
    TooltipDirective,
  ],
  templateUrl: './device-details.component.html',
  styleUrl: './device-details.component.css',
})
export class DeviceDetailsComponent {
  readonly device = input.required<SerializedDevice>();
  /** Then that is what the user should see first. */
  readonly isUpdateOffered = input(false);
  /**
   * Follows `settings` through an effect. Writing false here from outside doesn't clear
   * `settings`, so that alone doesn't discard the rows.
   */
  readonly settingsOpen = model(false);
  readonly gate = input.required<PasswordProtectionComponent>();

  private readonly devices = inject(DevicesService);
  private readonly updates = inject(UpdatesService);
  private readonly log = inject(LoggingService);
  private readonly toasts = inject(ToastService);
  protected readonly WindowType = WindowType;
  protected readonly noCameraController = noCameraController;
  protected readonly windows = injectDeviceWindows();

  /** What keeps the device from working, if anything does. */
  protected readonly trouble = computed(() => {
    // The order decides which text wins: a device that restarts while in firmware update mode
    // reads as restarting, and one that needs recovery gets the advice to reconnect instead of the
    // news that it is being updated.
    const device = this.device();
    if (device.isRestarting) return restarting;
    if (this.updates.needsRecovery(device))
      return 'Try to disconnect and reconnect your device. If the problem persists, go to Updates to recover your device and retry the update.';
    if (device.isInFirmwareUpdateMode) return 'The device is being updated.';
    if (isConnectedViaWrongPort(device)) return 'Connect USB cable to the USB port labelled ‘PC’';
    return undefined;
  });

  private readonly deviceId = computed(() => this.device().deviceId);
  /**
   * A resource doesn't run its loader while its params are undefined, so a device without a
   * reachable id is not asked.
   */
  private readonly protection = resource({
    params: () => reachableId(this.device()),
    loader: ({ params: deviceId }) => this.devices.getDevicePasswordProtection(deviceId),
  });
  /**
   * While the first answer is pending, or when the read failed, there is no value and the flag in
   * the device's record stands in for it.
   */
  protected readonly isProtected = computed(() =>
    this.protection.hasValue() ? this.protection.value() : this.device().isSettingProtectionEnabled,
  );
  protected readonly tiloraView = followTiloraView(this.device);
  protected readonly cameraWindow = computed(() =>
    this.device().isZorDevice ? WindowType.CameraController : WindowType.Vidora,
  );
  /**
   * The two kind flags are not treated as opposites: a device with neither gets the controller,
   * one with `isNonZorDevice` doesn't, and one with only `isZorDevice` needs `isVideoSupported` as
   * well.
   */
  protected readonly showCameraController = computed(() => {
    const { isZorDevice, isNonZorDevice, isVideoSupported } = this.device();
    return !isNonZorDevice && (!isZorDevice || isVideoSupported);
  });
  protected readonly showEqualizer = computed(() => {
    const { isZorDevice, isMusicEqualizerSupported } = this.device();
    return isZorDevice && isMusicEqualizerSupported;
  });
  protected readonly softphoneList = toSignal(inject(SoftphoneService).getSoftphoneArrayObservable(), {
    initialValue: [],
  });

  /** The rows as they were read when the settings were opened. */
  protected readonly settings = signal<{ deviceId: string; rows: MorvaDeviceSetting[] } | undefined>(
    undefined,
  );
  protected readonly isOpeningSettings = signal(false);

  /**
   * `takeUntilDestroyed()`, `effect()` and `inject()` need an injection context, so these calls,
   * and the two private methods, have to run synchronously from here.
   */
  constructor() {
    this.devices.passwordProtectionChange
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.protection.reload());
    this.closeSettingsWithDevice();
    this.keepBackButtonInStep(inject(SidebarNpsService).isBackDisabled$);
  }

  protected openCameraController(): void {
    void this.windows.open(this.cameraWindow(), this.device());
  }

  protected async showDeviceSettings(): Promise<void> {
    // A second click while the password is being asked for or the rows are being read would
    // otherwise start another round.
    if (this.isOpeningSettings()) return;
    // Taken before the first await, because the input can move to another device while the user
    // types the password.
    const deviceId = this.deviceId();
    this.isOpeningSettings.set(true);
    try {
      // Asked every time: the device may have been protected on another computer.
      if (!(await this.gate().check())) return;
      const rows = await this.devices.getDeviceSettings(deviceId);
      // If the page went from device A to B during the read, the rows of A are dropped and nothing
      // opens.
      if (this.deviceId() === deviceId) this.settings.set({ deviceId, rows });
    } catch (error) {
      this.log.error('device-details.component', 'showDeviceSettings', error);
      // A device that was unplugged meanwhile has left the store; its error is logged, but advice
      // to reconnect it would only puzzle the user.
      if (this.devices.getDevice(deviceId))
        this.toasts.alertBottom('The settings could not be read. Reconnect the device and try again.');
    } finally {
      // Also reached when the gate refuses, so the button doesn't stay blocked.
      this.isOpeningSettings.set(false);
    }
  }

  /** Settings belong to the device that they were opened for. */
  private closeSettingsWithDevice(): void {
    // The effect writes a signal that it reads. With rows of A and device B, the first run clears
    // `settings` but still sets `settingsOpen` to true; the clearing triggers a second run, which
    // sets it to false.
    effect(() => {
      const settings = this.settings();
      if (settings && settings.deviceId !== this.deviceId()) this.settings.set(undefined);
      this.settingsOpen.set(!!settings);
    });
  }

  private keepBackButtonInStep(isBackDisabled$: SidebarNpsService['isBackDisabled$']): void {
    effect(() => isBackDisabled$.next(!!this.settings()));
    // The subject belongs to the service, and the effect ends with this component. Without this,
    // leaving with open settings would keep the back button disabled.
    inject(DestroyRef).onDestroy(() => isBackDisabled$.next(false));
  }
}
