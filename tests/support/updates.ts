/*
 * Sets up the update service with real storage, package configuration and HTTP against a simulated
 * cloud, on top of the services from startDeviceServices. Windows, power, platform and notifier
 * are plain objects whose fields a test changes or whose calls are written down. Time stands in a
 * TestClock; live moves it in steps and waits in between until requests and updates have come to
 * rest. The files lie in one folder, which end removes after the services and the cloud are
 * closed.
 */
import {
  type DeviceFirmware,
  type FirmwareUpdateStateContext,
  type ManagedDevice,
  type MorvaAppSetting,
  OS,
} from '@shared/models';
import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { BehaviorSubject, Subject } from 'rxjs';
import { vi } from 'vitest';
import { theDesk } from '../../simulator/devices/src/the-desk';
import { CameraGuardService } from '../../src/main/services/cameras/camera-guard.service';
import { FirmwareInfoService } from '../../src/main/services/updates/firmware-info.service';
import { FirmwareSchedulerService } from '../../src/main/services/updates/firmware-scheduler.service';
import { HttpService } from '../../src/main/services/cloud/http.service';
import { PackageConfigurationService } from '../../src/main/services/cloud/package-configuration.service';
import { RunningUpdaterService } from '../../src/main/services/updates/running-updater.service';
import { PallexFirmwareUpdaterService } from '../../src/main/services/updates/pallex-firmware-updater.service';
import { StorageService } from '../../src/main/services/settings/storage.service';
import { UpdateService } from '../../src/main/services/updates/update.service';
import { UtilityService } from '../../src/main/services/platform/utility.service';
import { type AppWindow } from '../../src/main/services/windows/app-window/app-window';
import { appSettingsOver } from './app-settings';
import { buildProgram } from './built-program';
import { TestClock } from './clock';
import { openCloud, type TestCloud } from './cloud';
import { startDeviceServices, until } from './device-services';
import { hold, letGo, order } from './updater';

export type Updates = Awaited<ReturnType<typeof startUpdates>>;

/**
 * The program's updates over simulated devices, cloud and updater; only the windows are missing.
 * @param prepare what has happened to the cloud before the program starts
 */
