/*
 * Tests settings, controls and firmware updates of a simulated camera through the device registry,
 * with a fake http that notes each address and writes a firmware image to disk. Each test attaches
 * a new camera and has its own data folder. The firmware tests rely on the endpoint in the package
 * configuration and on the single release listed here.
 */
import { CameraControl, CameraPresetType, enumFirmwareOptionGUIDS } from '@shared/models';
import { existsSync } from 'node:fs';
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { lastValueFrom, Subject, toArray } from 'rxjs';
import { afterEach, beforeEach, expect, it } from 'vitest';
import {
  cameraFirmware,
  type DeviceServices,
  startDeviceServices,
  until,
} from '../../../../tests/support/device-services';

/**
 * The address is relative: it is joined to the host of the firmware endpoint, without that
 * endpoint's /v3 path.
 */
const releases = [{ version: '1.5.0', downloadUrl: '/files/vidora-20.img' }];
const asked: string[] = [];
const http = {
  // Gives the same releases for whatever address is asked; the tests check the addresses through
  // the list instead.
  get: async <Answer>(url: string): Promise<Answer> => {
    asked.push(url);
    return { releases } as Answer;
  },
  download: async (url: string, file: string): Promise<number> => {
    asked.push(url);
    const image = cameraFirmware('1.5.0');
    await writeFile(file, image);
    return image.length;
  },
};

let appDataFolder: string;
let desk: DeviceServices;
let camera: string;
beforeEach(async () => {
  // Emptied in place, since the fake http keeps adding to this same array.
  asked.length = 0;
  appDataFolder = await mkdtemp(join(tmpdir(), 'cameras-'));
  desk = await startDeviceServices({
    appDataFolder,
    http,
    packageConfiguration: {
      initialize: async () => undefined,
      morvaConfiguration: { id: '1', manifestEndpoint: '', firmwareEndpoint: 'https://firmware.example/v3' },
      configurationApplied$: new Subject(),
      getUnsecuredNetworkProtocols: () => [],
    },
  });
  camera = await desk.attachCamera('vidora-20');
});
afterEach(async () => {
  await desk.end();
  await rm(appDataFolder, { recursive: true });
});

/**
 * Reads all settings anew at each call, so a row got earlier doesn't follow later writes.
 */
const settingNamed = async (name: string) =>
  (await desk.devices.getDeviceSettings(camera)).find((row) => row.name === name)!;

it('writes settings that read back, and tells which of them are out of use', async () => {
  const framora = await settingNamed('Framora');
  const speed = await settingNamed('Framing speed');
  // The first option of Framora names the framing speed as a dependent with enableFlag false; once
  // 0 is written, that row reads back with __disable true.
  expect(framora.listKeyValue?.[0].dependents).toEqual([{ GUID: speed.guid, enableFlag: false }]);
  expect(speed.__disable).toBe(false);

  expect(await desk.devices.setDeviceSettings(camera, [{ ...framora, currValue: 0 }])).toBe(0);
  expect(await desk.devices.getDeviceSettingDetails(camera, speed.guid)).toMatchObject([
    { name: 'Framing speed', currValue: 1, __disable: true },
  ]);
});

// The same refusal comes out in two ways: setDeviceSettings resolves with the number, while
// restoreDefaultSettings rejects with the bare number and not with an Error.
it.each([
  ['its code', 17, 17],
  ['-1 when it gives none', undefined, -1],
])('answers a write that the camera refuses with %s', async (_what, code, expected) => {
  const row = await settingNamed('Framora');
  desk.cameraCommands.failNext(camera, 'setProperties', 'No', code);
  expect(await desk.devices.setDeviceSettings(camera, [row])).toBe(expected);
  desk.cameraCommands.failNext(camera, 'restoreProperties', 'No', code);
  await expect(desk.devices.restoreDefaultSettings(camera)).rejects.toBe(expected);
});

