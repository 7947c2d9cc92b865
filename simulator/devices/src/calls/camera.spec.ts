/*
 * Checks the camera calls from the program's side: continuous movement, stored presets and the
 * streaming event. Each test starts a program of its own with one camera attached and ends it
 * afterwards. Movement and events come after the calls return, so the tests poll or wait before
 * they compare.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { commands } from '../controls';
import { type DeviceType, enumPanDirection, enumPTZPreset, enumTiltDirection } from '../index';
import { startProgram, type ToldProgram } from '../testing';

let program: ToldProgram;
let camera: DeviceType;
beforeEach(async () => {
  program = await startProgram();
  camera = await program.attach('vidora-50');
});
afterEach(() => program.end());

it('moves while it is told to, and no further than it can', async () => {
  const move = { panDirection: enumPanDirection.counterClockwise, tiltDirection: enumTiltDirection.stop };
  // Tilt has a speed but the direction "stop", so it must stay at 0 while pan runs to its limit of
  // -60.
  const speeds = { panSpeed: 40, tiltSpeed: 1 };
  await camera.setPanTiltRelativeActionAsync({ ...move, ...speeds });
  await expect.poll(() => camera.getPanTiltAsync()).toEqual({ pan: -60, tilt: 0 });
  await camera.setPanTiltRelativeActionAsync({
    ...move,
    ...speeds,
    panDirection: enumPanDirection.clockwise,
  });
  // One step away from the limit is enough to show that the new direction replaced the old one.
  await expect.poll(async () => (await camera.getPanTiltAsync()).pan).toBeGreaterThan(-60);
  await camera.setPanTiltRelativeActionAsync({ ...move, ...speeds, panDirection: enumPanDirection.stop });
  const stopped = await camera.getPanTiltAsync();
  // The wait is longer than the 50 ms between two steps, so a timer still running would show.
  await wait(80);
  expect(await camera.getPanTiltAsync()).toEqual(stopped);
});

it('returns to stored positions and picture levels', async () => {
  await camera.setPanTiltAsync({ pan: 20, tilt: -5 });
  await camera.setZoomAsync(2.5);
  await camera.storePTZPresetAsync(enumPTZPreset.PRESET2);
  await camera.resetPanTiltZoom();
  await camera.applyPTZPresetAsync(enumPTZPreset.PRESET2);
  expect([await camera.getPanTiltAsync(), await camera.getZoomAsync()]).toEqual([{ pan: 20, tilt: -5 }, 2.5]);

  await camera.setContrastLevelAsync(10);
  // The preset brings contrast back from 10 to 150.
  await camera.applyColorControlPresetAsync(0);
  expect(await camera.getContrastLevelAsync()).toBe(150);
  await expect(camera.setContrastLevelAsync(256)).rejects.toMatchObject({ code: 4 });
});

it('tells when another program uses it', async () => {
  const told: boolean[] = [];
  camera.on('onCameraStatusEvent', (isStreaming) => told.push(isStreaming));
  commands.setStreaming(camera.deviceID, true);
  expect(await camera.isVideoDeviceStreamingAsync()).toMatchObject({ videoStreamingStatus: true });
  commands.setStreaming(camera.deviceID, false);
  // The events are compared only after the program has gone quiet, so a late or surplus one would
  // be noticed.
  await program.quiet();
  expect(told).toEqual([true, false]);
});
