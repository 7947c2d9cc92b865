/*
 * Wires the program's own device, camera and Bluetooth services together by hand and gives them
 * small recording objects for windows, notifications, logs and storage. Devices are plugged in
 * through the simulators' controls, and what the services then send out ends up in arrays that a
 * test reads. Waiting means polling in real time until a condition holds, and then letting the
 * clocks of both simulators come to rest. A test starts the services, attaches devices, looks at
 * what was written down and finally calls end.
 */
import { type enumWLANProtocol, type FirmwareRelease, type MorvaAppSetting } from '@shared/models';
import { Subject } from 'rxjs';
import { commands as cameraCommands } from '../../simulator/cameras/src/controls';
export { resourceArchive } from '../../simulator/cloud/archives';
export { firmwareImage as cameraFirmware } from '../../simulator/cameras/src/firmware-image';
import { clearPorts, thePorts } from '../../simulator/cameras/src/the-ports';
import { commands } from '../../simulator/devices/src/controls';
import { theDesk } from '../../simulator/devices/src/the-desk';
import { type WorkFile } from '../../src/main/helpers/work-folder';
import { DeviceEventsSender } from '../../src/main/services/windows/device-events-sender';
import { BluetoothService } from '../../src/main/services/bluetooth/bluetooth.service';
import { MorvaSDKDeviceProvider } from '../../src/main/services/device_providers/morva-sdk-device-provider';
import { DeviceActivityService } from '../../src/main/services/devices/device-activity.service';
import { DevicesService } from '../../src/main/services/devices/devices.service';
import { MorvaPluginService } from '../../src/main/services/morva-plugin/morva-plugin.service';
import { NetworkService } from '../../src/main/services/zor-devices/network.service';
import { type FirmwareInfoService } from '../../src/main/services/updates/firmware-info.service';
import { UpdateReturnCodeService } from '../../src/main/services/updates/update-return-code.service';
import { UtilityService } from '../../src/main/services/platform/utility.service';
import { UvcDevicesService } from '../../src/main/services/cameras/uvc-devices.service';
import { VideoService } from '../../src/main/services/cameras/video.service';
import { VideoPluginService } from '../../src/main/services/cameras/video-plugin.service';
import { WindowEventsSenderService } from '../../src/main/services/windows/window-events-sender.service';
import { idOf, ZorDevicesService } from '../../src/main/services/zor-devices';
import { TestClock } from './clock';
import { WAIT_MS } from './limits';

/**
 * A function, so that the rejected promise comes into being only when a service asks; one made in
 * advance would count as an unhandled rejection.
 */
const notAvailable = () => Promise.reject(new Error('No configuration URL available'));

/** What stands around the device services. A test puts its own in the place of what it is about. */
const surroundings = () => ({
  appDataFolder: '/nowhere',
  packageConfiguration: {
    initialize: async (): Promise<void> => undefined,
    morvaConfiguration: { id: '1', manifestEndpoint: '', firmwareEndpoint: 'https://firmware.example/v4' },
    configurationApplied$: new Subject<void>(),
    getUnsecuredNetworkProtocols: (): enumWLANProtocol[] => [],
  },
  analytics: {
    postDeviceDetectionEventsAsync: async () => undefined,
    postDeviceNetworkInterfacesAsync: async () => undefined,
    postDeviceBatteryEventsAsync: async () => undefined,
  },
  assets: {
    downloadHiResDeviceImage: notAvailable as () => Promise<string>,
    getDeviceNamedAssetImagePath: notAvailable,
    getRegulatoryCertificationUrl: notAvailable,
    fetchDeviceResourceVersion: notAvailable as () => Promise<unknown>,
    downloadDeviceResourceZip: notAvailable as () => Promise<WorkFile>,
  },
  firmwareInfo: {
    getFirmwareInfo: notAvailable as FirmwareInfoService['getFirmwareInfo'],
    downloadFirmware: notAvailable as (release: FirmwareRelease, filePath: string) => Promise<void>,
  },
  firmwareUpdater: { updateFirmware: async (): Promise<number> => 0 },
  http: {
    get: notAvailable as <Answer>(url: string) => Promise<Answer | undefined>,
    download: notAvailable as (url: string, file: string) => Promise<number>,
  },
  settings: { PeopleCountInterval: 300_000, OndrixAnalyticsLevel: 'Basic' } as Record<
    string,
    MorvaAppSetting['value']
  >,
});

/**
 * The program's device services over simulated devices, without windows, cloud or container. What leaves them is
 * written down.
 */
