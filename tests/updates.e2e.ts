/*
 * Tests how firmware changes from the side of the program's messages instead of its pages: a
 * page's bridge asks for devices, schedules and the state of an update, and simulated devices,
 * cloud and updater provide the circumstances. The class Updates wraps these messages, and its
 * device and reaches wait until the program has caught up. The first group shares one program and
 * one Updates, renewed before each test; the later tests start their own program to choose its
 * environment or to start it twice. As the state is a single one for all devices, a test has to be
 * sure whose update it is looking at.
 */
import { mkdir, readdir, utimes } from 'node:fs/promises';
import { join } from 'node:path';
import { firmwareArchive } from '../simulator/cloud/archives';
import { FirmwareShelf } from '../simulator/cloud/shelf';
import {
  EventsDescriptor,
  EventsDescriptorDevice,
  RendererEvents,
  ScheduledFirmwareEvents,
  TrayDashboardEvents,
  UpdatesEvents,
} from '../src/shared/events';
import { type DeviceFirmware, type MorvaAppSetting, WindowType } from '../src/shared/models';
import { Bridge } from './support/bridge';
import { expect, pageOf, type Program, test } from './support/program';

/** What an IT department and a user rely on when firmware changes. */

test.use({ env: { SIMULATED_DEVICES: 'altus-75' } });

/** Updates as a page sees them. */
class Updates extends Bridge {
  /**
   * The answer is an array whose first element holds the devices.
   */
  list = () => this.invoke(TrayDashboardEvents.GetStoredDeviceUpdates).then(([devices]) => devices);
  state = () => this.invoke(ScheduledFirmwareEvents.LoadState);
  schedules = () => this.invoke(ScheduledFirmwareEvents.Load);
  abort = () => this.invoke(UpdatesEvents.AbortFirmwareUpdate);
  /**
   * A page sends its values unlocked. That does not free a setting that is managed, as the test of
   * the managed configuration shows.
   */
  set = (key: string, value: MorvaAppSetting['value']) =>
    this.send(RendererEvents.SetItemStoreData, { key, value, locked: false });
  /**
   * Gives undefined when no setting has this key.
   */
  setting = async (key: string) => {
    const [settings] = await this.invoke(RendererEvents.GetAppSettingsFromStore);
    return settings.find((setting) => setting.key === key);
  };

  /** Resolves what went wrong; empty when the updater has started. */
  update = ({ deviceId, serialNumber, requiredFirmVer }: DeviceFirmware) =>
    this.invoke(UpdatesEvents.UpdateFirmware, {
      deviceId,
      serialNumber,
      firmVer: requiredFirmVer!.self,
      options: [],
    });

  /**
   * A device can be absent or without a version for a while, after it was attached or updated. The
   * list is read again once the version is known, and that makes the assertion at the end hold.
   */
  async device(name = 'Morva Altus 75'): Promise<DeviceFirmware> {
    await expect.poll(async () => (await this.find(name))?.currentFirmVer).toBeTruthy();
    return (await this.find(name))!;
  }

  /**
   * Polling looks only now and then and can miss a short state. Use it for states that last, such
   * as 'finished', or 'progress' while the updater is held.
   */
  async reaches(type: string): Promise<void> {
    await expect.poll(async () => (await this.state()).type).toBe(type);
  }

  /** As the updates page does when it opens. */
  checkCloud = () => this.invoke(UpdatesEvents.CheckCloudForUpdate, false);

  /**
   * Names are compared in full, and of two devices with the same name the first is taken.
   */
  private find = async (name: string) => (await this.list()).find(({ deviceName }) => deviceName === name);
}

