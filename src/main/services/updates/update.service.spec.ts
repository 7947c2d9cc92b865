import { DeviceFirmwareUpdateState as State } from '@shared/models';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { startUpdates, type Updates } from '../../../../tests/support/updates';

let updates: Updates;
beforeEach(async () => {
  updates = await startUpdates();
});
afterEach(() => updates.end());

const wholeUpdate = [State.None, State.Preparing, State.Downloading, State.Starting, State.Progress];

const versionOf = (name: string) =>
  updates.list().find(({ deviceName }) => deviceName === name)?.currentFirmVer?.self;

it('finds a new release and brings it to the device', async () => {
  const device = await updates.attach('altus-75');
  expect(device).toMatchObject({
    isUpdateRequired: true,
    currentFirmVer: { self: '3.10.1' },
    latestFirmVer: { self: '3.12.4' },
    canModUpdateOptions: true,
  });
  expect(updates.notices).toEqual(['new firmware: Morva Altus 75']);

  await updates.service.updateFirmware(device.deviceId, device.serialNumber, '3.12.4', []);
  expect(updates.windows.critical).toBe(true);
  await updates.reaches(State.FinishedWithNoAction);
  expect(updates.steps()).toEqual([...wholeUpdate, State.FinishedWithNoAction]);
  expect(updates.windows.critical).toBe(false);
  await vi.waitFor(() => expect(versionOf('Morva Altus 75')).toBe('3.12.4'));
  expect(updates.list()[0].isUpdateRequired).toBe(false);
});