export async function startDeviceServices(changes: Partial<ReturnType<typeof surroundings>> = {}) {
  // Merged one level deep: a test that passes settings replaces the whole record, so { settings: {
  // PeopleCountInterval: 1000 } } leaves OndrixAnalyticsLevel undefined. The defaults are made
  // anew for each start, so no two starts share their Subject or their settings record.
  const around = { ...surroundings(), ...changes };
  // Each entry begins with a channel or a name, followed by the values. Window messages, uploads,
  // device logs, button presses and the critical state share this one list, so their order among
  // each other is kept.
  const pushes: unknown[][] = [];
  const notices: unknown[][] = [];
  const log: { level: string; values: unknown[] }[] = [];

  // The writers of all levels fill the same array, so entries of different levels stay in the
  // order in which they came.
  const write =
    (level: string) =>
    (...values: unknown[]) =>
      void log.push({ level, values });
  const logging = {
    debug: write('debug'),
    info: write('info'),
    log: write('log'),
    warn: write('warn'),
    error: write('error'),
  };
  // The name goes in front: notice('battery low')(7) adds ['battery low', 7].
  const notice =
    (name: string) =>
    (...values: unknown[]) =>
      void notices.push([name, ...values]);
  const notifier = {
    showFDUDeviceDetectedNotification: notice('update mode'),
    showDeviceAccessIssueNotification: notice('access issue'),
    showBatteryLowNotification: notice('battery low'),
  };
  const networks = new NetworkService(around.packageConfiguration);
  const windows = {
    // The query that picks the windows is dropped, so a message is written down once per call,
    // however many windows it is meant for. It is cloned at this moment, because a record that a
    // service changes later would otherwise change in the list too. structuredClone throws on a
    // function, as sending between processes would.
    messageWindows: (_query: unknown, ...message: unknown[]) => void pushes.push(structuredClone(message)),
    setCriticalState: (...values: unknown[]) => void pushes.push(['critical state', ...values]),
  };
  // One object for both the sender and DevicesService, so that they see the same value.
  const appState = { deviceUpdateIsInProgress: { value: false } };
  const sender = new DeviceEventsSender(windows as never, networks, appState);
  const utility = new UtilityService();
  const windowEvents = new WindowEventsSenderService(windows as never);
  const clock = new TestClock();
  const appSettings = {
    // Looks the value up at each call, so a test can change around.settings while the services
    // run; an unknown key gives undefined. Such a change announces nothing by itself: for that
    // there is onApplicationSettingsUpdated.
    getSetting: (key: string) => ({ key, value: around.settings[key], locked: false }),
    onApplicationSettingsUpdated: new Subject<void>(),
  };
  const uses: unknown[][] = [];
  const videoPlugin = new VideoPluginService(
    logging,
    {
      // The camera is cut down to its ID, so that a test compares plain values.
      log: async (camera, ...use) => void uses.push([camera.deviceID, ...use]),
    },
    sender,
    { isFeatureEnabled: async () => true },
    appSettings as never,
    clock,
  );
  const uvcDevices = new UvcDevicesService(
    logging,
    around.http,
    { appDataFolder: around.appDataFolder },
    around.packageConfiguration,
  );

  const zorDevices = new ZorDevicesService(
    around.packageConfiguration,
    sender,
    { appDataFolder: around.appDataFolder },
    notifier,
    around.analytics,
    logging,
    new UpdateReturnCodeService(),
    around.firmwareUpdater,
    around.firmwareInfo,
    networks,
  );
  const devices = new DevicesService(
    utility,
    sender,
    around.analytics,
    logging,
    zorDevices,
    uvcDevices,
    videoPlugin,
    around.assets,
    appState,
    around.packageConfiguration,
  );
  // Given to both activity and video, so one next({ id }) reaches the two of them.
  const pageLost$ = new Subject<{ id: number }>();
  const stored = new Map<string, unknown>();
  const storage = {
    getItem: <Value>(key: string) => stored.get(key) as Value | undefined,
    // Cloned on the way in, so later changes to the caller's object don't reach the store. getItem
    // hands out the stored object itself.
    keepItems: (items: readonly (readonly [key: string, value: unknown])[]) =>
      items.forEach(([key, value]) => stored.set(key, structuredClone(value))),
  };
  const activity = new DeviceActivityService(devices, { pageLost$ }, storage, clock);
  const computerWakeUp$ = new Subject<boolean>();
  const video = new VideoService(
    logging,
    devices,
    sender,
    windowEvents,
    videoPlugin,
    { pageLost$ },
    activity,
  );
  const bluetooth = new BluetoothService(logging, devices, sender);
  const provider = new MorvaSDKDeviceProvider(around.packageConfiguration, logging);
  const plugin = new MorvaPluginService(
    devices,
    logging,
    bluetooth,
    notifier,
    { onRingtoneUploadProgress: (...values) => void pushes.push(['upload', ...values]) },
    provider,
    { log: async (_device, entry) => void pushes.push(['device log', entry]) },
    zorDevices,
    video,
    around.assets,
    {
      connect: (connection) => activity.connect(connection),
      whenFree: (id, work) => activity.whenFree(id, work),
      // Written down first and then passed on, so the press is in the list whatever activity makes
      // of it.
      onDeviceBtnPress(...values) {
        pushes.push(['button', ...values]);
        activity.onDeviceBtnPress(...values);
      },
    },
    { getManifestCopiedDevicesPids: () => [], getPathToPreloadResource: notAvailable },
    around.packageConfiguration,
    { computerWakeUp$ },
  );
  // Both steps are awaited before the services are handed out, so a test can attach its first
  // device only after they have finished.
  await plugin.subscribe();
  await videoPlugin.startDetection();

  return {
    around,
    commands,
    zorDevices,
    devices,
    bluetooth,
    plugin,
    provider,
    activity,
    storage,
    appSettings,
    clock,
    cameraCommands,
    uvcDevices,
    video,
    videoPlugin,
    pageLost$,
    computerWakeUp$,
    /** What is written down of the use of cameras. */
    uses,
    /** Messages to windows and to neighbours. */
    pushes,
    notices,
    log,
    errors: () => log.filter(({ level }) => level === 'error').map(({ values }) => values),
    // Gives the entries of one channel, oldest first and without its name: ['button', 3, 'up']
    // becomes [3, 'up'].
    pushed: (channel: string) => pushes.filter(([name]) => name === channel).map(([, ...values]) => values),

    /** The device of a data file itself, for what happens to it without a command. */
    simulated: (name: string) => theDesk().device(name),

    /** Plugs a device in and waits until the windows know it. Answers its number, which is its id unless it was there. */
    async attach(...device: Parameters<typeof commands.attach>): Promise<string> {
      const number = commands.attach(...device);
      // The windows know the device by idOf(handle), which can differ from the number, so the
      // handle is needed for the wait. The device has to be on the desk as soon as attach returns;
      // otherwise find gives undefined and this line throws.
      const { handle } = theDesk().attached.find(({ handle: { deviceID } }) => deviceID === number)!;
      await until(() => pushes.some(([channel, record]) => isAttachOf(idOf(handle), channel, record)));
      return String(number);
    },
    /** The same for a camera of the camera API. */
    async attachCamera(...camera: Parameters<typeof cameraCommands.attach>): Promise<string> {
      // The path of a camera serves as its deviceId directly, so there is no handle to look up.
      const path = cameraCommands.attach(...camera);
      await until(() => pushes.some(([channel, record]) => isAttachOf(path, channel, record)));
      return path;
    },
    // The promise is that of dispose, so a test has to await it before it starts the services
    // again.
    end(): Promise<void> {
      clearPorts();
      return plugin.dispose();
    },
  };
}

