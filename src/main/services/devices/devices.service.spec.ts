/*
 * Runs the devices service against simulated devices and checks what callers and windows get to
 * see. Each test starts a fresh set of services, plugs devices in through desk.commands, and waits
 * with until for a push or a state, because attaching goes on in the background. Calls to a device
 * can be made to fail once or to stall, which shows what the service does without an answer. The
 * groups go from attaching and detaching through pictures, single operations and settings to the
 * network.
 */
import {
  deviceSettingGuids,
  enumAPIReturnCode,
  enumDeviceFeature,
  enumGalleryVideoMode,
  enumNetworkInterface,
} from '@shared/models';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';

import { type DeviceServices, startDeviceServices, until } from '../../../../tests/support/device-services';

/**
 * Replaced before each test. A test that needs other assets ends this one and starts its own under
 * the same name, so that afterEach ends the one in use.
 */
let desk: DeviceServices;
beforeEach(async () => {
  desk = await startDeviceServices();
});
afterEach(() => desk.end());

describe('attach and detach', () => {
  it('gets to know a headset, shows it, then tells the other services', async () => {
    const told: unknown[] = [];
    // Notes the channels that have been pushed at the moment of the event, not at the end of the
    // test. That is what proves the order: the window has its device and battery messages before
    // other services hear of the device.
    desk.devices.deviceAttachEvent.subscribe(({ deviceName }) => {
      told.push(deviceName, ...desk.pushes.map(([channel]) => channel));
    });
    const id = await desk.attach('altus-65');
    await until(() => told.length);
    expect(told).toEqual(['Morva Altus 65', 'device-attached', 'device-battery-update']);
    expect(desk.devices.getDevice(id)).toMatchObject({
      customName: 'Morva Altus 65',
      firmwareVersion: { self: '2.4.0' },
      batteryStatus: { levelInPercent: 64, isCharging: false },
      isMusicEqualizerSupported: true,
      isResetSupported: true,
      isVideoSupported: false,
    });
  });

  it('lists 200 devices that come in a burst, each once, and a silent one delays only itself', async () => {
    // The first id is the one that will hang, so 199 others remain to be announced.
    const [silent, ...others] = desk.commands.attachMany(200);
    // Has to be set before the first wait, while the name has not been asked for yet.
    desk.commands.stallNext(silent, 'getUserDefinedDeviceNameAsync');
    await until(() => desk.pushed('device-attached').length === others.length);
    const serialNumbers = desk.devices.getAllDevices().map(({ serialNumber }) => serialNumber);
    // 200 are listed although 199 have been pushed: the silent device is in the list while its
    // attach is still waiting.
    expect(serialNumbers).toHaveLength(200);
    expect(new Set(serialNumbers).size).toBe(200);
    // Unplugging must also clear a device whose attach never finished, which brings the list down
    // to 199.
    desk.commands.detach(silent);
    await until(() => desk.devices.getAllDevices().length === others.length);
  });

  it('forgets a device that is unplugged while it is being attached', async () => {
    const id = desk.commands.attach('altus-65');
    const [{ handle }] = desk.simulated('altus-65').desk.attached;
    // A promise that never settles holds the attach at this question, so that the detach surely
    // falls in the middle of it.
    const question = vi.spyOn(handle, 'isFeatureSupportedAsync').mockReturnValue(new Promise(() => {}));
    // Without this wait the detach could come before the attach has begun to question the device.
    await until(() => question.mock.calls.length);
    desk.commands.detach(id);
    await until(() => desk.pushed('device-dettached').length);
    expect(desk.devices.getAllDevices()).toEqual([]);
    // The detach is told although the device was never shown; an attach that carried on after it
    // would leave a push here.
    expect(desk.pushed('device-attached')).toEqual([]);
  });

  // Each of these calls is refused once during the attach. The device must be listed all the same,
  // with that one piece of knowledge lacking.
  it.each([
    'getUserDefinedDeviceNameAsync',
    'isFeatureSupportedAsync',
    'getImagePathAsync',
    'getBatteryStatusAsync',
  ])('attaches a device that refuses %s', async (call) => {
    const id = desk.commands.attach('altus-65');
    desk.commands.failNext(id, call);
    await until(() => desk.pushed('device-attached').length);
    expect(desk.devices.getAllDevices()).toHaveLength(1);
  });

  it.each(['isFeatureSupportedAsync', 'getImageThumbnailPathAsync', 'getExtendedBatteryStatusAsync'])(
    'shows a device that never answers %s',
    async (call) => {
      // Only the timeouts are faked; other means of waiting stay real, so promises and the
      // simulation can go on between the steps.
      vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
      try {
        desk.commands.stallNext(desk.commands.attach('altus-65'), call);
        await until(() => {
          // Each look moves the clock on by 100 ms, so the time limit on the stalled call runs out
          // without the test having to know how long it is.
          vi.advanceTimersByTime(100);
          return desk.pushed('device-attached').length;
        });
      } finally {
        // Belongs in finally: after a failed wait the next tests would otherwise inherit a clock
        // that stands still.
        vi.useRealTimers();
      }
    },
  );

  it('shows a camera on a Mac that never tells where its whiteboard is shared', async () => {
    // A copy of process with another platform, in place before the device is attached, as the
    // stalled settings call matters for a Mac.
    vi.stubGlobal('process', { ...process, platform: 'darwin' });
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    try {
      desk.commands.stallNext(desk.commands.attach('vidora-50'), 'getSettingsAsync');
      await until(() => {
        vi.advanceTimersByTime(100);
        return desk.pushed('device-attached').length;
      });
    } finally {
      vi.useRealTimers();
      vi.unstubAllGlobals();
    }
  });

  it('tells everyone of a detach before the call returns, even of an id that it does not know', () => {
    const gone: string[] = [];
    desk.devices.deviceDetachEvent.subscribe((id) => gone.push(id));
    // Deliberately not awaited: the checks below run in the same turn, so they fail if the detach
    // is told only after an await.
    void desk.devices.detachVideoDevice('99');
    expect(gone).toEqual(['99']);
    expect(desk.pushed('device-dettached')).toEqual([['99']]);
  });

  it('names a headset and its dongle to each other for as long as both are there', async () => {
    // Plugging in this one model brings two devices, the dongle and the headset behind it, hence
    // the wait for a list of two.
    await desk.attach('nexo-400');
    await until(() => desk.devices.getAllDevices().length === 2);
    // The names are exchanged after the listing, so the length of the list alone is no sign that
    // they are there.
    await until(() => desk.devices.getAllDevices()[1].pairedWithName);
    // The list keeps the order of arrival, with the dongle first.
    const [dongle, headset] = desk.devices.getAllDevices();
    expect(headset.parentDeviceId).toBe(dongle.deviceId);
    // Crosswise: the dongle carries the headset's name and the headset the dongle's, each with the
    // custom name before the built-in one.
    expect([dongle.pairedWithName, headset.pairedWithName]).toEqual([
      headset.customName || headset.deviceName,
      dongle.customName || dongle.deviceName,
    ]);
    // The simulation takes the number, while the service keeps ids as strings.
    desk.commands.detach(Number(headset.deviceId));
    await until(() => desk.devices.getAllDevices().length === 1);
    // The same dongle object is updated in place. Without a partner the name becomes an empty
    // string, not undefined.
    expect(dongle.pairedWithName).toBe('');
    expect(desk.pushed('device-updated').at(-1)).toMatchObject([{ pairedWithName: '' }, false]);
  });

  it('makes up for a dongle that comes after its headset', async () => {
    await desk.attach('nexo-400');
    await until(() => desk.pushed('device-attached').length === 2);
    const [{ deviceId }, headset] = desk.devices.getAllDevices();
    // This is the SDK's own object, which is what the attach and detach calls of the service take,
    // not the adapter.
    const dongle = desk.devices.getDeviceType(deviceId)!;
    void desk.devices.detachZorDevice(dongle);
    // Cleared by hand, so that the name found below can only come from the second attach.
    headset.pairedWithName = '';
    // Says yes to this one feature and no to the rest, which is what makes the headset count as
    // connected without support.
    vi.spyOn(dongle, 'isFeatureSupportedAsync').mockImplementation(
      async (feature) => feature === enumDeviceFeature.Nexo390Dongle,
    );
    await desk.devices.attachZorDevice(dongle);
    // The late dongle has to correct an entry that was already listed: the headset is changed and
    // pushed again, though nothing happened to the headset itself.
    expect(headset).toMatchObject({
      pairedWithName: dongle.deviceName,
      isConnectedWithBLEWithoutSupport: true,
    });
    expect(desk.pushed('device-updated').at(-1)).toMatchObject([{ deviceId: headset.deviceId }, false]);
  });
});

