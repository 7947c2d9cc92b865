/*
 * Tests the device service as its callers see it, on devices that the support code attaches by
 * model name. Each test starts its own set of services and ends it afterwards, so no device, log
 * entry or notice carries over. Failures are brought about in two ways: `commands.failNext` makes
 * the next call of a given name fail, and spies replace single methods of the device object.
 */
import {
  type BatteryStatus,
  enumAPIReturnCode,
  enumDeviceFeature,
  enumHidState,
  enumVideoStreamType,
} from '@shared/models';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';

import { type DeviceServices, startDeviceServices, until } from '../../../../tests/support/device-services';

const { System_Error } = enumAPIReturnCode;
/**
 * The usual form of a rejection: the code must match, the text may be any string. Rows that expect
 * a bare `System_Error` belong to operations that reject with the code alone.
 */
const refusal = { code: System_Error, message: expect.any(String) };

let services: DeviceServices;
beforeEach(async () => (services = await startDeviceServices()));
afterEach(() => services.end());

type Operation = (id: string, ...args: unknown[]) => Promise<unknown>;
/**
 * Looks an operation up by name so that the tables can list them as strings. The function is then
 * called without its object, so an operation that used `this` would fail in these tests.
 */
const operation = (name: string) => (services.zorDevices as unknown as Record<string, Operation>)[name];

describe('when a device refuses', () => {
  // An operation answers a refusal in one of three ways: it rejects with the refusal, rejects with
  // a value of its own, or resolves with a fallback such as '' or false. Changing a row changes
  // what callers have to handle.
  it.each([
    // operation, call of the device, what the caller gets, whether it is logged
    ['getDeviceNamedAsset', 'getNamedAssetAsync', { rejects: refusal }, true],
    ['setZoomAsync', 'setZoomAsync', { rejects: refusal }, true],
    ['bt_searchNewDevices', 'searchNewDevicesAsync', { rejects: refusal }, true],
    ['getWizardMode', 'getWizardModeAsync', { rejects: System_Error }, true],
    ['isFactoryResetSupported', 'isFactoryResetSupportedAsync', { rejects: false }, true],
    ['getImagePath', 'getImagePathAsync', { rejects: '' }, true],
    ['getDeviceSerialNumber', 'getSerialNumberAsync', { resolves: '' }, true],
    ['isFeatureSupported', 'isFeatureSupportedAsync', { resolves: false }, true],
    ['bt_getPairingList', 'getPairingListAsync', { rejects: refusal }, false],
    ['uploadToDeviceRingtone', 'uploadWavRingtoneAsync', { resolves: false }, true],
    ['getDateTimeAsync', 'getDateTimeAsync', { resolves: null }, true],
    ['setSoftphoneOnAttach', 'setHidWorkingStateAsync', { resolves: undefined }, true],
    ['getScenaraMode', 'getGalleryVideoModeAsync', { resolves: 0 }, true],
    ['startWLANScanAsync', 'startWLANScanAsync', { resolves: undefined }, true],
    ['getDeviceCustomName', 'getUserDefinedDeviceNameAsync', { rejects: refusal }, false],
    ['enableDevLog', 'enableDevLogAsync', { rejects: refusal }, false],
    ['getZoomAsync', 'getZoomAsync', { rejects: refusal }, false],
    ['getDevicePassword', 'getPasswordProvisioningAsync', { rejects: refusal }, false],
  ] as const)('%s keeps its word', async (name, call, outcome, isLogged) => {
    const id = await services.attach('vidora-50');
    // The commands take the id as a number, the operations take it as a string.
    services.commands.failNext(Number(id), call, System_Error);
    // Counted after attaching, so that errors logged by then don't matter.
    const errorsBefore = services.errors().length;
    // The 1 fills the second parameter of operations that need one.
    const answer = operation(name)(id, 1);
    if ('rejects' in outcome) await expect(answer).rejects.toEqual(outcome.rejects);
    else await expect(answer).resolves.toEqual(outcome.resolves);
    // Asks whether the log grew at all, not by how much: from 0 to 2 entries passes for true, from
    // 0 to 0 for false.
    expect(services.errors().length > errorsBefore).toBe(isLogged);
  });
});

