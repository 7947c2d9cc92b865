/*
 * Gives the registry one method per row of a table. A row names the services that can carry out an
 * operation and what the caller gets when the device's type has none of them. At load time a loop
 * puts a function for each row on the prototype of `Dispatch`; when called, it finds the type by
 * the device id and calls the method of the same name on the matching service, or the row's
 * fallback. Orders, as opposed to questions, are also tracked per device so that `ordersDone` can
 * wait for them. The types further down derive the signatures from the same table, so a new row
 * needs no hand-written method.
 */
import { enumDeviceType, enumGalleryVideoMode } from '@shared/models';
import { setImmediate } from 'node:timers/promises';
import { messageOf } from '../../helpers/failures';
import { within } from '../../helpers/time';
import { type UvcDevicesService } from '../cameras/uvc-devices.service';
import { type ZorDevicesService } from '../zor-devices';
import { type DeviceList } from './device-list';
import { type Log } from './neighbours';

/**
 * What a fallback gets to know of the call. `isAttached` is false when the list doesn't know the
 * type of the id, which tells a device that has gone from one that merely lacks the operation.
 */
interface Call {
  readonly operation: string;
  readonly deviceId: string;
  readonly log: Log;
  readonly isAttached: boolean;
}

/** Whatever a device is asked leaves it as it is. */
const isQuestion = (operation: string) => /^(bt_)?(get|is)[A-Z]/.test(operation);

/** What a device gets that has no service for an operation. Callers tell the three kinds apart. */
type Otherwise<Answer> = (call: Call) => Promise<Answer>;

/**
 * Each caller gets a value of its own: some add to the list that they are given. An order to a device that has gone
 * fails, since nobody has carried it out.
 */
const answers =
  <Answer>(value: Answer): Otherwise<Answer> =>
  async ({ operation, deviceId, isAttached }) => {
    // For an unknown id, `getZoomAsync` still resolves null, whereas `setZoomAsync` rejects. For
    // an attached camera of the other type both resolve null. As the function is async, the error
    // arrives as a rejection.
    if (!isAttached && !isQuestion(operation)) throw new Error(`Device not found with id: ${deviceId}`);
    // The table holds one value per row for the life of the program. The copy has to be deep:
    // `getCameraControls` answers an object with two lists inside, which a shallow copy would
    // share between callers.
    return structuredClone(value);
  };

/**
 * Yields, for example, "getVideoModeAsync() is not supported by this device".
 */
const unsupported = (operation: string) => `${operation}() is not supported by this device`;

/** Fails later, with a bare text. */
const rejects =
  (text?: string): Otherwise<never> =>
  ({ operation }) =>
    Promise.reject(text ?? unsupported(operation));

/** Fails at once, with an error. */
const throws =
  (text?: string): Otherwise<never> =>
  ({ operation }) => {
    // Neither this function nor the one made by `serve` is async, so the error leaves the call
    // before there is a promise. A `.catch` on the result doesn't see it; a `try` around the call
    // does.
    throw new Error(text ?? unsupported(operation));
  };

/**
 * The value isn't copied, unlike in `answers`, so it suits undefined and texts but not lists. It
 * doesn't look at `isAttached` either: an order to a device that has gone is logged and answered
 * like any other. Rows bring their own `write` because level and wording differ.
 */
const logsAndAnswers =
  <Answer>(value: Answer, write: (log: Log, text: string, deviceId: string) => void): Otherwise<Answer> =>
  ({ operation, deviceId, log }) => {
    write(log, unsupported(operation), deviceId);
    return Promise.resolve(value);
  };

/**
 * The keys by which rows and `servers` refer to the two services; `serve` turns them into the
 * objects.
 */
type Server = 'zor' | 'uvc';

/**
 * A type without an entry, such as Unknown, has no server and gets the fallback of each row.
 */
const servers: Partial<Record<enumDeviceType, Server>> = {
  [enumDeviceType.Zor]: 'zor',
  [enumDeviceType.Uvc]: 'uvc',
};