it('turns controls in whole steps, and goes back to the saved ones or the factory', async () => {
  const zoom = async () => {
    const { cameraControls, ptzControls } = await desk.devices.getCameraControls(camera);
    expect(cameraControls).toHaveLength(5);
    return ptzControls.find(({ control }) => control === CameraControl.ZOOM);
  };
  // A text with a fraction is cut, not rounded: '212.7' becomes 212.
  await desk.devices.setCameraControlValue(camera, CameraControl.ZOOM, '212.7');
  expect(await zoom()).toMatchObject({ name: 'Zoom', currentValue: 212, range: { min: 100, max: 400 } });
  await desk.devices.saveCameraControls(camera, CameraPresetType.PTZ);
  const restored = await desk.devices.restoreCameraControls(camera, CameraPresetType.PTZ);
  // All controls come back although only one group was restored: the 5 for image quality and 3 for
  // pan, tilt and zoom.
  expect(restored).toHaveLength(8);
  // Restoring clears the saved 212 before it resets, so the zoom lands on 100.
  expect(await zoom()).toMatchObject({ currentValue: 100 });

  await desk.devices.setCameraControlAutoEnabled(camera, CameraControl.WHITEBALANCE, 4000, false);
  const { cameraControls } = await desk.devices.getCameraControls(camera);
  // White balance is the last of the five image controls.
  expect(cameraControls.at(-1)).toMatchObject({
    currentValue: 4000,
    autoEnabled: false,
    hasAutoControl: true,
  });
  // 900 is above the maximum of 400, and the refusal names that limit.
  await expect(desk.devices.setCameraControlValue(camera, CameraControl.ZOOM, 900)).rejects.toThrow('400');
  desk.cameraCommands.failNext(camera, 'ClearCameraControlsDefaults', 'Busy');
  await expect(desk.devices.restoreCameraControls(camera, CameraPresetType.PTZ)).rejects.toThrow(
    'Clear camera controls image defaults rejected error: Error: Busy',
  );
});

it('updates the firmware and switches the microphone on the way', async () => {
  expect(await desk.devices.fw_getLatestFirmwareInformation(camera)).toMatchObject(releases);
  const file = (await desk.devices.fw_downloadFirmware(camera, releases[0]))!;
  // The list is fetched twice, once for the information and once more by the download, which gets
  // only a version and looks up the address itself.
  expect(asked).toEqual([
    'https://firmware.example/v3/Firmware/215?VendorId=2B93',
    'https://firmware.example/v3/Firmware/215?VendorId=2B93',
    'https://firmware.example/files/vidora-20.img',
  ]);
  // The microphone is switched only when this value differs from the camera's present one.
  const microphone = { guid: enumFirmwareOptionGUIDS.MICROPHONE, name: 'Microphone', value: false };
  const steps = await lastValueFrom(
    desk.devices.fw_updateFirmware(camera, file, [microphone]).pipe(toArray()),
  );
  expect(steps[1]).toEqual({ progress: 5 });
  expect(steps.at(-1)).toEqual({ progress: 100, requirePostInstallAction: false });
  // The end of the progress stream doesn't tell that the registry has the new version yet, hence
  // the wait.
  await until(() => desk.devices.getDevice(camera)?.firmwareVersion?.self === '1.5.0');
  expect(desk.devices.getDevice(camera)?.micEnabled).toBe(false);
});

it('leaves nothing behind of a download that fails', async () => {
  await expect(desk.devices.fw_downloadFirmware(camera, { version: '9' })).rejects.toThrow(
    'unknown firmware version',
  );
  let file = '';
  // Keeps the path it was given, so that the test can look afterwards for what was left there.
  desk.around.http.download = async (_url, path) => {
    file = path;
    throw new Error('The download is incomplete');
  };
  await expect(desk.devices.fw_downloadFirmware(camera, releases[0])).rejects.toThrow('incomplete');
  expect(file).toMatch(/video_fw$/);
  // The folder made for the download has to be gone too, not just the file in it.
  expect(existsSync(file.replace('/video_fw', ''))).toBe(false);
});

it('ends the progress of an update with the reason why it failed', async () => {
  // This test file itself serves as a file that exists but is no firmware. The failure arrives
  // through the stream, not as an exception from the call.
  const progress = desk.devices.fw_updateFirmware(camera, __filename);
  await expect(lastValueFrom(progress)).rejects.toThrow('The file is no firmware for this camera');
});
