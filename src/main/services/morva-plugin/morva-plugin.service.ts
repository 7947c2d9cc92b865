import type { DeviceType } from '@ostrel/morva-sdk';
import { enumAPIReturnCode, enumDeviceErrorStatus, vendorIDs } from '@shared/models';
import { dialog } from 'electron';
import { filter, firstValueFrom, type Observable, Subscription } from 'rxjs';

import { codeOf, messageOf } from '../../helpers/failures';
import { within } from '../../helpers/time';
import { type BluetoothService } from '../bluetooth/bluetooth.service';
import { type DeviceActivityService } from '../devices/device-activity.service';
import { type IDeviceProvider } from '../device_providers/device-provider';
import { type PackageConfigurationService } from '../cloud/package-configuration.service';
import { type DevicesService } from '../devices/devices.service';
import { type DeviceLogging } from '../analytics/device-logging';
import { type LoggingService } from '../logging/logging.service';
import { type NotifierService } from '../windows/notifier.service';
import { identify, idOf, parentIdOf, type ZorDevicesService } from '../zor-devices';
import { type DeviceAudience, deviceListeners, dongleListeners, listen } from './device-listeners';
import { DeviceResources, type ResourceSources } from '../device-resources/device-resources';

const SOURCE = 'MorvaPluginService';

/** When resources still lack after this time, for want of the package configuration, the user is told. */
const CONFIGURATION_WAIT_MS = 30_000;

type Registry = Pick<
  DevicesService,
  'expectDevice' | 'getShownDevices' | 'attachZorDevice' | 'detachZorDevice' | 'getDevice'
>;

/** The stay of one connection of a device, from its attach to its detach. What ends with it is added to it. */
class Visit extends Subscription {
  isHeard = false;
  tellsEvents = false;
  /** The device came without its resources, before the program knew where they are. */
  lacksResources = false;

  constructor(readonly device: DeviceType) {
    super();
  }
}

/** Brings the devices of the device SDK to the registry, and what they tell to those who want to know. */
export class MorvaPluginService {
  private firstScanComplete = false;
  private sdkVersion?: string;
  /** By the SDK's numbers. */
  private readonly visits = new Map<number, Visit>();
  private readonly audience: DeviceAudience;
  private readonly resources: DeviceResources;

  constructor(
    private readonly devices: Registry & DeviceAudience['devices'],
    private readonly logging: Pick<LoggingService, 'debug' | 'info' | 'log' | 'error'>,
    private readonly bluetooth: DeviceAudience['bluetooth'] & Pick<BluetoothService, 'onDeviceConnected'>,
    private readonly notifier: Pick<
      NotifierService,
      'showFDUDeviceDetectedNotification' | 'showDeviceAccessIssueNotification'
    >,
    hybridSettings: DeviceAudience['hybridSettings'],
    private readonly provider: IDeviceProvider,
    private readonly deviceLogging: Pick<DeviceLogging, 'log'>,
    private readonly zorDevices: Pick<ZorDevicesService, 'getDeviceType'>,
    video: DeviceAudience['video'],
    assets: ResourceSources['assets'],
    private readonly deviceActivity: Pick<DeviceActivityService, 'connect' | 'onDeviceBtnPress' | 'whenFree'>,
    initialFileSetup: ResourceSources['initialFileSetup'],
    private readonly packageConfiguration: Pick<PackageConfigurationService, 'configurationApplied$'> & {
      readonly morvaConfiguration: { readonly id: string };
    },
    power: { readonly computerWakeUp$: Observable<boolean> },
  ) {
    this.audience = { devices, bluetooth, hybridSettings, video };
    this.resources = new DeviceResources({ assets, initialFileSetup }, logging);
    packageConfiguration.configurationApplied$.subscribe(() => this.renewResources());
    // Devices forget it while the computer sleeps.
    power.computerWakeUp$.pipe(filter(Boolean)).subscribe(() => {
      for (const visit of this.visits.values())
        if (visit.tellsEvents) void this.enableDeviceLog(visit.device);
    });
  }

  /** Starts the device SDK. Without it the program goes on, and says so. */
  async subscribe(): Promise<void> {
    try {
      await this.provider.initialize(
        () => this.onFirstScanDone(),
        (device) => this.onAttach(device),
        (device) => this.onDetach(device),
      );
      this.sdkVersion = await this.provider.getVersion();
    } catch (error) {
      const what = 'Unable to initialize the Morva SDK. Morva devices will not be detected';
      this.logging.error(SOURCE, 'subscribe', what, error);
      // Not an error box: the whole program would stand still until somebody has closed it.
      const detail = messageOf(error) ?? String(error);
      void dialog.showMessageBox({ type: 'error', message: 'plugin', detail });
    }
  }