test.describe('with headsets', () => {
  let program: Program;
  let updates: Updates;
  test.beforeEach(({ program: started, mainWindow }) => {
    program = started;
    updates = new Updates(mainWindow);
  });

  test('a release shows up, and an update runs in order to the new version', async ({ page }) => {
    const device = await updates.device();
    expect(device).toMatchObject({ isUpdateRequired: true, latestFirmVer: { self: '3.12.4' } });
    // Polling would miss the short states, so a listener in the page notes them, and it must be
    // there before the update starts. The handle keeps the array in the page, where it goes on
    // growing; evaluate would return a copy of the empty one. Repeated types are noted once:
    // progress, progress, finished becomes progress, finished.
    const states = await page.frame({ name: 'Main' })!.evaluateHandle(() => {
      const types: string[] = [];
      // The function runs in the page and cannot reach the imports of this module, hence the
      // event's name in plain text.
      appBridge.ipc.on('[Firmware] Updated State', (_event, state) => {
        const { type } = state as { type: string };
        if (types.at(-1) !== type) types.push(type);
      });
      return types;
    });
    expect(await updates.update(device)).toBe('');
    await updates.reaches('finished');
    expect(await states.jsonValue()).toEqual([
      'preparing',
      'downloading',
      'starting',
      'progress',
      'finished',
    ]);
    // The new version may be read from the device only after the update has finished, so it is
    // polled for.
    await expect.poll(async () => (await updates.device()).currentFirmVer?.self).toBe('3.12.4');
    expect((await updates.device()).isUpdateRequired).toBe(false);
  });

  test('whatever happens to an update, the user can go on', async () => {
    const device = await updates.device();
    await program.simulate('cloud', 'trouble', 'stall', 'files');
    // Not awaited yet: with a stalled download this promise stays open until the abort below ends
    // it.
    const calledOff = updates.update(device);
    await updates.reaches('downloading');
    await updates.abort();
    // An update that was called off counts as no failure, and it leaves no state behind.
    expect([await calledOff, await updates.state()]).toEqual(['', { type: 'none' }]);

    await program.simulate('cloud', 'trouble', 'gone', 'files');
    expect(await updates.update(device)).toBe('NetworkError: Please check internet connection!');
    expect(await updates.state()).toMatchObject({ type: 'error' });
    await expect.poll(() => program.logs()).toContain('[Updates] Update Firmware failed');
    await program.simulate('cloud', 'recover');

    // Holding the updater keeps the device in the middle of its update while it is unplugged.
    await program.simulate('updater', 'hold');
    await updates.update(device);
    await updates.reaches('progress');
    // The abort and the unplugging run side by side, and only what vanish returns is of interest.
    const [, { deviceID }] = await Promise.all([
      updates.abort(), // too late
      vanish(program, device.deviceName),
    ]);
    expect(deviceID).toBeGreaterThan(0);
    await program.simulate('updater', 'letGo');
    await updates.reaches('requireAction');
    expect((await updates.state()).action).toMatchObject({ code: 22, type: 'error' });
    // Aborting also puts away the result of an update that has ended, not just a running one.
    await updates.abort();
    expect(await updates.state()).toEqual({ type: 'none' });

    // The device comes back still in update mode, and an ordinary update is enough to recover it.
    await program.simulate('devices', 'attach', 'altus-75');
    const stuck = await updates.device();
    expect(stuck).toMatchObject({ isInFirmwareUpdateMode: true, isAutomaticRecoveryPossible: true });
    expect(await updates.update(stuck)).toBe('');
    await updates.reaches('finished');
  });

  test('two devices are never updated at the same time', async () => {
    await program.simulate('devices', 'attach', 'altus-65');
    const [one, other] = [await updates.device(), await updates.device('Morva Altus 65')];
    await program.simulate('updater', 'hold');
    // Both calls resolve without an error though only the first gets the updater; the other device
    // is put on the schedule.
    expect(await Promise.all([updates.update(one), updates.update(other)])).toEqual(['', '']);
    expect((await updates.state()).deviceId).toBe(one.deviceId);
    const [{ serialNumber }] = await updates.schedules();
    expect(serialNumber).toBe(other.serialNumber);
    await program.simulate('updater', 'letGo');
    await updates.reaches('finished');
    // With 0 minutes the waiting update is due now and not at its planned time.
    await updates.send(ScheduledFirmwareEvents.Postpone, { toMinutes: 0, serialNumber });
    // The state still says 'finished' from the first device. Without waiting for the other id, the
    // next line could pass before the second update has begun.
    await expect.poll(async () => (await updates.state()).deviceId).toBe(other.deviceId);
    await updates.reaches('finished');
  });

  test('an update that starts by itself can be put off and refused, and waits for a charged device', async () => {
    const device = await updates.device();
    const { serialNumber } = device;
    // The setting has to come first, because the check of the cloud is what plans the update.
    await updates.set('FirmwareScheduleAllowAutomaticStart', true);
    await updates.checkCloud();
    const [planned] = await updates.schedules();
    expect(planned).toMatchObject({ serialNumber, deviceName: 'Morva Altus 75' });

    // The program gives the id as text, the simulator takes it as a number.
    await program.simulate('devices', 'setBattery', Number(device.deviceId), 5);
    await updates.send(ScheduledFirmwareEvents.Postpone, { toMinutes: 0, serialNumber });
    const notices = () => program.simulate<{ title: string; body: string }[]>('desktop', 'notices');
    // The notice tells that the attempt has been made and refused. Before it, a state of 'none'
    // would prove nothing.
    await expect
      .poll(async () => (await notices()).map(({ body }) => body))
      .toContainEqual(expect.stringContaining('Charge the device'));
    const [again] = await updates.schedules();
    // A refused attempt keeps the time that was planned first, so it does not count as a new plan.
    expect(again.firstScheduleUpdate).toEqual(planned.firstScheduleUpdate);
    expect(await updates.state()).toEqual({ type: 'none' });

    await program.simulate('devices', 'setBattery', Number(device.deviceId), 80);
    await updates.send(ScheduledFirmwareEvents.Postpone, { toMinutes: 0, serialNumber });
    await updates.reaches('finished');
    expect(await updates.state()).toMatchObject({ isForcedUpdate: true });

    // A newer release gives the updated device something to be planned again.
    await program.simulate('cloud', 'releaseFirmware', 'altus-75', '4.0.0');
    // The check below compares with the version on the device, so this must be the new one by
    // then.
    await expect.poll(async () => (await updates.device()).currentFirmVer?.self).toBe('3.12.4');
    await updates.checkCloud();
    await expect.poll(() => updates.schedules()).toHaveLength(1);
    const { requiredFirmVer } = await updates.device();
    // Forgetting names the version as well as the device. The check that follows finds the same
    // release and must not plan it again.
    await updates.send(ScheduledFirmwareEvents.Forget, { serialNumber, firmware: requiredFirmVer! });
    await updates.checkCloud();
    expect(await updates.schedules()).toEqual([]);
  });

  test('a package from a file is read, and installed without the cloud', async () => {
    const { deviceId } = await updates.device();
    // The archive is built from the simulator's own package, so that its description can be
    // compared with known values.
    const archive = await firmwareArchive(new FirmwareShelf().packagesOf('altus-75')[0]);
    const firmFile = await updates.pick('altus-75.zip', archive);
    // The whole cloud is gone before the file is read, so neither reading nor installing can lean
    // on it.
    await program.simulate('cloud', 'trouble', 'gone');

    const description = await updates.invoke(UpdatesEvents.UnpackInfoFromFirmwareFile, firmFile);
    expect(description).toMatchObject({ deviceName: 'Morva Altus 75', releases: [{ version: '3.12.4' }] });
    const update = (file: string) =>
      updates.invoke(UpdatesEvents.UpdateFirmwareFromFile, { deviceId, firmFile: file, options: [] });
    // No file at all and a file of zero bytes get the same answer, and neither starts an update:
    // the good file is accepted right after them.
    for (const unfit of ['', await updates.pick('empty.zip', Buffer.alloc(0))])
      expect(await update(unfit)).toBe('Please select valid file');
    // The first update has to be still running when the second one is asked for.
    await program.simulate('updater', 'hold');
    expect(await update(firmFile)).toBe('');
    expect(await update(firmFile)).toBe('Another update is in progress');
    await program.simulate('updater', 'letGo');
    await updates.reaches('finished');
    await expect.poll(async () => (await updates.device()).currentFirmVer?.self).toBe('3.12.4');
  });

  test('a newer version of the application is offered, and nothing but its installer is fetched', async () => {
    await program.simulate('cloud', 'releaseApplication', '99.0.0');
    // The headset must be known before the updates are counted, or the 2 below could be 1.
    await updates.device();
    await updates.checkCloud();
    // The request is passed as a function, which allows listening to begin before it is sent.
    const [news] = await updates.hears(EventsDescriptorDevice.UpdateDataRefresh, () =>
      updates.send(EventsDescriptor.RequestUpdateRefresh),
    );
    const { appUpdateStatus, updatesCount } = news;
    expect(appUpdateStatus).toMatchObject({ updateAvailable: true, latestVersion: '99.0.0' });
    expect(updatesCount).toBe(2); // the headset and the application

    const download = (url: string) =>
      updates.failure(EventsDescriptor.DownloadFile, { url, filePath: 'MorvaPallex.run' });
    expect(await download(appUpdateStatus.downloadUrl)).toBeUndefined();
    // Another address is refused although the file would be stored under the same name.
    expect(await download('https://updates.example/MorvaPallex.run?serial=1')).toMatchObject({
      message: 'Only the installer that is offered is fetched',
    });
  });

  test('a managed configuration locks settings and frees them when it ends', async () => {
    // Replaces the whole configuration; the program takes it over with the check that follows.
    const manage = async (managedAppSettings: { key: string; value: string }[]) => {
      await program.simulate('cloud', 'configure', { managedAppSettings });
      await updates.checkCloud();
    };
    // The text '0' arrives as the value false, and the setting becomes locked.
    await manage([{ key: 'PallexShowNotification', value: '0' }]);
    const setting = { key: 'PallexShowNotification', value: false, locked: true };
    expect(await updates.setting(setting.key)).toEqual(setting);
    // The user's wish is ignored and not kept for later: once the lock is gone, the value is still
    // false.
    await updates.set(setting.key, true);
    expect(await updates.setting(setting.key)).toEqual(setting);
    await manage([]);
    expect(await updates.setting(setting.key)).toEqual({ ...setting, locked: false });
  });
});