it('shows a device before its picture has come from the cloud, and the picture when it has', async () => {
  let deliver = (_path: string) => {};
  // The services from beforeEach must end first, or two sets would run side by side and afterEach
  // would end only the second.
  await desk.end();
  desk = await startDeviceServices({
    assets: {
      ...desk.around.assets,
      downloadHiResDeviceImage: () => new Promise<string>((resolve) => (deliver = resolve)),
    },
  });
  const id = String(desk.commands.attach('altus-65'));
  await until(() => desk.pushed('device-attached').length);
  expect(desk.devices.getDevice(id)).toMatchObject({ isImageOptimized: false });
  deliver('/pictures/altus.png');
  await until(() => desk.pushed('device-updated').length);
  expect(desk.pushed('device-updated')).toMatchObject([
    [{ deviceId: id, isImageOptimized: true, deviceImageUrl: '/pictures/altus.png' }, false],
  ]);
});

describe('operations', () => {
  // For an unknown id an operation either resolves to a harmless value, rejects, or throws before
  // it returns a promise. Callers depend on which one it is, so a change from one way to another
  // breaks them.
  it('keeps the three ways of not serving a device apart', async () => {
    const { devices } = desk;
    await expect(devices.getPanTiltAsync('99')).resolves.toBeNull();
    await expect(devices.getScenaraMode('99')).resolves.toBe(enumGalleryVideoMode.Off);
    // Rejects with a bare string, not an Error, so toBe compares the text itself.
    await expect(devices.getWizardMode('99')).rejects.toBe('getWizardMode() is not supported by this device');
    // Wrapped in a function because the error is thrown at the call; with rejects there would be
    // no promise to look at.
    expect(() => devices.getVideoModeConfigAsync('99')).toThrow(
      new Error('getVideoModeConfigAsync() is not supported by this device'),
    );
    expect(() => devices.fw_updateFirmware('99', 'file')).toThrow(new Error('Unknown deviceType'));
    await expect(devices.fw_getFirmwareVersion('99')).rejects.toBe('Unknown deviceType');
    await expect(devices.getDeviceNamedAssetImagePath('99', 'front')).resolves.toBe('FILE_NOT_FOUND');
  });

  // These are orders, so a missing device has to be an error: a quiet success would let a window
  // report something done that never happened. A camera that is there but has no such call
  // resolves to a falsy value instead.
  it.each([
    ['restoreVideoRoomDefaultsAsync', []],
    ['setZoomAsync', [3]],
    ['bt_clearPairingList', []],
  ] as const)("doesn't call %s done when there is no such device", async (order, args) => {
    // Taking a method out of the object loses its this, which is why it is run through call below.
    const give = desk.devices[order] as (id: string, ...args: readonly unknown[]) => Promise<unknown>;
    await expect(give.call(desk.devices, '99', ...args)).rejects.toThrow('Device not found');
    const deskCamera = await desk.attachCamera('vidora-20'); // has other orders for the same
    await expect(give.call(desk.devices, deskCamera, ...args)).resolves.toBeFalsy();
  });

  it('passes a question to the device that it is about', async () => {
    const id = await desk.attach('altus-65');
    await expect(desk.devices.isFeatureSupported(id, enumDeviceFeature.BusyLight)).resolves.toBe(true);
    await expect(desk.devices.isFeatureSupported('99', enumDeviceFeature.BusyLight)).resolves.toBe(false);
    await expect(desk.devices.getCameraControls(id)).resolves.toEqual({
      cameraControls: [],
      ptzControls: [],
    });
  });

  // Each question gets a neutral answer, with version 0.0.0 and empty lists, so that callers need
  // no special case for such a device.
  it('knows a device that speaks another protocol, and asks it nothing', async () => {
    const id = await desk.attach('classic-20');
    expect(desk.devices.getDevice(id)).toMatchObject({ isNonZorDevice: true, canReadDeviceSettings: false });
    await expect(desk.devices.fw_getFirmwareVersion(id)).resolves.toMatchObject({ self: '0.0.0' });
    await expect(desk.devices.fw_getLatestFirmwareInformation(id)).resolves.toEqual([]);
    await expect(desk.devices.getFilteredDeviceSettings(id)).resolves.toEqual([]);
  });
});

