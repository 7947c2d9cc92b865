/*
 * Decides whether a desktop notice may be shown and hands it to the window service with its text,
 * picture and click target. A show method picks an entry of the notices table and words the
 * message; notify then checks the entry's conditions against the settings and the critical state,
 * and calls showNotification if they hold. A click on a notice with a page opens the main window
 * with that page as context. Between calls, only the devices already told of update mode are
 * remembered.
 */
import { EventsDescriptor } from '@shared/events';
import { appSettingKeys, enumDeviceErrorStatus, type MorvaAppSetting, WindowType } from '@shared/models';
import { type PageContext } from './page-context';
import { type WindowService } from './window.service';

/**
 * File names below /icons/. A notice refers to them by key, so a picture can be exchanged here
 * alone.
 */
const icons = {
  update: 'morva-update-notification-win.png',
  armGood: 'morva-boom-arm-good-notification-win.png',
  armBad: 'morva-boom-arm-bad-notification-win.png',
  battery: 'morva-battery-low-notification-win.png',
  information: 'morva-information-notification-win.png',
};

/** What may keep a notice from being shown. */
type Condition = 'notifications are on' | 'arm alerts are on' | 'not critical';

interface Notice {
  readonly title: string;
  readonly icon: keyof typeof icons;
  /**
   * All of them must hold: the arm notices need both settings on. An empty list, as for device
   * access, lets the notice through even while notifications are switched off.
   */
  readonly when: readonly Condition[];
  /**
   * Left out, it counts as false.
   */
  readonly silent?: boolean;
  /** The page that a click leads to. */
  readonly page?: PageContext;
}

/**
 * The check with satisfies finds a misspelt icon or condition when compiling, yet keeps the exact
 * keys, so notices.forcedUpdate is known to exist. Entries without a page, such as batteryLow, do
 * nothing of ours on a click.
 */
const notices = {
  forcedUpdate: {
    title: 'Firmware Update',
    icon: 'update',
    when: ['notifications are on', 'not critical'],
    page: EventsDescriptor.ShowUpdatesPage,
  },
  postponedUpdate: {
    title: 'Firmware update postponed',
    icon: 'update',
    when: ['notifications are on'],
    page: EventsDescriptor.ShowUpdatesPage,
  },
  firmwareUpdate: {
    title: 'Firmware Update',
    icon: 'update',
    when: ['notifications are on', 'not critical'],
    page: EventsDescriptor.ShowUpdatesPage,
  },
  appUpdate: {
    title: 'Software Update',
    icon: 'update',
    when: ['notifications are on'],
    silent: true,
    page: EventsDescriptor.ShowUpdatesPage,
  },
  armGood: {
    title: 'Microphone notification',
    icon: 'armGood',
    when: ['notifications are on', 'arm alerts are on'],
  },
  armBad: {
    title: 'Microphone notification',
    icon: 'armBad',
    when: ['notifications are on', 'arm alerts are on'],
  },
  batteryLow: { title: 'Low Battery Warning', icon: 'battery', when: ['notifications are on'] },
  managedSetting: {
    title: 'New Managed Device Setting',
    icon: 'information',
    when: ['notifications are on'],
  },
  deviceAccess: { title: 'Device Access Info', icon: 'information', when: [] },
  firmwareMode: {
    title: 'Your Morva device did not update correctly',
    icon: 'information',
    when: ['not critical'],
    page: EventsDescriptor.ShowUpdatesPage,
  },
  feedbackReminder: {
    title: 'Device Feedback',
    icon: 'information',
    when: [],
    silent: true,
    page: EventsDescriptor.ShowFeedbackPage,
  },
  feedbackOnAttach: { title: 'Device Feedback', icon: 'information', when: [] },
} satisfies Record<string, Notice>;

interface NamedDevice {
  readonly deviceName: string;
}

/** Raises the desktop notifications. A notice that can't be shown now is dropped, not kept for later. */
export class NotifierService {
  /**
   * Holds the device objects weakly, so it keeps none of them alive. A device that comes back as a
   * new object is told of again.
   */
  private readonly toldOfUpdateMode = new WeakSet<object>();

  constructor(
    private readonly settings: {
      getSetting(key: appSettingKeys): Pick<MorvaAppSetting, 'value'> | undefined;
    },
    private readonly utility: { getPlatformCode(): string; getAsset(path: string): string },
    private readonly windows: Pick<WindowService, 'showNotification' | 'openWindow' | 'isInCriticalState'>,
  ) {}

  /**
   * The start time goes into the text as given: 'five minutes' ends it with "will start after five
   * minutes".
   */
  showForcedFirmwareUpdateNotification(deviceName: string, startTime: string): void {
    this.notify(
      notices.forcedUpdate,
      `An automatic update for your ${deviceName} will start after ${startTime}`,
    );
  }

