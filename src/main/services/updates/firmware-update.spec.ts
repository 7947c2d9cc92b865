/*
 * Drives FirmwareUpdate through overlapping, called-off and rejoined updates, with small stubs for
 * the devices, cameras and windows around it. `fw_updateFirmware` returns `NEVER`, so an update
 * that gets as far as writing stays there. The tests hold back promises (`prepare`,
 * `beforeUpdate`, `ended`) and resolve them by hand, which fixes the order in which updates
 * overtake each other.
 */
import { type DeviceFirmware } from '@shared/models';
import { existsSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { NEVER } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { FirmwareUpdate, type PreparedUpdate, type UpdateJob } from './firmware-update';
import { RunningUpdaterService } from './running-updater.service';

let folder: string;
beforeEach(() => (folder = mkdtempSync(join(tmpdir(), 'update-'))));
afterEach(() => rmSync(folder, { recursive: true }));

it.each([
  ['called off', (update: FirmwareUpdate) => update.abort()],
  [
    'called off for a device that is gone',
    (update: FirmwareUpdate) => {
      // The detach aborts the signal but leaves the phase at fetching, so the `abort` after it
      // still finds the job and drops it.
      update.deviceDetached('first');
      update.abort();
    },
  ],
])('leaves the next update alone when one that was %s comes to its end', async (_how, callOff) => {
  // Each call builds a new service on the same folder, so the last assertion reads what was
  // stored, not what `runningUpdater` holds in memory.
  const running = () => new RunningUpdaterService({ appDataFolder: folder }, { warn: () => undefined });
  const runningUpdater = running();
  const update = new FirmwareUpdate({
    devices: { getDevice: () => undefined, fw_updateFirmware: () => NEVER },
    deviceActivity: {
      take: () => () => undefined,
      usedWith: (device) => [device],
      whenWorkEnds: async () => undefined,
    },
    cameras: { beforeUpdate: async () => undefined, afterUpdate: () => undefined },
    windows: { SetCriticalState: () => undefined },
    appState: { setStateDeviceInUpdateProgress: () => undefined },
    runningUpdater,
  });
  const job = (deviceName: string, prepared: Promise<PreparedUpdate>): UpdateJob => ({
    device: { deviceId: deviceName, deviceName } as DeviceFirmware,
    // Ignores the abort signal, so a called-off update stays in `prepare` until its promise
    // resolves.
    prepare: () => prepared,
    onEnd: () => undefined,
  });
  const firmware = (name: string): PreparedUpdate => {
    const image = join(folder, name);
    writeFileSync(image, '');
    return { image, isTemporary: true, options: [] };
  };

  let finish = (_prepared: PreparedUpdate) => {};
  const first = update.start(job('first', new Promise((resolve) => (finish = resolve))));
  callOff(update);
  await update.start(job('second', Promise.resolve(firmware('second'))));
  await runningUpdater.began({ pid: process.pid, output: join(folder, 'lines') });
  // The first update wakes up while the second is writing. Its signal is aborted, so `start`
  // discards the image it was handed, sees that it no longer holds the phase and returns without
  // publishing or throwing.
  finish(firmware('first'));
  await first;
  expect(update.state).toMatchObject({ type: 'starting', deviceId: 'second' });
  // `start` doesn't wait for the deletion, so the file may outlast `await first`.
  await vi.waitFor(() => expect(existsSync(join(folder, 'first'))).toBe(false));
  expect(running().left).toMatchObject({ device: { deviceName: 'second' }, pid: process.pid });
});

it('is free once an updater that was left at work has ended without a word', async () => {
  let end = () => {};
  const ended = new Promise<void>((resolve) => (end = resolve));
  const update = new FirmwareUpdate({
    devices: { getDevice: () => undefined, fw_updateFirmware: () => NEVER },
    deviceActivity: {
      take: () => () => undefined,
      usedWith: (device) => [device],
      whenWorkEnds: async () => undefined,
    },
    cameras: { beforeUpdate: async () => undefined, afterUpdate: () => undefined },
    windows: { SetCriticalState: () => undefined },
    appState: { setStateDeviceInUpdateProgress: () => undefined },
    runningUpdater: {
      left: { device: {} as DeviceFirmware, pid: 1, output: '' },
      expect: () => undefined,
      rejoin: async () => ({ ended }),
      clear: async () => undefined,
    },
  });
  // Asked before `end()`, while the constructor's rejoin keeps the phase at writing. No progress
  // was told, so the state is `None` before and after; `state$` would skip the repeat, which is
  // why `whenFree` listens to the context itself.
  const isFree = update.whenFree();
  end();
  await isFree;
});

it('writes nothing before the camera stands as its user left it, and nothing at all once called off or in use', async () => {
  const written: string[] = [];
  const putBack: (() => void)[] = [];
  const update = new FirmwareUpdate({
    devices: {
      getDevice: () => undefined,
      fw_updateFirmware: (id) => {
        written.push(id);
        return NEVER;
      },
    },
    deviceActivity: {
      take: () => () => undefined,
      usedWith: (device) => [device],
      whenWorkEnds: async () => undefined,
    },
    cameras: {
      beforeUpdate: () => new Promise((resolve) => putBack.push(resolve)),
      afterUpdate: () => undefined,
    },
    windows: { SetCriticalState: () => undefined },
    appState: { setStateDeviceInUpdateProgress: () => undefined },
    runningUpdater: new RunningUpdaterService({ appDataFolder: folder }, { warn: () => undefined }),
  });
  const ends: string[] = [];
  const start = (deviceId: string, isFree = true) =>
    update.start({
      device: { deviceId } as DeviceFirmware,
      prepare: async () => ({ image: 'firmware', isTemporary: false, options: [] }),
      mayBeWritten: () => isFree,
      onEnd: (end) => ends.push(end),
    });
  const calledOff = start('first');
  await vi.waitFor(() => expect(putBack).toHaveLength(1));
  update.abort();
  const inUse = start('second', false);
  await vi.waitFor(() => expect(putBack).toHaveLength(2));
  // The first falls out at the signal check after `beforeUpdate`, having ended as "not begun" in
  // `abort`; the second passes that check and is put off by `mayBeWritten`.
  for (const end of putBack) end();
  await Promise.all([calledOff, inUse]);
  expect(ends).toEqual(['not begun', 'put off']);
  const begun = start('third');
  await vi.waitFor(() => expect(putBack).toHaveLength(3));
  // The third waits only for its camera now, so a write that came too early would show here.
  expect(written).toEqual([]);
  putBack[2]();
  await begun;
  expect(written).toEqual(['third']);
});