/**
 * `By` keeps the exact keys in the type, so that `Operation` can take the signature from the right
 * service.
 */
interface Row<By extends Server, Answer> {
  readonly by: readonly By[];
  readonly otherwise: Otherwise<Answer>;
  /** The outcome arrives as an event of the device, if at all: a failure goes to the log only, under this name. */
  readonly failsQuietlyAs?: string;
}

/**
 * Two calls instead of one, so that `By` is fixed by the first and `Answer` is inferred separately
 * from the fallback in the second.
 */
const row =
  <By extends Server>(...by: By[]) =>
  <Answer>(otherwise: Otherwise<Answer>): Row<By, Answer> => ({ by, otherwise });

/** Served by the device SDK. */
const zor = row('zor');
/** Served by the camera API. */
const uvc = row('uvc');
/**
 * The operation must exist under the same name on both services, since `serve` picks one by the
 * type of the device.
 */
const both = row('zor', 'uvc');

/**
 * The name for the log can differ from the operation: failures of `toggleRemoteManagementAsync`
 * are logged as `enableRemoteManagementAsync`.
 */
const quietly = <By extends Server, Answer>(failsQuietlyAs: string, line: Row<By, Answer>) => ({
  ...line,
  failsQuietlyAs,
});

/**
 * Hands over the id as a separate argument, not as part of the text.
 */
const logWithId = (log: Log, text: string, deviceId: string) => log.error(text, deviceId);