  showPostponeForcedFirmwareUpdateNotification(message: string): void {
    this.notify(notices.postponedUpdate, message);
  }

  showFirmwareUpdateNotification(deviceName: string): void {
    this.notify(notices.firmwareUpdate, `Your ${deviceName} device has a new firmware update available`);
  }

  showAppUpdateNotification(): void {
    this.notify(notices.appUpdate, 'There is a software update available for Morva Pallex');
  }

  showBoomPositionNotification(isPositionGood: boolean): void {
    if (isPositionGood) this.notify(notices.armGood, 'The microphone boom arm is correctly positioned.');
    else
      this.notify(
        notices.armBad,
        'The microphone boom arm is incorrectly positioned. Please adjust the boom arm.',
      );
  }

  showBatteryLowNotification(deviceName: string, { levelInPercent }: { levelInPercent: number }): void {
    this.notify(notices.batteryLow, `Your ${deviceName} needs charging. Battery at ${levelInPercent}%`);
  }

  showManagedDeviceSetting(deviceName: string): void {
    this.notify(
      notices.managedSetting,
      `Your organisation admin has pushed a device setting for ${deviceName} that needs to be applied`,
    );
  }

  showDeviceAccessIssueNotification(device: NamedDevice & { errorStatus: number }): void {
    this.notify(
      notices.deviceAccess,
      `${device.deviceName} could not be accessed${advice(device.errorStatus)}`,
    );
  }

  /** Once for each device: during an update this is tried in vain, and again afterwards. */
  showFDUDeviceDetectedNotification(device: { readonly isInFirmwareUpdateMode: boolean }): void {
    if (!device.isInFirmwareUpdateMode || this.toldOfUpdateMode.has(device)) return;
    const isShown = this.notify(
      notices.firmwareMode,
      'Try to disconnect and then reconnect your device. If the problem persists, go to Updates to resolve the issue.',
    );
    // Entering the device before the answer is known would lose its notice for good whenever the
    // critical state dropped it.
    if (isShown) this.toldOfUpdateMode.add(device);
  }

  showNpsTimerNotification(deviceName: string): void {
    this.notify(notices.feedbackReminder, `Please give a rating for device: ${deviceName}`);
  }

  showNpsOnAttachNotification(deviceName: string): void {
    this.notify(notices.feedbackOnAttach, `Please give a rating for newly attached device: ${deviceName}`);
  }

  /** Answers whether it may be shown now. */
  private notify({ title, icon, when, silent = false, page }: Notice, message: string): boolean {
    // An empty list passes, since every answers true for it. The first condition that fails drops
    // the notice before anything is sent.
    if (!when.every((condition) => this.holds(condition))) return false;
    // Only Windows shows a picture beside the program's own.
    const path =
      this.utility.getPlatformCode() === 'win32' ? this.utility.getAsset(`/icons/${icons[icon]}`) : undefined;
    // The page is bound to the handler here, but nothing opens until the click. Without a page,
    // undefined is passed in place of a handler.
    this.windows.showNotification(
      title,
      message,
      page && (() => this.showWindowWithContext(page)),
      path,
      silent,
    );
    // Says that the conditions held and the request was made, not that the user saw the notice.
    return true;
  }

  private holds(condition: Condition): boolean {
    // There is no default case on purpose of the types: under strict null checks, a condition
    // added without a case here doesn't compile.
    switch (condition) {
      case 'notifications are on':
        return this.isOn(appSettingKeys.KEY_PALLEX_NOTIFICATIONS);
      case 'arm alerts are on':
        return this.isOn(appSettingKeys.KEY_MICROPHONE_POSITIONING_ALERTS);
      case 'not critical':
        // Read anew for each notice, so one that was dropped can pass as soon as the critical
        // state has ended.
        return !this.windows.isInCriticalState;
    }
  }

  private isOn(key: appSettingKeys): boolean {
    // Only a stored true counts as on. A missing setting, or another value such as the text
    // 'true', drops the notice.
    return this.settings.getSetting(key)?.value === true;
  }

  private showWindowWithContext(page: PageContext): void {
    // The promise is let go, as the click handler has nothing to do once the window is open.
    void this.windows.openWindow(WindowType.Main, null, page);
  }
}

/**
 * Continues the sentence "X could not be accessed", so each answer brings its own full stop or
 * leading space.
 */
function advice(errorStatus: number): string {
  if (errorStatus === enumDeviceErrorStatus.FileNotAvailable)
    return '. Re-attach the device and make sure to have internet access.';
  if (errorStatus === enumDeviceErrorStatus.DeviceInfoError)
    return '. Re-attach and make sure device is connected to correct port.';
  // Reads the enum backwards, from number to name. A number without a name is printed itself.
  return ` due to '${enumDeviceErrorStatus[errorStatus] ?? errorStatus}'. Retry!`;
}
