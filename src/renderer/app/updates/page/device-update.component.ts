/*
 * Works out what the row of one device can offer: an update, a recovery or nothing. The inputs
 * bring the device and what the page allows, the updates service adds the state of the network and
 * of a running update, and computed values combine them, so the row follows each change. Settings
 * and chosen files are handed to the update flow, which asks the user about them.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { ShowFirmwareUpdateStep as Step } from '@shared/models';
import { BusyComponent } from '../../controls/busy.component';
import { ButtonComponent } from '../../controls/button/button.component';
import { appBridge } from '../../window/channels/app-bridge';
import { CountdownComponent } from '../../controls/countdown/countdown.component';
import { DesktopBridgeService } from '../../window/desktop-bridge.service';
import { displayName } from '../../devices/device-name';
import { IconComponent } from '../../controls/icon/icon.component';
import { LoggingService } from '../../window/logging.service';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';
import {
  type DeviceUpdateRow,
  isDeviceCanBeAutomaticallyUpdated,
  installedFirmware,
  isUpToDate,
  disableUpdateButton,
  isDeviceMustBeManuallyRecovered,
  updateTooltip,
} from '../device-update-row';
import { UpdateFlowService } from '../update-flow.service';
import { UpdatesService } from '../updates.service';

/**
 * Shared by all rows; the offer spreads one of them into a new object to add isDisabled, so these
 * stay unchanged.
 */
const offers = {
  update: { icon: 'update', text: 'Update', step: Step.ConfirmAndOptionsUpdate },
  recover: { icon: 'recover', text: 'Recover', step: Step.FirmwareRecovery },
} as const;

/** One device of the updates page: its firmware on the left, what can be done about it on the right. */
@Component({
  selector: 'app-device-update',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BusyComponent, ButtonComponent, CountdownComponent, IconComponent, TooltipDirective],
  templateUrl: './device-update.component.html',
  styleUrls: ['./update-row.css', './device-update.component.css'],
})
export class DeviceUpdateComponent {
  readonly device = input.required<DeviceUpdateRow>();
  readonly isAllowFromFile = input(false);
  readonly canPostpone = input(true);
  readonly isWindows10OrEarlier = input(false);

  protected readonly updates = inject(UpdatesService);
  protected readonly flow = inject(UpdateFlowService);
  protected readonly desktop = inject(DesktopBridgeService);
  private readonly log = inject(LoggingService);

  protected readonly name = computed(() => displayName(this.device()));
  protected readonly firmware = computed(() => installedFirmware(this.device()));
  protected readonly isDisabled = computed(() =>
    disableUpdateButton(this.device(), this.isWindows10OrEarlier()),
  );
  protected readonly tooltip = computed(() => this.tooltipFor(false));
  protected readonly fileTooltip = computed(() => this.tooltipFor(true));
  /**
   * Called without the second argument, so this text takes account of neither the Windows version
   * nor an update from a file.
   */
  protected readonly settingsTooltip = computed(() => updateTooltip(this.device()));

  protected readonly isUpToDate = computed(() => isUpToDate(this.device()));
  /** The one thing that the user most likely wants. */
  protected readonly offer = computed(() => {
    // Both are read before the first branch, so the offer is computed again when either changes,
    // whichever way it went before.
    const device = this.device();
    const isOnline = this.updates.isNetworkOnline();
    // Outside firmware update mode there is no recovery, only an update, and that needs the
    // network.
    if (!device.isInFirmwareUpdateMode)
      return isOnline && isDeviceCanBeAutomaticallyUpdated(device, isOnline)
        ? { ...offers.update, isDisabled: this.isDisabled() }
        : undefined;
    // While an update is running no recovery is offered, even to a device that is in firmware
    // update mode.
    if (this.updates.isUpdateRunning()) return undefined;
    // Stands before the network test below, so being offline doesn't by itself rule this recovery
    // out. Its button follows the full rule for disabling, not the battery alone.
    if (isDeviceMustBeManuallyRecovered(device, isOnline))
      return { ...offers.recover, isDisabled: this.isDisabled() };
    // Nothing but an empty battery keeps a device from being helped.
    return isOnline ? { ...offers.recover, isDisabled: device.isBatteryTooLowToUpdate } : undefined;
  });

  protected showSettings(): void {
    void this.flow.ask(this.device(), Step.SettingsWithoutUpdate);
  }

  protected async onFileSelect({ target }: Event): Promise<void> {
    const chooser = target as HTMLInputElement;
    // A missing or empty file list leaves file undefined, and the method ends before the flow is
    // involved.
    const [file] = chooser.files ?? [];
    if (!file) return;
    try {
      // The path is looked up inside the try as well, so a failure there is logged and reported to
      // the flow just like one from the question itself.
      await this.flow.askAboutFile(this.device(), appBridge().webUtils.getPathForFile(file));
    } catch (error) {
      this.log.error('device-update.component', 'onFileSelect', error);
      this.flow.fail();
    } finally {
      chooser.value = ''; // the same file can be chosen again
    }
  }

  /**
   * Reads the signals itself, so the computed tooltips that call it depend on the device and on
   * the Windows flag.
   */
  private tooltipFor(isFromFile: boolean): string {
    return updateTooltip(this.device(), { isWindows10OrEarlier: this.isWindows10OrEarlier(), isFromFile });
  }
}