/** Every operation that is one call of the same name on the service of the device's type. */
const operations = {
  getContrastLimitsAsync: zor(answers(null)),
  getSharpnessLimitsAsync: zor(answers(null)),
  getBrightnessLimitsAsync: zor(answers(null)),
  getSaturationLimitsAsync: zor(answers(null)),
  getWhiteBalanceLimitsAsync: zor(answers(null)),
  setContrastLevelAsync: zor(answers(null)),
  getContrastLevelAsync: zor(answers(null)),
  setBrightnessLevelAsync: zor(answers(null)),
  getBrightnessLevelAsync: zor(answers(null)),
  setSharpnessLevelAsync: zor(answers(null)),
  getSharpnessLevelAsync: zor(answers(null)),
  setSaturationLevelAsync: zor(answers(null)),
  getSaturationLevelAsync: zor(answers(null)),
  setWhiteBalanceAsync: zor(answers(null)),
  getWhiteBalanceAsync: zor(answers(null)),
  applyColorControlPresetAsync: zor(answers(null)),
  storeColorControlPresetAsync: zor(answers(null)),

  setPanTiltAsync: zor(answers(null)),
  getPanTiltAsync: zor(answers(null)),
  getPanTiltLimitsAsync: zor(answers(null)),
  setZoomAsync: zor(answers(null)),
  getZoomAsync: zor(answers(null)),
  getZoomLimitsAsync: zor(answers(null)),
  applyPTZPresetAsync: zor(answers(null)),
  storePTZPresetAsync: zor(answers(null)),
  setPanTiltRelativeActionAsync: zor(answers(null)),
  setZoomRelativeActionAsync: zor(answers(null)),
  restoreVideoRoomDefaultsAsync: zor(answers(null)),

  isDefaultVideoHDREnabledAsync: zor(answers(null)),
  isVideoHDREnabledAsync: zor(answers(null)),
  defaultVideoHDREnableAsync: zor(answers(null)),
  videoHDREnableAsync: zor(answers(null)),
  setFramoraLatencyAsync: zor(answers(null)),
  getFramoraLatencyAsync: zor(answers(null)),

  getScenaraMode: zor(answers(enumGalleryVideoMode.Off)),
  setPanoForSingleStreamMode: zor(answers(undefined)),
  getPanoForSingleStreamModeEnabled: zor(answers(false)),
  getVideoModeAsync: zor(rejects()),
  setVideoModeAsync: zor(rejects()),
  getVideoStreamNameAsync: zor(throws()),
  getVideoModeConfigAsync: zor(throws()),
  getSensorRegionsAsync: zor(rejects()),
  setPictureInPictureAsync: zor(rejects()),
  getPictureInPictureAsync: zor(rejects()),
  getWhiteboardPosition: zor(rejects()),
  setWhiteboardPosition: zor(rejects()),
  getWhiteboardOnMainStreamAsync: zor(rejects()),
  setWhiteboardOnMainStreamAsync: zor(rejects()),

  getCameraControls: uvc(answers({ cameraControls: [], ptzControls: [] })),
  setCameraControlValue: uvc(answers(false)),
  saveCameraControls: uvc(answers(false)),
  restoreCameraControls: uvc(answers(null)),
  setCameraControlAutoEnabled: uvc(answers(false)),

  isMusicEqualizerSupported: zor(answers(false)),
  isMusicEqualizerEnabled: zor(answers(false)),
  enableMusicEqualizer: zor(rejects('Not Supported')),
  getMusicEqualizerParameters: zor(rejects('Not Supported')),
  setMusicEqualizerParameters: zor(rejects('Not Supported')),

  getImagePath: both(answers('')),
  getImageThumbnailPath: both(answers('')),
  getDeviceNamedAsset: zor(answers('')),
  getDeviceIsImageUploadSupported: zor(answers(false)),
  getDeviceIsRingtoneUploadSupported: zor(answers(false)),
  uploadToDeviceImage: zor(answers(false)),
  uploadToDeviceRingtone: zor(answers(false)),

  fw_downloadFirmware: both(answers(undefined)),
  fw_getFirmwareFilePath: zor(rejects('')),

  bt_searchNewDevices: zor(answers(undefined)),
  bt_getSecureConnectionModeAsync: zor(answers(-1)),
  bt_connectBTDevice: zor(answers('')),
  bt_connectNewDevice: zor(answers('')),
  bt_connectPairedDevice: zor(answers('')),
  bt_disconnectBTDevice: zor(answers('')),
  bt_disconnectPairedDevice: zor(answers('')),
  bt_unpairSelectedDevice: zor(answers(undefined)),
  bt_clearPairingList: zor(answers(undefined)),
  bt_clearPairedDeviceAsync: zor(answers('')),
  bt_stopBTPairing: zor(answers('')),
  bt_setAutoPairing: zor(answers('')),
  bt_setBTPairing: zor(answers('')),
  bt_getPairingList: zor(answers([])),
  bt_getAutoPairing: zor(answers(false)),
  bt_getConnectedBTDeviceName: zor(answers('')),
  bt_isPairingListSupported: zor(answers(false)),
  getDeviceBlueToothName: zor(rejects()),
  setDeviceBlueToothName: zor(rejects()),

  validateDeviceOndrixUrl: zor(
    logsAndAnswers(undefined, (log, text, deviceId) => log.warn(`${text}: ${deviceId}`)),
  ),
  getDeviceOndrixUrl: zor(rejects()),
  setDeviceOndrixUrl: zor(rejects()),
  applyOndrixManagement: zor(rejects()),
  isRemoteManagementEnabledAsync: zor(rejects()),
  getDevicePassword: zor(rejects()),
  setDevicePassword: zor(rejects()),
  getWizardMode: zor(rejects()),
  setWizardMode: zor(rejects()),

  getDeviceSystemLogs: zor(rejects()),
  triggerDeviceDiagnostics: zor(rejects()),
  enableDevLog: zor(answers(undefined)),
  getDeviceSerialNumber: zor(answers('')),
  getDevicePanicCodes: zor(answers([])),
  getRemoteControlFirmwareVersionAsync: zor(rejects()),
  getUSBStateAsync: zor(rejects()),

  isSetDateTimeSupported: zor(answers(false)),
  setDateTime: zor(answers(undefined)),
  getDateTimeAsync: zor(rejects()),
  getBatteryStatus: zor(answers(null)),
  getExtendedBatteryStatus: zor(answers(null)),
  setSoftphoneOnAttach: zor(answers(undefined)),

  isFeatureSupported: zor(answers(false)),
  isFactoryResetSupported: zor(answers(false)),
  isSettingProtectionEnabled: zor(answers(false)),
  enableFirmwareLock: zor(answers(undefined)),
  isDectHeadset: zor(answers(false)),

  getDeviceSettings: both(answers([])),
  getDeviceSettingDetails: both(answers([])),

  connectWLANInterfaceAsync: zor(rejects()),
  resetWLANInterfaceAsync: zor(rejects('reset connectWLANInterfaceAsync() is not supported by this device')),
  connectWLANToNetworkFromScanAsync: zor(throws()),
  getEthernetIPv4StatusAsync: zor(throws()),
  getWLANIPv4StatusAsync: zor(rejects()),
  getMACAddressAsync: zor(rejects()),
  getNetworkAuthenticationModeAsync: zor(rejects()),
  enableEthernetAsync: zor(throws()),
  enableWLANAsync: zor(throws()),
  setUpCertificateAuthentication: zor(throws()),
  getCertificateSigningRequest: zor(logsAndAnswers('', (log, text) => log.error(text))),
  getConnectedWlanConfig: zor(logsAndAnswers(undefined, logWithId)),
  startWLANScanAsync: quietly('startWLANScanAsync', zor(logsAndAnswers(undefined, logWithId))),
  toggleRemoteManagementAsync: quietly(
    'enableRemoteManagementAsync',
    zor(logsAndAnswers(undefined, logWithId)),
  ),
} satisfies Partial<Record<keyof ZorDevicesService | keyof UvcDevicesService, Row<Server, unknown>>>;