describe('settings', () => {
  it('reads back what was written, and tells the new name', async () => {
    const id = await desk.attach('altus-65');
    const before = await desk.devices.getFilteredDeviceSettings(id);
    const name = before.find((row) => row.name === 'Headset name')!;
    await expect(desk.devices.setDeviceSettings(id, [{ ...name, currValue: 'Ada' }])).resolves.toBe(0);
    // The write resolves before the new name has been read back from the device, so the name needs
    // a wait of its own.
    await until(() => desk.devices.getDevice(id)?.customName === 'Ada');
    expect(desk.pushed('device-updated')).toMatchObject([[{ customName: 'Ada' }, true]]);
    const after = await desk.devices.getFilteredDeviceSettings(id);
    expect(after.find(({ guid }) => guid === name.guid)?.currValue).toBe('Ada');
  });

  it('keeps the name of a device that refuses to tell it after a write', async () => {
    const id = await desk.attach('altus-65');
    // Set after the attach, since attaching asks for the name as well and would use up the
    // failure.
    desk.commands.failNext(Number(id), 'getUserDefinedDeviceNameAsync');
    // Even an empty list of settings leads to a fresh read of the name and a push.
    await desk.devices.setDeviceSettings(id, []);
    await until(() => desk.pushed('device-updated').length);
    expect(desk.pushed('device-updated')).toMatchObject([[{ customName: 'Morva Altus 65' }, true]]);
  });

  it('tells the windows of a new name and whether there is a password', async () => {
    const id = await desk.attach('vidora-50');
    // The read fails after the rename, yet the push must carry the name that was just given rather
    // than the old one.
    desk.commands.failNext(Number(id), 'getUserDefinedDeviceNameAsync'); // still storing the name
    await desk.devices.renameDevice(id, 'Meeting Room 2');
    await desk.devices.protectSettings(id, 'Sesame-1');
    // An empty password takes the protection off again, as the last push shows.
    await desk.devices.protectSettings(id, '');
    expect(desk.pushed('device-updated')).toMatchObject([
      [{ customName: 'Meeting Room 2' }, true],
      [{ isSettingProtectionEnabled: true }, false],
      [{ isSettingProtectionEnabled: false }, false],
    ]);

    desk.commands.failNext(Number(id), 'setPasswordProvisioningAsync');
    // A refused password must reach the caller and leave the flag as it was, here false.
    await expect(desk.devices.protectSettings(id, 'Sesame-1')).rejects.toBeDefined();
    expect(desk.devices.getDevice(id)).toMatchObject({ isSettingProtectionEnabled: false });
  });

  it('tells a failed read from a device that has none', async () => {
    const id = await desk.attach('altus-65');
    // Without a code the failure counts as a real one and reaches the caller. With Not_Supported,
    // further down, the device merely has no settings of its own and the rows of the program still
    // come.
    desk.commands.failNext(Number(id), 'getSettingsAsync');
    await expect(desk.devices.getFilteredDeviceSettings(id)).rejects.toBeDefined();
    desk.commands.failNext(Number(id), 'getSettingsAsync', enumAPIReturnCode.Not_Supported);
    const rows = await desk.devices.getFilteredDeviceSettings(id);
    expect(rows.at(-1)?.name).toBe('Product registration');
  });

  it('does not call a write or a reset done when there is no such device', async () => {
    // These two resolve to an error code instead of rejecting, so a caller has to look at the
    // result.
    await expect(desk.devices.setDeviceSettings('99', [])).resolves.toBe(enumAPIReturnCode.Device_Unknown);
    await expect(desk.devices.restoreDefaultSettings('99')).resolves.toBe(enumAPIReturnCode.Device_Unknown);
    await expect(desk.devices.getFilteredDeviceSettings('99')).resolves.toEqual([]);
  });

  it('ends with the rows of the program, without the certificate that the cloud keeps waiting', async () => {
    await desk.end();
    // The assets of the ended desk are reused with one function replaced by a promise that never
    // settles; the rows must come without it.
    desk = await startDeviceServices({
      assets: { ...desk.around.assets, getRegulatoryCertificationUrl: () => new Promise<never>(() => {}) },
    });
    const rows = await desk.devices.getFilteredDeviceSettings(await desk.attach('altus-65'));
    expect(rows.slice(-2).map(({ name }) => name)).toEqual([
      'divider_ProductRegistration',
      'Product registration',
    ]);
  });

  it('shows the room boundary of a camera by its name', async () => {
    const id = await desk.attach('vidora-50');
    const camera = desk.devices.getDeviceType(id)!;
    // Stored with its measures, 300 by 400, but the row has to show the name of the template.
    await camera.setRoomBoundaryDefaultAsync({ name: 'Small room', width: 300, depth: 400 });
    const rows = await desk.devices.getFilteredDeviceSettings(id);
    const row = rows.find(({ guid }) => guid === deviceSettingGuids.ROOM_BOUNDARY_TEMPLATE);
    expect(row?.currValue).toBe('Small room');
  });

  it('offers the ways to share a whiteboard, but not on a Mac', async () => {
    const id = await desk.attach('vidora-50', { productID: 9288 });
    const isOffered = async () => {
      const rows = await desk.devices.getFilteredDeviceSettings(id);
      return rows.some(({ guid }) => guid === deviceSettingGuids.WHITEBOARD_SHARING_MODE);
    };
    expect(await isOffered()).toBe(true);
    vi.stubGlobal('process', { ...process, platform: 'darwin' });
    const isOfferedOnMac = await isOffered();
    // The real platform is put back before the check, so a failed expectation doesn't leave a Mac
    // behind for later tests.
    vi.unstubAllGlobals();
    expect(isOfferedOnMac).toBe(false);
  });
});

