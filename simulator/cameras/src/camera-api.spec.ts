import { setImmediate } from 'node:timers/promises';
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { commands } from './controls';
import { firmwareImage } from './firmware-image';
import { type CameraApiDevice, CameraControl, CameraPresetType, createCameraApi } from './index';
import { thePorts } from './the-ports';

const events: string[] = [];
const cameras = new Map<string, CameraApiDevice>();
let folder: string;

const quiet = () => thePorts().clock.idle();
async function attach(name = 'vidora-20'): Promise<CameraApiDevice> {
  const path = commands.attach(name);
  await quiet();
  return cameras.get(path)!;
}

const api = await createCameraApi({ discoverIntervalMs: 4000 });
api.on('attach', (camera) => {
  events.push(`attach ${camera.name}`);
  cameras.set(camera.devicePath, camera);
});
api.on('detach', ({ name }) => events.push(`detach ${name}`));
api.on('onStreamingStatusUpdate', ({ streaming }, isStreaming) =>
  events.push(`streaming ${streaming} ${isStreaming}`),
);
api.on('onPeopleCountUpdate', (_camera, count) => events.push(`people ${count?.rawCount}`));
await setImmediate();

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'camera-'));
});
afterEach(async () => {
  commands.reset();
  await quiet();
  events.length = 0;
  await rm(folder, { recursive: true });
});

it('keeps its settings, and tells which of them are out of use', async () => {
  const camera = await attach();
  const [framora, speed] = camera.properties;
  await camera.setProperties([{ guid: framora.guid, currValueKey: 0 }]);
  expect(await camera.getProperty(framora.guid)).toEqual({
    guid: framora.guid,
    currValueKey: 0,
    isAvailable: true,
  });
  expect(await camera.getProperty(speed.guid)).toMatchObject({ isAvailable: false });
  await expect(camera.setProperties([{ guid: speed.guid, currValueKey: 9 }])).rejects.toMatchObject({
    code: 8,
  });
  commands.detach(camera.devicePath);
  await expect(camera.getProperties()).rejects.toMatchObject({ message: 'The camera is gone' });
  expect(await (await attach()).getProperty(framora.guid)).toMatchObject({ currValueKey: 0 });
});

it('wakes up with the controls that were saved, not with those that were turned', async () => {
  const camera = await attach();
  const valuesOf = async (one: CameraApiDevice) =>
    Object.fromEntries((await one.getCameraControls()).map(({ control, value }) => [control, value]));

  await camera.setCameraControl({ control: CameraControl.ZOOM, value: 250 });
  await camera.SaveCameraControlsAsDefaults(CameraPresetType.PTZ);
  await camera.setCameraControl({ control: CameraControl.ZOOM, value: 300 });
  await camera.setCameraControl({ control: CameraControl.BRIGHTNESS, value: 10 });
  commands.detach(camera.devicePath);
  const again = await attach();
  expect(await valuesOf(again)).toMatchObject({ [CameraControl.ZOOM]: 250, [CameraControl.BRIGHTNESS]: 128 });

  await again.ClearCameraControlsDefaults(CameraPresetType.PTZ);
  await again.ResetToCameraControlDefaults(CameraPresetType.PTZ);
  expect(await valuesOf(again)).toMatchObject({ [CameraControl.ZOOM]: 100 });
  await expect(again.setCameraControl({ control: CameraControl.ZOOM, value: 401 })).rejects.toThrow('400');
});

it('comes back once when somebody plugs it in while it restarts', async () => {
  const camera = await attach();
  await camera.restoreProperties();
  while (events.length < 2) await setImmediate();
  commands.attach('vidora-20');
  await quiet();
  const name = 'Morva Vidora 20';
  expect(events).toEqual([`attach ${name}`, `detach ${name}`, `attach ${name}`]);
});

it('comes back with new firmware, or in update mode when it was unplugged meanwhile', async () => {
  const image = join(folder, 'image');
  await writeFile(image, firmwareImage('2.0.0'));
  const camera = await attach();
  const steps: number[] = [];
  const updating = camera.updateFirmware(image, true, (percent) => {
    steps.push(percent);
    if (percent === 50) commands.detach(camera.devicePath);
  });
  await expect(updating).rejects.toThrow('gone');

  const stuck = await attach();
  expect(stuck.isInFirmwareUpdateMode).toBe(true);
  await stuck.updateFirmware(
    image,
    true,
    (percent) => steps.push(percent),
    stuck.vid,
    stuck.fwControlledSiblingPid,
  );
  await quiet();
  const updated = cameras.get(camera.devicePath)!;
  expect(await updated.getFirmwareVersion()).toBe('C2.0.0');
  expect(updated).toMatchObject({ isInFirmwareUpdateMode: false, micEnabled: false });
  expect(steps.at(-1)).toBe(100);
  await expect(updated.updateFirmware(__filename, true, () => undefined)).rejects.toThrow('no firmware');
});

it('tells who uses it and how many sit in front of it, if it shall', async () => {
  const { devicePath } = await attach();
  commands.setStreaming(devicePath, true);
  commands.setPeople(devicePath, 2);
  api.enablePeopleCount(true);
  commands.setPeople(devicePath, 3);
  api.enablePeopleCount(false);
  await quiet();
  commands.setStreaming(devicePath, false);
  await quiet();
  expect(events).toEqual([
    'attach Morva Vidora 20',
    'people 3',
    'streaming true true',
    'streaming false false',
  ]);
});