/**
 * The table is checked with `satisfies`, which rejects a name that neither service has but keeps
 * the precise type of each row. An annotation would widen the rows, and the types below would lose
 * servers and answers.
 */
type Table = typeof operations;
/**
 * `never[]` lets methods with any further parameters match, as long as the first is the id and
 * they return a promise.
 */
type Signature = (id: string, ...args: never[]) => Promise<unknown>;
type ArgumentsOf<Method> = Method extends (...args: infer Args) => unknown ? Args : never;
/**
 * Yields never for a method that doesn't fit `Signature`; the answer then has only the type of the
 * fallback.
 */
type AnswerOf<Method> = Method extends Signature ? Awaited<ReturnType<Method>> : never;

/**
 * A missing name gives never, which vanishes from the union in `Served`.
 */
type MethodOf<Service, Name> = Name extends keyof Service ? Service[Name] : never;
/**
 * The key stands on the left of `extends` to test whether the row includes that server. A row for
 * both yields the union of the two methods.
 */
type Served<By, Name> =
  | ('zor' extends By ? MethodOf<ZorDevicesService, Name> : never)
  | ('uvc' extends By ? MethodOf<UvcDevicesService, Name> : never);

/**
 * The caller must reckon with the service's answer or the fallback's. Fallbacks that only fail
 * have the type never and add nothing, while `getScenaraMode` may also answer the default mode.
 */
type Operation<Name, Line> =
  Line extends Row<infer By, infer Default>
    ? (...args: ArgumentsOf<Served<By, Name>>) => Promise<AnswerOf<Served<By, Name>> | Default>
    : never;

type Operations = { [Name in keyof Table]: Operation<Name, Table[Name]> };

/** An order that has no answer by then may never get one: nobody waits for it any longer. */
const ORDER_MS = 2_000;

/**
 * Isn't exported under this name, because the class alone lacks the types of the methods that the
 * loop below adds.
 */
class Dispatch {
  /**
   * A device has an entry only while at least one of its orders is open. `ordersDone` ends its
   * loop on that, so an empty set must not stay behind.
   */
  private readonly orders = new Map<string, Set<Promise<unknown>>>();