describe('network', () => {
  it('tells the interfaces of a camera and pushes the one that changes', async () => {
    const id = await desk.attach('vidora-50');
    const device = desk.devices.getDevice(id)!;
    expect(device.networkInterfaces?.map(({ type }) => type)).toEqual(['bluetooth', 'wifi', 'ethernet']);
    // Six pairs of capital hex digits with colons between them, whatever form the device reports.
    expect(device.networkInterfaces?.every(({ mac }) => /^([0-9A-F]{2}:){5}[0-9A-F]{2}$/.test(mac))).toBe(
      true,
    );

    desk.commands.setCable(Number(id), false);
    await until(() =>
      desk
        .pushed('network-status-changed')
        .some(([status]) => (status as { ipAddress: string }).ipAddress === '0.0.0.0'),
    );
  });

  it('leaves out an interface whose address cannot be read', async () => {
    const id = await desk.attach('vidora-50');
    // Just the next address read fails. That is the one for bluetooth, the first in the list, so
    // the other two must remain.
    desk.commands.failNext(Number(id), 'getMACAddressAsync');
    const interfaces = await desk.devices.getNetworkInterfaces(desk.devices.getDevice(id)!);
    expect(interfaces?.map(({ type }) => type)).toEqual(['wifi', 'ethernet']);
  });

  // As with the operations above, the ways differ: nothing, a rejected string, a rejected Error or
  // an empty string, and callers rely on each.
  it('refuses a device without a network in each operation its own way', async () => {
    const { devices } = desk;
    await expect(devices.getNetworkStatus('99', enumNetworkInterface.BLUETOOTH)).resolves.toBeUndefined();
    await expect(devices.getNetworkStatus('99', enumNetworkInterface.WLAN)).rejects.toBe(
      'getWLANIPv4StatusAsync() is not supported by this device',
    );
    await expect(devices.getNetworkStatus('99', enumNetworkInterface.ETHERNET)).rejects.toThrow(
      'getEthernetIPv4StatusAsync() is not supported by this device',
    );
    await expect(devices.startWLANScanAsync('99')).resolves.toBeUndefined();
    await expect(devices.getCertificateSigningRequest('99', 1)).resolves.toBe('');
  });
});