export type DeviceServices = Awaited<ReturnType<typeof startDeviceServices>>;

/**
 * The channel is compared first, because the record of another channel may have no deviceId or be
 * no object at all, and the cast checks nothing at run time.
 */
const isAttachOf = (id: string, channel: unknown, record: unknown) =>
  channel === 'device-attached' && (record as { deviceId: string }).deviceId === id;

/** Lets the devices and the program work until something is so. */
export async function until(isSo: () => unknown, milliseconds = WAIT_MS): Promise<void> {
  // Real time and not the TestClock, which moves only when a test moves it and so could never end
  // the wait.
  const end = Date.now() + milliseconds;
  // Asked before the time is looked at, so a condition that already holds passes even with 0
  // milliseconds. The answer isn't awaited: a promise would count as true at once, so isSo has to
  // be synchronous.
  while (!isSo()) {
    // A function in a template string turns into its source, so the message shows which condition
    // failed.
    if (Date.now() > end) throw new Error(`This did not come true: ${isSo}`);
    // Gives the event loop a turn, in which timers and I/O get on. Awaiting a resolved promise
    // would only run microtasks and hold those up.
    await new Promise((resolve) => setImmediate(resolve));
  }
  // What made the condition true may have set off more work in the simulators. With () => true as
  // the condition this line is all that remains, and settled in updates.ts uses it that way.
  await Promise.all([theDesk().clock.idle(), thePorts().clock.idle()]);
}