  constructor(
    protected readonly devices: DeviceList,
    protected readonly zorDevices: ZorDevicesService,
    protected readonly uvcDevices: UvcDevicesService,
    protected readonly logging: Log,
  ) {}

  getDeviceTypeEnum(deviceId: string): enumDeviceType {
    // An unknown id is logged as an error but still returned as Unknown, so each call from the
    // table for a device that has gone leaves a line in the log.
    const type = this.devices.typeOf(deviceId);
    if (type === enumDeviceType.Unknown) {
      this.logging.error(`getDeviceType: Could not find device with id: ${deviceId}`);
    }
    return type;
  }

  /** When the device has answered all that it was told to do, the next steps of longer orders included. */
  async ordersDone(deviceId: string): Promise<void> {
    // The map is read anew each round. Say order A is open: once it settles its entry goes, and
    // its caller may then give order B, which makes a new entry. The next round finds B and waits
    // for it too. Failed orders count as done.
    for (let orders; (orders = this.orders.get(deviceId));) {
      await Promise.allSettled(orders);
      await setImmediate(); // the next step has begun by then
    }
  }

  /**
   * The time limit applies to the tracked promise alone. The caller holds the original answer and
   * may still get it after the order has been forgotten here.
   */
  private follow(deviceId: string, answer: Promise<unknown>): void {
    const orders = this.orders.get(deviceId) ?? new Set();
    const order = within(ORDER_MS, answer);
    this.orders.set(deviceId, orders.add(order));
    const forget = () => {
      orders.delete(order);
      if (orders.size === 0) this.orders.delete(deviceId);
    };
    // Passed for both outcomes, so an order that fails or runs out of time is removed as well and
    // causes no unhandled rejection through this promise. The caller's own promise still has to be
    // handled by the caller.
    order.then(forget, forget);
  }

  static serve(operation: string, { by, otherwise, failsQuietlyAs }: Row<Server, unknown>) {
    // A plain function, since `this` must be the registry on which the method is called. Being
    // made in a static method, it can still reach the private `follow`.
    return function (this: Dispatch, deviceId: string, ...args: never[]): Promise<unknown> {
      const type = this.getDeviceTypeEnum(deviceId);
      const server = servers[type];
      // The second test catches attached devices of the wrong type: `setCameraControlValue` on a
      // Zor device finds the server "zor", the row lists only "uvc", and the caller gets false.
      if (!server || !by.includes(server)) {
        const isAttached = type !== enumDeviceType.Unknown;
        return otherwise({ operation, deviceId, isAttached, log: this.logging });
      }
      const service = server === 'zor' ? this.zorDevices : this.uvcDevices;
      // Called as a member of the service, which keeps its `this`. The cast drops all checking of
      // the arguments; that is left to the types in `Operations`.
      const answer = (service as unknown as Record<string, Signature>)[operation](deviceId, ...args);
      // Tracks the answer before failures are quietened below. Questions are left out because they
      // don't change the device, so nobody has to wait for them.
      if (!isQuestion(operation)) this.follow(deviceId, answer);
      if (!failsQuietlyAs) return answer;
      // The caller's promise is fulfilled even after a failure, so awaiting it says nothing about
      // success.
      return answer.catch((error) => this.logging.error(failsQuietlyAs, deviceId, ...args, messageOf(error)));
    };
  }
}

// Runs once when the module loads, before a registry can be made. Properties defined this way are
// neither enumerable nor writable, so a method can't be replaced by assignment; a subclass can
// still declare its own of the same name.
for (const [name, line] of Object.entries(operations)) {
  Object.defineProperty(Dispatch.prototype, name, { value: Dispatch.serve(name, line) });
}

/** Passes each question about a device, or order to it, to the service of the device's type. */
export const DeviceOperations = Dispatch as unknown as new (
  ...args: ConstructorParameters<typeof Dispatch>
) => Dispatch & Operations;

/**
 * Shares its name with the constant above, so that the name works both as a base class and as a
 * type.
 */
export type DeviceOperations = Dispatch & Operations;