test('a cloud that never answers delays neither the window nor the devices', async ({
  startProgram,
  page,
}) => {
  const shown = (name: string) =>
    pageOf(page, WindowType.Main)
      .getByRole('button', { name: `Open ${name}` })
      .waitFor();
  // The cloud is silent from the start in the first round. In the second it falls silent only
  // after the first device is shown, and in both a further device must still appear.
  for (const cloud of ['silent', 'well']) {
    const program = await startProgram({ env: { SIMULATED_CLOUD: cloud } });
    await page.goto(program.address);
    await shown('Morva Altus 75');
    await program.simulate('cloud', 'trouble', 'silent');
    await program.simulate('devices', 'attach', 'altus-65');
    await shown('Morva Altus 65');
    // It waits for half a minute before it gives the cloud up.
    expect(await program.logs()).not.toContain('No answer from');
  }
});

test('a cloud that comes late makes up for all that devices have missed', async ({ startProgram, page }) => {
  const program = await startProgram({
    env: { SIMULATED_DEVICES: 'altus-75,altus-65', SIMULATED_CLOUD: 'gone' },
  });
  await page.goto(program.address);
  const mainWindow = pageOf(page, WindowType.Main);
  await mainWindow.getByText('Morva Altus 75').first().waitFor();
  const updates = new Updates(mainWindow);
  const { deviceId, isUpdateRequired } = await updates.device();
  // Without the cloud no release is known, so there is nothing to update to.
  expect(isUpdateRequired).toBe(false);
  const guidance = '63742EC9-89DA-5588-B86E-F030D07CB08F';
  // Prescribed while the cloud cannot be reached, so the device can learn of it only after the
  // recovery.
  await program.simulate('cloud', 'prescribe', 'altus-75', {
    managedDeviceSettings: [{ key: guidance, value: '0' }],
  });
  await program.simulate('cloud', 'recover');

  // Looks at the first device alone, here the altus-75.
  const device = () =>
    updates.invoke(EventsDescriptor.RequestConnectedDevices).then(([attached]) => attached);
  await expect.poll(device).toMatchObject({ isImageOptimized: true });
  const settings = () => updates.invoke(EventsDescriptorDevice.GetDeviceSettings, { deviceId });
  // The prescribed text '0' has become the number 0 on the device.
  await expect.poll(settings).toContainEqual(expect.objectContaining({ guid: guidance, currValue: 0 }));
  const notices = () => program.simulate<{ body: string }[]>('desktop', 'notices');
  const body = 'Your Morva Altus 65 device has a new firmware update available';
  // The second device must not be forgotten either. Other notices may stand beside this one.
  await expect.poll(notices).toContainEqual(expect.objectContaining({ body }));
});