  async dispose(): Promise<void> {
    await this.provider.dispose();
  }

  getSdkVersion(): string | undefined {
    return this.sdkVersion;
  }

  onFirstScanDone(): void {
    this.firstScanComplete = true;
    for (const { device, isHeard } of this.visits.values()) if (isHeard) this.subscribeToDeviceEvents(device);
  }

  async onAttach(device: DeviceType): Promise<void> {
    if (!this.isWelcome(device)) return;
    const visit = this.receive(device);
    if (device.isNonZorDevice) return this.devices.attachZorDevice(device);
    this.listenToCalls(visit);
    return this.prepare(visit);
  }

  /** A device that is connected in two ways is prepared for both, and the registry chooses. */
  private async prepare(visit: Visit): Promise<void> {
    const { device } = visit;
    const firmwareVersion = await this.readFirmwareVersion(device);
    if (firmwareVersion === undefined || visit.closed) return;
    const isUsable = await this.resources.load(device, firmwareVersion);
    if (visit.closed) return;
    if (!isUsable && !device.isInFirmwareUpdateMode) this.missResources(visit);
    await this.register(device);
    if (visit.closed) return;
    this.hear(visit);
    if (device.isDongleDevice) void this.bluetooth.onDeviceConnected(device);
    void this.readStreaming(device, visit);
  }

  onDetach(device: DeviceType): void {
    if (device.isInFirmwareUpdateMode)
      this.logging.info(SOURCE, 'onDetach', 'Detected device in Firmware Update Mode');
    this.logging.info(SOURCE, 'onDetach', 'device detached', labelOf(device));
    const visit = this.visits.get(device.deviceID);
    if (visit) this.dismiss(visit);
  }

  /** Lets a device tell what happens on it. Once is enough for its whole stay. */
  subscribeToDeviceEvents(device: DeviceType): void {
    const visit = this.visits.get(device.deviceID);
    if (!visit || visit.tellsEvents || device.isInFirmwareUpdateMode) return;
    visit.tellsEvents = true;
    const counts = () => this.speaks(device);
    visit.add(listen(device, { onDevLogEvent: (event) => this.deviceLogging.log(device, event) }, counts));
    void this.enableDeviceLog(device);
  }

  /** Tells the user what is wrong with a device, and whether it can be listed all the same. */
  private isWelcome(device: DeviceType): boolean {
    if (device.isInFirmwareUpdateMode) {
      this.logging.info(SOURCE, 'onAttach', 'Detected device in Firmware Update Mode');
      this.notifier.showFDUDeviceDetectedNotification(device);
      return true;
    }
    if (device.vendorID === vendorIDs.VIDORA) return true;
    if (device.vendorID !== vendorIDs.MORVA) return false;
    const { NoError, FileNotAvailable, FileNotAccessible } = enumDeviceErrorStatus;
    // Resources that aren't there are fetched in a moment.
    if (device.errorStatus !== NoError && device.errorStatus !== FileNotAvailable)
      this.tellAccessIssue(device);
    return device.errorStatus !== FileNotAccessible;
  }

  private tellAccessIssue(device: DeviceType): void {
    this.notifier.showDeviceAccessIssueNotification(device);
  }

  private receive(device: DeviceType): Visit {
    const former = this.visits.get(device.deviceID);
    if (former) this.dismiss(former); // its detach was missed, or another device has taken its number
    const others = [...this.visits.values()].map((visit) => visit.device);
    const takenIds = [...others.map(idOf), ...this.devices.getShownDevices().map(({ deviceId }) => deviceId)];
    identify(device, others, this.devices.expectDevice(device), takenIds);
    const visit = new Visit(device);
    this.visits.set(device.deviceID, visit);
    return visit;
  }

  /** Before anything is waited for: whether the line is busy can't be asked later. */
  private listenToCalls(visit: Visit): void {
    const { device } = visit;
    const { deviceActivity } = this;
    const connection = {
      deviceId: idOf(device),
      /** Changes when the dongle comes after the headset. */
      get parentDeviceId() {
        return parentIdOf(device);
      },
      serialNumber: device.ESN,
      connectionType: device.connectionType,
    };
    visit.add(deviceActivity.connect(connection));
    const btnPress = (code: number, isOn: boolean) => deviceActivity.onDeviceBtnPress(code, isOn, connection);
    visit.add(listen(device, { btnPress }));
  }

