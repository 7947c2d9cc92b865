/*
 * Drives NotifierService with fakes for settings, platform and windows, and looks at what reaches
 * showNotification. The fake clicks a notice at once, so the page behind the click is recorded
 * along with title, text and icon. A table with every show method is run in four states to find
 * out which conditions drop which notice. The other tests cover repetition, click targets,
 * pictures and the advice for an error.
 */
import { appSettingKeys, enumDeviceErrorStatus } from '@shared/models';
import { describe, expect, it } from 'vitest';
import { NotifierService } from './notifier.service';

/**
 * One notice as the fake window service received it: the icon is cut down to its file name, and
 * opens holds window type and page, as in 'Main show-update'.
 */
interface Shown {
  title: string;
  text: string;
  icon?: string;
  silent: boolean;
  opens?: string;
}

/**
 * The two setting keys also serve as labels in the table below and as keys of the compared
 * objects.
 */
const { KEY_PALLEX_NOTIFICATIONS: all, KEY_MICROPHONE_POSITIONING_ALERTS: arm } = appSettingKeys;

/**
 * Builds a new notifier with its own list for each call, so a device told of in one case doesn't
 * count in the next. Settings named in off read as false, all others as true.
 */
function desk({ off = [] as string[], isInCriticalState = false, platform = 'win32' } = {}) {
  const shown: Shown[] = [];
  let opened: string | undefined;
  const notifier = new NotifierService(
    { getSetting: (key) => ({ value: !off.includes(key) }) },
    { getPlatformCode: () => platform, getAsset: (path) => path },
    {
      isInCriticalState,
      openWindow: async (type, _options, context) => {
        opened = `${type} ${context}`;
        return 1;
      },
      showNotification: (title, text, clicked, icon, silent) => {
        // Cleared first, or a notice without a click handler would seem to open the page of the
        // one before it.
        opened = undefined;
        // The handler doesn't wait for openWindow, but the fake has no await before it sets
        // opened, so the value is there for the next line.
        clicked?.();
        shown.push({ title, text, icon: icon?.split(/[\\/]/).pop(), silent, opens: opened });
      },
    },
  );
  return { notifier, shown };
}

/**
 * In update mode, because the firmware-mode notice ignores any other device; the device-access
 * notice uses the name and the status.
 */
const device = {
  deviceName: 'X',
  errorStatus: enumDeviceErrorStatus.OtherError,
  isInFirmwareUpdateMode: true,
};

/** Each notice, and what keeps it from being shown. */
const notices: [name: string, show: (notifier: NotifierService) => void, droppedBy: string[]][] = [
  ['forced update', (n) => n.showForcedFirmwareUpdateNotification('X', 'five minutes'), [all, 'critical']],
  ['postponed update', (n) => n.showPostponeForcedFirmwareUpdateNotification('On a call'), [all]],
  ['firmware update', (n) => n.showFirmwareUpdateNotification('X'), [all, 'critical']],
  ['software update', (n) => n.showAppUpdateNotification(), [all]],
  ['microphone arm', (n) => n.showBoomPositionNotification(false), [all, arm]],
  ['low battery', (n) => n.showBatteryLowNotification('X', { levelInPercent: 54 }), [all]],
  ['managed setting', (n) => n.showManagedDeviceSetting('X'), [all]],
  ['device access', (n) => n.showDeviceAccessIssueNotification(device), []],
  ['firmware mode', (n) => n.showFDUDeviceDetectedNotification(device), ['critical']],
  ['feedback reminder', (n) => n.showNpsTimerNotification('X'), []],
  ['feedback on attach', (n) => n.showNpsOnAttachNotification('X'), []],
];

describe('a notice', () => {
  it.each(notices)('of %s is dropped by its own conditions only', (_name, show, droppedBy) => {
    const isShown = (state: Parameters<typeof desk>[0]) => {
      const { notifier, shown } = desk(state);
      show(notifier);
      return shown.length === 1;
    };
    // Comparing all four states at once catches a condition too many as well as one missing. The
    // microphone arm, for example, must be dropped by either setting, but not by the critical
    // state.
    expect({
      [all]: !isShown({ off: [all] }),
      [arm]: !isShown({ off: [arm] }),
      critical: !isShown({ isInCriticalState: true }),
      nothing: !isShown({}),
    }).toEqual({
      [all]: droppedBy.includes(all),
      [arm]: droppedBy.includes(arm),
      critical: droppedBy.includes('critical'),
      nothing: false,
    });
  });

  it('of update mode comes once for each device', () => {
    const { notifier, shown } = desk();
    // The third device is an equal copy. Devices are remembered as objects and not by their
    // contents, so three calls give two notices.
    for (const one of [device, device, { ...device }]) notifier.showFDUDeviceDetectedNotification(one);
    expect(shown).toHaveLength(2);
  });

  it('leads to the page that it is about', () => {
    const { notifier, shown } = desk();
    notifier.showFirmwareUpdateNotification('X');
    notifier.showNpsTimerNotification('X');
    notifier.showBatteryLowNotification('X', { levelInPercent: 54 });
    expect(shown).toEqual([
      {
        title: 'Firmware Update',
        text: 'Your X device has a new firmware update available',
        icon: 'morva-update-notification-win.png',
        silent: false,
        opens: 'Main show-update',
      },
      {
        title: 'Device Feedback',
        text: 'Please give a rating for device: X',
        icon: 'morva-information-notification-win.png',
        silent: true,
        opens: 'Main show-give-feedback',
      },
      {
        title: 'Low Battery Warning',
        text: 'Your X needs charging. Battery at 54%',
        icon: 'morva-battery-low-notification-win.png',
        silent: false,
        opens: undefined,
      },
    ]);
  });

  it('has a picture of its own on Windows only', () => {
    const { notifier, shown } = desk({ platform: 'darwin' });
    notifier.showAppUpdateNotification();
    // The silence belongs to the notice and stays the same on another platform; only the picture
    // goes.
    expect(shown[0]).toMatchObject({ silent: true, icon: undefined });
  });

  // The last status has no advice of its own and shows the fallback text, which contains the
  // status by name.
  it.each([
    [
      'FileNotAvailable',
      'X could not be accessed. Re-attach the device and make sure to have internet access.',
    ],
    [
      'DeviceInfoError',
      'X could not be accessed. Re-attach and make sure device is connected to correct port.',
    ],
    ['FileNotAccessible', "X could not be accessed due to 'FileNotAccessible'. Retry!"],
  ] as const)('says what to do about %s', (status, text) => {
    const { notifier, shown } = desk();
    notifier.showDeviceAccessIssueNotification({
      deviceName: 'X',
      errorStatus: enumDeviceErrorStatus[status],
    });
    expect(shown[0].text).toBe(text);
  });

  it('of a device in firmware-update mode needs a device in that mode', () => {
    const { notifier, shown } = desk();
    notifier.showFDUDeviceDetectedNotification({ isInFirmwareUpdateMode: false });
    expect(shown).toEqual([]);
  });
});
