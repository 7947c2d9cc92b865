/*
 * Counts the days since a product was first attached and shows a rating prompt once enough have
 * passed, unless the product has been rated. An attach puts the product on a stored list, a timer
 * later compares the dates on that list with two day counts from the settings, and a rating closes
 * the entry. The stored list is the shared state: it is read afresh for each step and changed in
 * one place, so no copy in memory can fall behind. The windows hear of the list after an attach or
 * a rating, but not after a prompt.
 */
import {
  appSettingKeys,
  type ConnectedDevices,
  npsDevicesKeys,
  PallexFeatureToggles,
  timing,
} from '@shared/models';
import { type Clock, every, systemClock } from '../../helpers/time';
import { wholeDaysBetween } from './days';
import { type WindowEventsSenderService } from '../windows/window-events-sender.service';
import { type DeviceAdapter } from '../devices/device-adapter';
import { findProduct, type NpsDevices, productOf, storedProduct, withProduct } from './nps-devices';
import { type DevicesService } from '../devices/devices.service';
import { type FeatureToggleService } from '../settings/feature-toggle.service';
import { type NotifierService } from '../windows/notifier.service';
import { type AppSettingsService } from '../settings/app-settings.service';
import { type StorageService } from '../settings/storage.service';
import { storedList } from '../settings/stored-list';

/** Asks people, twice at most, what they think of a product that they have had for a while. */
export class NpsService {
  private readonly daysBeforeFirst: number;
  private readonly daysBeforeSecond: number;

  constructor(
    private readonly storage: Pick<StorageService, 'getItem' | 'keepItems'>,
    private readonly settings: Pick<AppSettingsService, 'getSetting'>,
    private readonly devices: Pick<
      DevicesService,
      'getDevice' | 'getAllDevices' | 'deviceAttachEvent' | 'deviceDetachEvent'
    >,
    private readonly notifier: Pick<NotifierService, 'showNpsTimerNotification'>,
    private readonly windows: Pick<WindowEventsSenderService, 'SetCountNPS' | 'UpdateDevicesNPS'>,
    private readonly features: Pick<FeatureToggleService, 'isFeatureEnabled'>,
    private readonly clock: Clock = systemClock,
  ) {
    // Both day counts are read once, so a changed setting counts only for a service that is built
    // later. Text that is not a number becomes NaN, and as no comparison with NaN holds, that
    // prompt would not come due.
    this.daysBeforeFirst = Number(settings.getSetting(appSettingKeys.KEY_NPS_DAYSBETWEEN_1st).value);
    this.daysBeforeSecond = Number(settings.getSetting(appSettingKeys.KEY_NPS_DAYSBETWEEN_2nd).value);
    devices.deviceAttachEvent.subscribe((device) => this.setNpsDeviceOnAttach(device));
    devices.deviceDetachEvent.subscribe(() => this.updateTopBar());
    // The interval starts only after the first check, so that check comes after NPS_DELAY and not
    // a whole interval later.
    clock.after(timing.NPS_DELAY, () => {
      this.checkConnectedForNPSUpdate();
      every(clock, timing.NPS_INTERVAL, () => this.checkConnectedForNPSUpdate());
    });
  }

  getStoredNpsDevicesList(): NpsDevices {
    const stored = this.storage.getItem<Partial<NpsDevices>>(npsDevicesKeys.KEY_NPS_DEVICES_LIST);
    return { connectedDevices: storedList(stored?.connectedDevices, storedProduct) };
  }

  isFeedbackActionEnabled(): Promise<boolean> {
    return this.features.isFeatureEnabled(PallexFeatureToggles.FEEDBACK_ACTION);
  }

  /**
   * The rating is stored for the product, not for the single device. An id that is not attached
   * changes nothing.
   */
  setNpsRating(deviceId: string): void {
    const device = this.devices.getDevice(deviceId);
    if (!device) return;
    this.tellWindows(this.change(device, { has_Been_Rated: true }));
    this.updateTopBar();
  }

  /** Tells the windows how many of the attached devices nobody has rated. */
  updateTopBar(): void {
    const list = this.getStoredNpsDevicesList();
    // A product without an entry gives undefined here and so counts as not rated.
    const isRated = (device: DeviceAdapter) => findProduct(list, productOf(device))?.has_Been_Rated;
    this.windows.SetCountNPS(this.devices.getAllDevices().filter((device) => !isRated(device)).length);
  }

  private setNpsDeviceOnAttach(device: DeviceAdapter): void {
    const known = findProduct(this.getStoredNpsDevicesList(), productOf(device));
    // A date that is already there stays, so plugging a device in again neither restarts the
    // waiting time nor clears a rating.
    if (!known?.first_Time_Seen)
      this.tellWindows(this.change(device, { first_Time_Seen: this.now, has_Been_Rated: false }));
    // Needed for known products too, as the number of attached devices has changed.
    this.updateTopBar();
  }

  private checkConnectedForNPSUpdate(): void {
    if (!this.settings.getSetting(appSettingKeys.KEY_ENABLE_FEEDBACK).value) return;
    if (!this.settings.getSetting(appSettingKeys.KEY_PALLEX_NOTIFICATIONS).value) return;
    for (const device of this.devices.getAllDevices()) this.askAbout(device);
  }

  private askAbout(device: DeviceAdapter): void {
    // Read again for each device: if two attached ones share an entry, the second already finds
    // the date stored for the first and does not bring up the same prompt.
    const entry = findProduct(this.getStoredNpsDevicesList(), productOf(device));
    const prompt = entry && this.duePrompt(entry);
    if (!prompt) return;
    this.notifier.showNpsTimerNotification(device.deviceName);
    // The name of the due prompt is also the field that takes its date, which is what keeps it
    // from coming due again.
    this.change(device, { [prompt]: this.now });
  }

  /**
   * Gives the field name of the prompt to show, or a falsy value. With daysBeforeFirst at 14, 13
   * whole days since first_Time_Seen give false and 14 give 'first_shown_notification'. The second
   * wait runs from the day of the first prompt, not from the first attach.
   */
  private duePrompt(entry: ConnectedDevices) {
    const { has_Been_Rated, first_Time_Seen, first_shown_notification, second_shown_notification } = entry;
    const isPast = (days: number, since: string | null) => wholeDaysBetween(since, this.clock.now()) >= days;
    if (has_Been_Rated) return undefined;
    if (!first_shown_notification)
      return isPast(this.daysBeforeFirst, first_Time_Seen) && 'first_shown_notification';
    if (!second_shown_notification)
      return isPast(this.daysBeforeSecond, first_shown_notification) && 'second_shown_notification';
    return undefined;
  }

  /**
   * Returns the list as changed, so that callers can pass it to the windows without reading it
   * back.
   */
  private change(device: DeviceAdapter, change: Partial<ConnectedDevices>): NpsDevices {
    const list = withProduct(this.getStoredNpsDevicesList(), productOf(device), change);
    // Also on a full disk nobody is to be asked again every half hour.
    this.storage.keepItems([[npsDevicesKeys.KEY_NPS_DEVICES_LIST, list]]);
    return list;
  }

  private tellWindows({ connectedDevices }: NpsDevices): void {
    this.windows.UpdateDevicesNPS(connectedDevices);
  }

  private get now(): string {
    return new Date(this.clock.now()).toISOString();
  }
}