  private missResources(visit: Visit): void {
    const { morvaConfiguration, configurationApplied$ } = this.packageConfiguration;
    if (morvaConfiguration.id) return this.tellAccessIssue(visit.device);
    visit.lacksResources = true;
    void within(CONFIGURATION_WAIT_MS, firstValueFrom(configurationApplied$)).then((isMadeUpFor) => {
      if (!isMadeUpFor && !visit.closed) this.tellAccessIssue(visit.device);
    });
  }

  private renewResources(): void {
    for (const visit of this.visits.values()) {
      if (visit.lacksResources) void this.prepareAnew(visit);
      else if (!visit.device.isNonZorDevice) void this.updateResources(visit.device);
    }
  }

  /** All that is known of the device came without its resources. Whoever is using it may go on before it is read anew. */
  private async prepareAnew(visit: Visit): Promise<void> {
    visit.lacksResources = false;
    const id = idOf(visit.device);
    const withdraw = async () => this.withdraw(visit.device);
    await (this.devices.getDevice(id) ? this.deviceActivity.whenFree(id, withdraw) : withdraw());
    if (!visit.closed) await this.prepare(visit);
  }

  private async updateResources(device: DeviceType): Promise<void> {
    const firmwareVersion = await this.readFirmwareVersion(device);
    if (firmwareVersion !== undefined) await this.resources.load(device, firmwareVersion);
  }

  private dismiss(visit: Visit): void {
    visit.unsubscribe();
    this.visits.delete(visit.device.deviceID);
    this.withdraw(visit.device);
  }

  private withdraw(device: DeviceType): void {
    this.devices.detachZorDevice(device).catch((error: unknown) => {
      this.logging.error(SOURCE, 'detachDevice', idOf(device), error);
    });
  }

  private async readFirmwareVersion(device: DeviceType): Promise<string | undefined> {
    try {
      return await device.getFirmwareVersionAsync();
    } catch (error) {
      this.logging.error('device-plugin', 'attach', 'getting firmware version failed', error);
      return undefined;
    }
  }

  private async register(device: DeviceType): Promise<void> {
    try {
      await this.devices.attachZorDevice(device);
    } catch (error) {
      // What failed may come after the device was listed; then its events still count.
      this.logging.error(SOURCE, 'onAttach', 'attaching failed', labelOf(device), error);
    }
  }

  /** A connection that stands by for another one tells nothing new. */
  private speaks(device: DeviceType): boolean {
    return this.zorDevices.getDeviceType(idOf(device)) === device;
  }

  private hear(visit: Visit): void {
    if (visit.isHeard) return;
    visit.isHeard = true;
    const { device } = visit;
    const id = idOf(device);
    if (device.isDongleDevice) visit.add(listen(device, dongleListeners(id, this.audience)));
    visit.add(listen(device, deviceListeners(device, id, this.audience), () => this.speaks(device)));
    this.logging.info(SOURCE, 'onAttach', 'device attached', labelOf(device));
    if (this.firstScanComplete) this.subscribeToDeviceEvents(device);
  }

  /** A camera may have been streaming before it was listed. What it tells meanwhile is newer than the answer. */
  private async readStreaming(device: DeviceType, visit: Visit): Promise<void> {
    let hasTold = false;
    const told = listen(device, { onCameraStatusEvent: () => (hasTold = true) });
    visit.add(told);
    try {
      const isStreaming = await device.getIsCameraStreamingAsync();
      if (!hasTold && !visit.closed) this.audience.video.onStreamChanged(idOf(device), isStreaming);
    } catch {
      // Most devices have no camera.
    } finally {
      told.unsubscribe();
    }
  }

  private async enableDeviceLog(device: DeviceType): Promise<void> {
    try {
      await device.enableDevLogAsync(true);
    } catch (error) {
      const operation = 'subscribeToDeviceEvents';
      if (codeOf(error) === enumAPIReturnCode.Not_Supported)
        this.logging.info(SOURCE, operation, 'Device does not support Device Events Logging');
      else this.logging.debug(SOURCE, operation, 'inner', error);
    }
  }
}

/** What a log line says of a device; the object itself holds more than a log should. */
const labelOf = ({ deviceID, deviceName, productID, variant, ESN }: DeviceType) => ({
  deviceID,
  deviceName,
  productID,
  variant,
  ESN,
});