// Nothing is attached here, so id 7 is unknown. The wording differs between operations and is
// pinned as it is; `toThrow` accepts the text as part of a longer message.
describe("when a device isn't there", () => {
  it.each([
    ['getDeviceSerialNumber', 'Device not found with id: 7'],
    ['getWhiteboardPosition', 'Device not found with id: 7'],
    ['startWLANScanAsync', 'Device not found with device id: 7'],
    ['bt_unpairSelectedDevice', 'Device not found with device id: 7'],
    ['setDeviceSettings', 'no device found with id 7'],
    ['getDeviceSettingDetails', 'No device available with id: 7'],
    ['isDectHeadset', 'Device with ID 7 was not found'],
    ['applyOndrixManagement', 'Device with ID 7 not found'],
    ['bt_getSecureConnectionModeAsync', 'No device available with id 7'],
    ['getBatteryStatus', 'Battery is not supported'],
  ])('%s says so', async (name, text) => {
    await expect(operation(name)('7')).rejects.toThrow(text);
  });
});

it('finds a camera value that the device has no call for to be no value', async () => {
  const id = await services.attach('vidora-50');
  // An own property set to undefined hides the method. This differs from a device that has the
  // call and refuses it, for which the table above expects a rejection.
  Object.assign(services.zorDevices.getDeviceType(id)!, { getZoomAsync: undefined });
  await expect(services.zorDevices.getZoomAsync(id)).resolves.toBeUndefined();
});

describe('the battery', () => {
  it('is that of the remote control where there is one', async () => {
    const id = await services.attach('vidora-50');
    await expect(services.zorDevices.getBatteryStatus(id)).resolves.toEqual({
      levelInPercent: 88,
      isCharging: false,
      isBatteryLow: false,
      isBatterySupported: true,
      isRemoteControl: true,
    } satisfies BatteryStatus);
  });

  it('warns each time that it is low', async () => {
    const id = Number(await services.attach('altus-75'));
    // 12 and 11 count as low and 60 doesn't, which makes two notices. The second one shows that a
    // warning is not held back because the level was low already.
    for (const level of [12, 11, 60]) services.commands.setBattery(id, level);
    // Waits for a fourth update, one more than the levels set here, before the notices are
    // compared.
    await until(() => services.pushed('device-battery-update').length > 3);
    // Only the first two parts of a notice are compared.
    expect(services.notices.map(([name, device]) => [name, device])).toEqual([
      ['battery low', 'Morva Altus 75'],
      ['battery low', 'Morva Altus 75'],
    ]);
  });

  it('may be missing', async () => {
    const id = await services.attach('vidora-bar');
    // Here the question whether there is a battery fails, and the caller gets the same text as for
    // an unknown id.
    services.commands.failNext(Number(id), 'isBatterySupportedAsync');
    await expect(services.zorDevices.getBatteryStatus(id)).rejects.toThrow('Battery is not supported');
  });
});

it('tells DECT dongles and headsets by what they can do', async () => {
  const { zorDevices } = services;
  const [dect, bluetooth, headset] = [
    await services.attach('nexo-dect'),
    await services.attach('nexo-400'),
    await services.attach('altus-75'),
  ];
  // `isDectDongle` takes the device itself, `isDectHeadset` its id.
  const isDectDongle = (id: string) => zorDevices.isDectDongle(zorDevices.getDeviceType(id)!);
  await expect(Promise.all([dect, bluetooth, headset].map(isDectDongle))).resolves.toEqual([
    true,
    false,
    false,
  ]);
  await expect(zorDevices.isDectHeadset(headset)).resolves.toBe(false);
});

it('writes the working state only to a device that has one', async () => {
  const id = await services.attach('altus-75');
  const device = services.zorDevices.getDeviceType(id)!;
  const write = vi.spyOn(device, 'setHidWorkingStateAsync');
  // The false answer holds for one call. The first attempt therefore writes nothing, and the
  // second gets the device's own answer and writes.
  vi.spyOn(device, 'isQxHidStdHidSupportedAsync').mockResolvedValueOnce(false);
  await services.zorDevices.setSoftphoneOnAttach(id, enumHidState.QX_HID);
  expect(write).not.toHaveBeenCalled();
  await services.zorDevices.setSoftphoneOnAttach(id, enumHidState.QX_HID);
  expect(write).toHaveBeenCalledWith(enumHidState.QX_HID);
});