export async function startUpdates(prepare?: (cloud: TestCloud) => void) {
  const { folder, program: tool } = buildProgram('firmware-updater');
  vi.stubEnv('XDG_CONFIG_HOME', folder);
  vi.stubEnv('SIMULATED_DEVICES_MEMORY', 'on'); // or the updater can't reach them
  const cloud = await openCloud();
  // Comes before the package configuration asks the cloud for the first time, so that request
  // already meets the changed cloud. The callback isn't awaited and has to do its work
  // synchronously.
  prepare?.(cloud);
  const clock = new TestClock();
  const http = new HttpService();
  const notices: string[] = [];
  const windows = {
    /** An update holds the critical state. */
    critical: false,
    /** A page does. */
    isPageAtWork: false,
    // Reads the field at each call and leaves out critical, so an update doesn't get in its own
    // way.
    isInCriticalStateBesides: (): boolean => windows.isPageAtWork,
    pageLost$: new Subject<AppWindow>(),
    updateTitle: () => undefined,
  };
  const platform = { isWindows10OrEarlier: false };
  const power = {
    isOnBattery: false,
    sleeps$: new BehaviorSubject(false),
    wakes$: new BehaviorSubject(false),
  };
  const log: string[] = [];
  const logging = {
    debug: () => undefined,
    info: (...values: unknown[]) => void log.push(values.join(' ')),
    warn: () => undefined,
    error: () => undefined,
    clearOldLogs: async () => true,
  };
  const settingsFolder = join(folder, 'settings');
  // Throws if the folder is already there, so each start needs a program folder without settings
  // in it.
  mkdirSync(settingsFolder);
  const storage = new StorageService(logging, settingsFolder);
  const appSettings = appSettingsOver(storage);
  const packageConfiguration = new PackageConfigurationService(
    {
      initialize: () => undefined,
      managedByOndrix: true,
      ondrixUrl: cloud.address,
      packageToken: 'PACKAGE-1',
      operatingSystem: OS.Windows,
    },
    appSettings,
    http,
    logging,
    storage,
    windows,
    { computerWakeUp$: power.wakes$ },
    clock,
  );
  // Waits for the first attempt, but a cloud that was prepared to refuse doesn't keep the program
  // from starting.
  await packageConfiguration.initialize().catch(() => undefined); // it goes on asking
  const runningUpdater = new RunningUpdaterService({ appDataFolder: folder }, logging);
  const firmwareUpdater = new PallexFirmwareUpdaterService(
    new UtilityService(),
    runningUpdater,
    { appDataFolder: folder },
    tool,
  );
  // Puts the real configuration, HTTP and firmware services in the place of the defaults that
  // reject; analytics and assets keep theirs. The device services run on a TestClock of their own,
  // not on the one returned here.
  const services = await startDeviceServices({
    appDataFolder: folder,
    packageConfiguration,
    http: http as never,
    firmwareInfo: new FirmwareInfoService(http, logging) as never,
    firmwareUpdater: firmwareUpdater as never,
  });
  const { devices } = services;
  const managedDevices = {
    findManagedDevice: (_device: { productId: number }): ManagedDevice | undefined => undefined,
    checkAllDevicesForManagedSettings: async () => undefined,
  };
  // Joins the name and the details into one line: notice('soon')('A', 'B') adds 'soon: A: B'.
  const notice =
    (name: string) =>
    (...details: string[]) =>
      void notices.push([name, ...details].join(': '));
  const scheduler = new FirmwareSchedulerService(storage, logging, appSettings, clock);
  const appState = { isWriting: false };
  let list: DeviceFirmware[] = [];
  let count = 0;
  const service = new UpdateService(
    {
      packageConfiguration,
      devices,
      logging,
      http,
      windowEvents: {
        // The flag that isAtWork reads, so live doesn't go on while an update holds it.
        SetCriticalState: (isOn) => (windows.critical = isOn),
        SendUpdateManagedAppSettings: () => undefined,
        // Each refresh replaces both variables. That is why list and count are handed out as
        // functions: plain values would stay the empty list and the 0 from the start.
        UpdateFirmwareInfoRefresh(records, _application, updatesCount) {
          list = records;
          count = updatesCount;
        },
      },
      notifier: {
        showAppUpdateNotification: notice('application'),
        showFirmwareUpdateNotification: notice('new firmware'),
        showForcedFirmwareUpdateNotification: notice('soon'),
        showPostponeForcedFirmwareUpdateNotification: notice('put off'),
        // Only a device that is in update mode is written down; the call for one that isn't adds
        // nothing.
        showFDUDeviceDetectedNotification({ isInFirmwareUpdateMode }) {
          if (isInFirmwareUpdateMode) notice('update mode')();
        },
      },
      managedDevices,
      appSettings,
      softphones: { updateSoftphoneIntegration: async () => undefined },
      scheduler,
      storage,
      power: {
        computerSleep$: power.sleeps$,
        computerWakeUp$: power.wakes$,
        isComputerOnBatteryPower: () => power.isOnBattery,
      },
      platform,
      deviceActivity: services.activity,
      cameraGuard: new CameraGuardService(devices, logging, windows, services.activity, storage, clock),
      windows,
      runningUpdater,
      appState: { setStateDeviceInUpdateProgress: (isWriting) => (appState.isWriting = isWriting) },
    },
    clock,
  );
  // The spies still call the real methods and only keep track of the promises. They sit on the
  // same objects that the services hold, so calls from inside the services count too, but not
  // those made before this point.
  const requests = [
    vi.spyOn(http, 'get'),
    vi.spyOn(http, 'getOndrix'),
    vi.spyOn(http, 'postAnalytics'),
    vi.spyOn(http, 'download'),
    vi.spyOn(devices, 'fw_downloadFirmware'), // unpacks it, too
  ];
  // A settled result is 'incomplete' while the promise of a call is still open, so one unfinished
  // request is enough to count as work.
  const isAtWork = () =>
    windows.critical ||
    requests.some(({ mock }) => mock.settledResults.some(({ type }) => type === 'incomplete'));
  /** Each answer leads to further questions. */
  const settled = async () => {
    // Ends after five quiet rounds in a row. Work seen after the fourth sets the count back to 0,
    // and five more are needed; a single quiet round could fall just between an answer and the
    // next question.
    for (let quiet = 0; quiet < 5; quiet = isAtWork() ? 0 : quiet + 1) await until(() => true);
  };

  // Keeps each state that is told, repeats included. The steps made from it drop only a repeat
  // that directly follows: A, A, B, A becomes A, B, A.
  const states: FirmwareUpdateStateContext[] = [];
  service.updateState$.subscribe((state) => states.push(state));

  // Tries again as long as the callback throws, and fails with the last of these errors when the
  // time is up. A record without currentFirmVer counts as not looked up, since a device can be in
  // the list before its versions are known.
  const lookedUp = (idOrName: string) =>
    vi.waitFor(() => {
      const record = service.deviceUpdatesList.find(
        ({ deviceId, deviceName }) => deviceId === idOrName || deviceName === idOrName,
      );
      if (!record?.currentFirmVer) throw new Error('not looked up yet');
      return record;
    });

  return {
    service,
    devices,
    scheduler,
    cloud,
    http,
    clock,
    packageConfiguration,
    appSettings,
    notices,
    log,
    windows,
    platform,
    power,
    appState,
    storage,
    managedDevices,
    commands: services.commands,
    cameraCommands: services.cameraCommands,
    activity: services.activity,
    firmwareUpdater,
    updater: { order, hold, letGo },
    states,
    /** The steps of the updates so far, each once. */
    steps: () => states.map(({ type }) => type).filter((type, at, all) => type !== all[at - 1]),
    list: () => list,
    count: () => count,

    // Goes straight to the storage, with the key repeated inside the record, so a test can also
    // lock a setting.
    set(key: string, value: MorvaAppSetting['value'], locked = false): void {
      storage.setItem(key, { key, value, locked });
    },

    /** Lets time pass in small steps; whatever falls due in one is done before the next, updates included. */
    async live(milliseconds: number): Promise<void> {
      await settled();
      // The end is fixed once, after the first settling. With 700,000 milliseconds the steps are
      // 300,000, 300,000 and 100,000, so the clock never passes the end; with 0 nothing but the
      // settling happens.
      for (const end = clock.now() + milliseconds; clock.now() < end; await settled())
        await clock.pass(Math.min(300_000, end - clock.now()));
    },
    /** Nothing can be stored while the disk is full. */
    fillDisk(): void {
      // A file in the folder's place makes each write below that path fail, whatever rights the
      // user has. What was stored on disk until then is lost.
      rmSync(settingsFolder, { recursive: true });
      writeFileSync(settingsFolder, 'a file where the folder was');
    },
    // Only for use after fillDisk: without recursive, rmSync throws on a folder. The new folder is
    // empty.
    clearDisk(): void {
      rmSync(settingsFolder);
      mkdirSync(settingsFolder);
    },

    /** The state of a simulated device, for changes that it tells nobody. */
    simulated: (id: string) => theDesk().find(Number(id)).state,
    /** A device that another one brings along, by its name. */
    known: lookedUp,
    /** Plugs a device in and waits until its updates have been looked up. */
    attach: async (...device: Parameters<typeof services.attach>) =>
      lookedUp(await services.attach(...device)),
    attachCamera: async (...camera: Parameters<typeof services.attachCamera>) =>
      lookedUp(await services.attachCamera(...camera)),
    async reaches(type: FirmwareUpdateStateContext['type']): Promise<void> {
      await vi.waitFor(() => {
        // Names the current state, so a test that runs out of time shows where the update got
        // stuck.
        if (service.updateState.type !== type) throw new Error(`${service.updateState.type} isn't ${type}`);
      });
    },
    // The folder goes last, because the services and the updater work in it until they have ended.
    // unstubAllEnvs also takes back variables that the test itself has stubbed.
    async end(): Promise<void> {
      letGo();
      await services.end();
      await cloud.close();
      vi.unstubAllEnvs();
      await vi.waitFor(() => rmSync(folder, { recursive: true, force: true })); // an updater may still write there
    },
    // Only builds the path; nothing is created there.
    folder: (name: string) => join(folder, name),
  };
}