test('an updater that outlives the program is met again, and nothing begins beside it', async ({
  startProgram,
  page,
}, info) => {
  const common = info.outputPath('temporary');
  const planted = 'morva-firmware-AbCdEf';
  await mkdir(join(common, planted), { recursive: true });
  // Sets both times of the folder to the beginning of 1970, which makes it look long abandoned.
  await utimes(join(common, planted), 0, 0);
  // Without a home the program gets one of its own; the second start is given the home of the
  // first. Both share the temporary folder.
  const start = async (home?: string) => {
    const program = await startProgram({ home, env: { TMPDIR: common } });
    await page.goto(program.address);
    const mainWindow = pageOf(page, WindowType.Main);
    await mainWindow.getByText('Morva Altus 75').first().waitFor();
    return { program, updates: new Updates(mainWindow) };
  };
  const first = await start();
  await first.program.simulate('updater', 'hold');
  expect(await first.updates.update(await first.updates.device())).toBe('');
  await first.updates.reaches('progress');
  // SIGKILL cannot be caught, so the program has no chance to tidy up or to end its updater.
  await first.program.stop('SIGKILL');
  const leftBehind = async () =>
    (await readdir(join(first.program.home, 'Morva Pallex'))).filter((name) =>
      /^(firmware|output)-/.test(name),
    );
  expect(await leftBehind()).toHaveLength(2);

  // In the same home the second program finds what the first one left, and takes up the state at
  // 50% again.
  const { program, updates } = await start(first.program.home);
  await expect
    .poll(() => updates.state())
    .toMatchObject({ type: 'progress', progress: 50, deviceFirmware: { deviceName: 'Morva Altus 75' } });
  const { deviceId } = await updates.device();
  // The content does not matter, as the running update is reason enough to refuse the file.
  const firmFile = await updates.pick('altus-75.img', Buffer.from('firmware'));
  const fromFile = { deviceId, firmFile, options: [] };
  expect(await updates.invoke(UpdatesEvents.UpdateFirmwareFromFile, fromFile)).toBe(
    'Another update is in progress',
  );
  // The updater that the first program started is let go through the second.
  await program.simulate('updater', 'letGo');
  // The state ends at 'none' here and not at 'finished', so the version on the device has to show
  // that the update succeeded.
  await updates.reaches('none');
  expect(await updates.device()).toMatchObject({ currentFirmVer: { self: '3.12.4' } });
  // The folders of the update are removed by the program that met the updater again.
  expect(await leftBehind()).toEqual([]);
  expect(await readdir(common)).toContain(planted); // it may be anybody's
});

/** The device and whatever it has become are unplugged. */
async function vanish(program: Program, name: string): Promise<{ deviceID: number }> {
  type Listed = { deviceID: number; deviceName: string };
  let device: Listed | undefined;
  // It is away for a moment, on its way into update mode.
  await expect
    .poll(async () => {
      // The list is read anew at each try and searched by name, because the id changes on the way
      // into update mode.
      const listed = await program.simulate<Listed[]>('devices', 'list');
      return (device = listed.find(({ deviceName }) => deviceName === name));
    })
    .toBeDefined();
  // The poll has ended with a device found, so the assertion holds, and this is the id it has now.
  await program.simulate('devices', 'detach', device!.deviceID);
  return device!;
}