describe('a camera', () => {
  let id: string;
  beforeEach(async () => (id = await services.attach('vidora-50')));

  it('reads back the whiteboard that it was shown', async () => {
    const position = {
      topLeft: { x: 1, y: 2 },
      topRight: { x: 3, y: 4 },
      bottomRight: { x: 5, y: 6 },
      bottomLeft: { x: 7, y: 8 },
    };
    await services.zorDevices.setWhiteboardPosition(id, position);
    await expect(services.zorDevices.getWhiteboardPosition(id)).resolves.toEqual(position);
    // Asks the device directly, since corners swapped both in writing and in reading would pass
    // the check above. The device calls the bottom left corner `lowerLeftCorner`, which must be {
    // x: 7, y: 8 }.
    const corners = await services.zorDevices.getDeviceType(id)!.getWhiteboardPositionAsync(0);
    expect(corners.lowerLeftCorner).toEqual(position.bottomLeft);
  });

  it('names its streams, if it can', async () => {
    const { zorDevices } = services;
    const device = zorDevices.getDeviceType(id)!;
    // The same answer is a valid name for the panoramic stream but means for the content stream
    // that there is none.
    const read = vi.spyOn(device, 'getVideoStreamNameAsync').mockResolvedValue('Content Not Available');
    const { Content, Panoramic } = enumVideoStreamType;
    await expect(zorDevices.getVideoStreamNameAsync(id, Panoramic)).resolves.toBe('Content Not Available');
    await expect(zorDevices.getVideoStreamNameAsync(id, Content)).rejects.toThrow(
      'Content Stream Name Not Available',
    );
    // Forgets the two calls made so far but keeps the mocked answer, so the last check sees only
    // the third request.
    read.mockClear();
    // Denies this one feature and grants the others, so the rejection can come from nothing else.
    vi.spyOn(device, 'isFeatureSupportedAsync').mockImplementation(
      async (feature) => feature !== enumDeviceFeature.VideoStreamNames,
    );
    await expect(zorDevices.getVideoStreamNameAsync(id, Panoramic)).rejects.toThrow('is not supported');
    expect(read).not.toHaveBeenCalled();
  });
});

describe('diagnostics', () => {
  it('are ready when the device says so', async () => {
    const id = await services.attach('vidora-50');
    // There is no `expect`: a rejection or a promise that never settles fails the test.
    await services.zorDevices.triggerDeviceDiagnostics(id);
  });

  it('end when the device refuses, is silent or goes', async () => {
    const { zorDevices, commands } = services;
    const id = await services.attach('vidora-50');
    const device = zorDevices.getDeviceType(id)!;
    // Watches that the listener for the diagnostics event is taken off again after a refusal.
    const off = vi.spyOn(device, 'off');
    commands.failNext(Number(id), 'triggerDiagnosticLogGenerationAsync', System_Error);
    await expect(zorDevices.triggerDeviceDiagnostics(id)).rejects.toEqual(refusal);
    expect(off).toHaveBeenCalledWith('onDiagLogEvent', expect.any(Function));

    // Switched on only now, because attaching and the refusal above run on real time.
    vi.useFakeTimers();
    try {
      // The device accepts the request but never reports that the log is ready.
      vi.spyOn(device, 'triggerDiagnosticLogGenerationAsync').mockResolvedValue(undefined);
      // The expectation is attached before the clock moves, so the rejection already has a handler
      // when it comes.
      const late = expect(zorDevices.triggerDeviceDiagnostics(id)).rejects.toBeUndefined();
      await vi.advanceTimersByTimeAsync(90_000);
      await late;
    } finally {
      // Has to happen even when an expectation fails, or the clean-up and later tests would run on
      // a stopped clock.
      vi.useRealTimers();
    }
  });
});
