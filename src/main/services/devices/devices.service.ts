/*
 * Holds the attached devices and joins up their arrival, departure and later changes. A new
 * connection goes to the attach helper; a lost one ends in `detachDevice`, which decides whether
 * the device is really gone, still there by another connection, or away for a restart. The helpers
 * work on the same `DeviceList` as the registry, and several get the registry itself, so they can
 * call back into it. Adapters from that list carry the last known state, such as battery,
 * streaming and firmware, which some questions are answered from. Listeners learn of changes from
 * the streams of the list, windows from the events sender.
 */
import type { DeviceType } from '@ostrel/morva-sdk';
import {
  type BatteryStatus,
  type DeviceNetworkInterface,
  enumDeviceType,
  type enumNetworkInterface,
  type enumWLANConnectionStatus,
  type FirmwareRelease,
  type FirmwareVersionBundle,
  type MorvaBluetoothDevice,
  type MorvaDeviceSetting,
  type NetworkStatus,
  type SupportedAuthenticationType,
  UNKNOWN_FIRMWARE,
  type WlanScanEntry,
} from '@shared/models';

import { type DeviceAdapter } from './device-adapter';
import { type UvcDevicesService } from '../cameras/uvc-devices.service';
import { type AttachedCamera, type VideoPluginService } from '../cameras/video-plugin.service';
import { type PackageConfigurationService } from '../cloud/package-configuration.service';
import { idOf, type ZorDevicesService } from '../zor-devices';
import { DeviceAttach } from './attach';
import { DectPairing } from './dect-pairing';
import { DeviceList, displayNameOfPartner } from './device-list';
import { DeviceReports } from './device-reports';
import { DeviceOperations } from './dispatch';
import { type Log, type Neighbours } from './neighbours';
import { DeviceNetwork } from './network';
import { DeviceRestarts } from './restarts';
import { DeviceSettings } from './settings';

/**
 * The registry of attached devices. Other services reach a device through it alone, by the device's id; what isn't
 * written out here is passed to the service of the device's type (see `dispatch.ts`).
 */
export class DevicesService extends DeviceOperations {
  /**
   * These helpers are made in the constructor body, not here, because some need the registry
   * itself and some need each other.
   */
  private readonly attaching: DeviceAttach;
  private readonly restarts: DeviceRestarts;
  private readonly reports: DeviceReports;
  private readonly settings: DeviceSettings;
  private readonly network: DeviceNetwork;
  private readonly dectPairing: DectPairing;

  constructor(
    utility: Neighbours['platform'],
    private readonly deviceEventsSender: Neighbours['windows'],
    analytics: Neighbours['analytics'],
    logging: Log,
    zorDevices: ZorDevicesService,
    uvcDevices: UvcDevicesService,
    videoPlugin: Pick<VideoPluginService, 'eventEmitter'>,
    private readonly assets: Neighbours['assets'],
    appStateManager: Neighbours['appState'],
    packageConfiguration: Pick<PackageConfigurationService, 'configurationApplied$'>,
  ) {
    super(new DeviceList(), zorDevices, uvcDevices, logging);
    // One bundle for the helpers that need several neighbours; restarts and pairing get just the
    // few that they use.
    const around: Neighbours = {
      platform: utility,
      windows: deviceEventsSender,
      analytics,
      log: logging,
      zorDevices,
      uvcDevices,
      assets,
      appState: appStateManager,
    };
    // Restarts and attaching need each other. The arrow function reads `this.attaching` when it is
    // called, not now, so restarts can be made first and then handed to `DeviceAttach`. Passing
    // the method directly would fail here, as the field is still undefined.
    this.restarts = new DeviceRestarts(deviceEventsSender, (device) => this.attaching.standInFor(device));
    this.attaching = new DeviceAttach(this, this.devices, around, this.restarts);
    this.reports = new DeviceReports(this.devices, around);
    this.settings = new DeviceSettings(this, around, this.restarts);
    this.network = new DeviceNetwork(this, around);
    this.dectPairing = new DectPairing(zorDevices, this.devices.connected, logging);

    // Events are let in after all helpers exist: a camera that arrived earlier would reach
    // `attachVideoDevice` while `attaching` was still undefined.
    this.listenToCameras(videoPlugin.eventEmitter);
    this.reports.start();
    packageConfiguration.configurationApplied$.subscribe(() => this.attaching.loadMissingPictures());
  }

  // The list

  /** Emits the whole list after each change. */
  get devicesEvent() {
    return this.devices.changed;
  }

  /** Emits a device once the windows know it. */
  get deviceAttachEvent() {
    return this.devices.attached;
  }

  /** Emits the id of each device that goes. */
  get deviceDetachEvent() {
    return this.devices.detached;
  }

  /**
   * Undefined for an id that isn't listed. Ids stay in use after a detach, so the callers in this
   * class check for it.
   */
  getDevice(deviceId: string): DeviceAdapter | undefined {
    return this.devices.get(deviceId);
  }

  /**
   * Doesn't add what is away for a restart; `getShownDevices` does.
   */
  getAllDevices(): readonly DeviceAdapter[] {
    return this.devices.all;
  }

  /** What windows show: also what is away for a restart. */
  getShownDevices(): readonly DeviceAdapter[] {
    // What is away comes first and wins over a listed device with the same id, so no id is shown
    // twice on account of a restart. With A away and a new A and B in the list, the result is the
    // former A, then B.
    const { away } = this.restarts;
    const isAway = ({ deviceId }: DeviceAdapter) => away.some((one) => one.deviceId === deviceId);
    return [...away, ...this.devices.all.filter((device) => !isAway(device))];
  }

  /** Settles when a restart of the device is over, with whether it is back. */
  isBackFromRestart(deviceId: string): Promise<boolean> {
    return this.restarts.isBack(deviceId);
  }

  /** The device object of the device SDK. */
  getDeviceType(deviceId: string): DeviceType | undefined {
    // The undefined id is only logged; the call goes on and the service decides what to answer.
    if (deviceId === undefined) this.logging.debug('getDeviceType was called with undefined id');
    return this.zorDevices.getDeviceType(deviceId);
  }

  getDeviceTypeByEsn(esn: string): DeviceType | undefined {
    if (esn === undefined) this.logging.debug('getDeviceTypeByEsn was called with undefined ESN');
    return this.zorDevices.getDeviceTypeByEsn(esn);
  }

  getPairedDevice(device: DeviceAdapter): DeviceAdapter | undefined {
    return this.devices.partnerOf(device);
  }

  /**
   * Works from the adapter alone, without a look at the list, and takes undefined so that callers
   * can pass on the result of a look-up.
   */
  getDisplayNameOfPairedDevice(device: DeviceAdapter | undefined): string {
    return displayNameOfPartner(device);
  }

  /**
   * Data for an id that isn't listed is dropped without an error, since the device can go before
   * its data arrives.
   */
  setDeviceBtData(deviceId: string, bt: MorvaBluetoothDevice): void {
    const device = this.getDevice(deviceId);
    if (device) device.bt = bt;
  }

  // Coming and going

  /** Before a device is readied for its attach, which can take longer than a restart. Answers the id that it had then. */
  expectDevice({ productID, ESN }: DeviceType): string | undefined {
    // Only the product id and the serial number are handed on, so a return is recognised by these
    // and not by a device id.
    return this.restarts.arrives({ productId: productID, serialNumber: ESN });
  }

  attachZorDevice(device: DeviceType): Promise<void> {
    return this.attaching.attachZorDevice(device);
  }

  attachVideoDevice(camera: AttachedCamera): Promise<void> {
    return this.attaching.attachVideoDevice(camera);
  }

  /** Tells the other services of a device that the windows have just been told of. */
  async attachDevice(device: DeviceAdapter): Promise<void> {
    // The single device is announced before the whole list, and both go out before the first
    // await. A caller that doesn't wait has still informed the listeners; only the analytics are
    // outstanding.
    this.devices.attached.next(device);
    this.devices.changed.next(this.devices.all);
    await this.reports.sendAttachAnalyticsEvent(device);
  }

  /** Tells the other services that a headset is listed by another of its connections. */
  async exchangeDevice(former: DeviceAdapter, device: DeviceAdapter): Promise<void> {
    // Analytics see one device go and another come, but the detach stream stays silent: for its
    // listeners the headset hasn't left. Both calls start at once, and a failure of either fails
    // the whole.
    await Promise.all([this.reports.sendDetachAnalyticsEvent(former), this.attachDevice(device)]);
  }

  detachZorDevice(connection: DeviceType): Promise<void> {
    // Looked up by the connection object, not by id, because two connections of one headset can
    // share an id. It is done before the service forgets the connection. The result may be
    // undefined for a connection that never got into the list.
    const device = this.devices.allConnections.find((one) => one.connection === connection);
    this.zorDevices.detachDevice(connection);
    return this.detachDevice(idOf(connection), device);
  }

  detachVideoDevice(devicePath: string): Promise<void> {
    this.uvcDevices.detachDevice(devicePath);
    // The path serves as the id of a camera. The adapter handed over is the listed one, so a known
    // camera counts as listed in `detachDevice`.
    return this.detachDevice(devicePath, this.getDevice(devicePath));
  }

  /** All but the report to analytics is done when the call returns: callers needn't wait. */
  private async detachDevice(deviceId: string, gone: DeviceAdapter | undefined): Promise<void> {
    // Must be settled before the removal below. It is false when the connection that goes isn't
    // the one that the list shows for this id, and then neither the partner nor analytics hear of
    // it.
    const wasListed = !!gone && this.getDevice(deviceId) === gone;
    // Runs before the removal, so the device is still in the list while its partner is dealt with.
    if (wasListed) this.attaching.partFromPartner(gone);
    if (gone) this.devices.remove(gone);
    // Asked again after the removal, because another connection may now be listed under the same
    // id. In that case no detach is announced.
    const listed = this.getDevice(deviceId);
    if (listed) return this.attaching.followPartner(listed); // the headset is still there
    // Reached only when nothing is listed under the id any more; a headset that stays by another
    // connection mustn't count as having left for a restart.
    const isExpectedBack = this.restarts.leaves(deviceId);
    // If something stands in for the device, the method ends here: no detach event, no message to
    // windows and no analytics. A device that is expected back isn't replaced at this point, as
    // `standInFor` isn't even called for it.
    if (wasListed && !isExpectedBack && this.attaching.standInFor(gone)) return;
    this.devices.detached.next(deviceId);
    this.devices.changed.next(this.devices.all);
    // During a restart the services are told of the detach but the windows aren't, in line with
    // `getShownDevices`, which goes on listing the device.
    if (!isExpectedBack) this.deviceEventsSender.deviceDettached(deviceId);
    // Comes last because it is the first await of the method; whatever stood after it would no
    // longer be done when the call returns.
    if (wasListed) await this.reports.sendDetachAnalyticsEvent(gone);
  }

  async batteryStatusUpdated(source: DeviceType, status: BatteryStatus): Promise<void> {
    const device = this.getDevice(idOf(source));
    if (!device) return;
    // A dongle without a battery tells by an empty one that a pairing by cable has failed.
    if (device.isDongleDevice && !device.batteryStatus?.isBatterySupported) return;
    // Kept on the adapter first, so that whoever reacts to the service's update already finds the
    // new status in the list.
    device.batteryStatus = status;
    await this.zorDevices.batteryStatusUpdated(source, status);
  }

  /**
   * Cameras report by path, which is also their id here. The streaming status is stored on the
   * adapter, and `getDeviceStreamingStatus` answers from there.
   */
  private listenToCameras(cameras: VideoPluginService['eventEmitter']): void {
    cameras.on('video-attach', (camera) => void this.attachVideoDevice(camera));
    cameras.on('video-detach', (devicePath) => void this.detachVideoDevice(devicePath));
    cameras.on('onStreamingStatusUpdate', (devicePath, status) => {
      const device = this.getDevice(devicePath);
      if (device) device.streamingStatus = status;
    });
  }

  // Questions that one call doesn't answer

  async getDeviceStreamingStatus(deviceId: string): Promise<boolean> {
    const type = this.getDeviceTypeEnum(deviceId);
    if (type === enumDeviceType.Zor) return this.zorDevices.getDeviceStreamingStatus(deviceId);
    // A camera isn't asked: this is the last status that it reported, and false until it has
    // reported one.
    if (type === enumDeviceType.Uvc) return this.getDevice(deviceId)?.streamingStatus?.isStreaming ?? false;
    return Promise.reject('getDeviceStreamingStatus() is not supported by this device');
  }

  /**
   * Asks by product and vendor instead of device id, so the device needn't be attached.
   */
  getImageHiResPath(
    productId: number,
    vendorId: number,
    variant?: string,
    firmware?: string,
  ): Promise<string> {
    return this.assets.downloadHiResDeviceImage(productId, vendorId, variant, firmware);
  }

  async getDeviceNamedAssetImagePath(deviceId: string, assetName: string): Promise<string> {
    const device = this.getDevice(deviceId);
    // An unknown device resolves to this text and doesn't fail, so callers have to compare the
    // answer before using it as a path.
    if (!device) return 'FILE_NOT_FOUND';
    const { productId, variant, firmwareVersion } = device;
    return this.assets.getDeviceNamedAssetImagePath(productId, variant, assetName, firmwareVersion?.self);
  }

  // Firmware

  async fw_getFirmwareVersion(deviceId: string): Promise<FirmwareVersionBundle> {
    const device = this.getDevice(deviceId);
    // A version once known is answered from the adapter for devices outside the Zor SDK. Others
    // are asked each time, since an update can change the answer.
    if (device?.isNonZorDevice && device.firmwareVersion) return device.firmwareVersion;
    // For an unknown id `firmwareServerOf` throws, which inside this async method becomes a
    // rejection.
    const versions = await this.firmwareServerOf(deviceId).fw_getFirmwareVersion(deviceId);
    // A question that failed tells nothing new.
    if (device && versions.self !== UNKNOWN_FIRMWARE) device.firmwareVersion = versions;
    return versions;
  }

  async fw_getLatestFirmwareInformation(deviceId: string): Promise<FirmwareRelease[] | string | undefined> {
    if (this.getDevice(deviceId)?.isNonZorDevice) return [];
    const server = this.firmwareServerOf(deviceId);
    const releases = await server.fw_getLatestFirmwareInformation(deviceId);
    // Only answers of the Zor service are kept on the adapter; the cast relies on the same
    // condition.
    if (server === this.zorDevices) this.keepReleases(deviceId, releases as FirmwareRelease[] | undefined);
    return releases;
  }

  /** Emits the progress of the update. */
  fw_updateFirmware(
    ...[deviceId, firmwareFile, options]: Parameters<ZorDevicesService['fw_updateFirmware']>
  ) {
    // This method isn't async: an unknown type throws at the call itself and not through what is
    // returned.
    const type = this.getDeviceTypeEnum(deviceId);
    if (type === enumDeviceType.Zor)
      return this.zorDevices.fw_updateFirmware(deviceId, firmwareFile, options);
    if (type === enumDeviceType.Uvc)
      return this.uvcDevices.fw_updateFirmware(deviceId, firmwareFile, options);
    throw new Error('Unknown deviceType');
  }

  /**
   * Throws a bare text, not an `Error`, so handlers can't count on a `message` property.
   */
  private firmwareServerOf(deviceId: string): ZorDevicesService | UvcDevicesService {
    const type = this.getDeviceTypeEnum(deviceId);
    if (type === enumDeviceType.Zor) return this.zorDevices;
    if (type === enumDeviceType.Uvc) return this.uvcDevices;
    throw 'Unknown deviceType';
  }

  private keepReleases(deviceId: string, releases: FirmwareRelease[] | undefined): void {
    const device = this.getDevice(deviceId);
    // The device is looked up afresh because it can leave during the request. The caller then gets
    // a failure, even though the releases had arrived.
    if (!device) throw new Error(`Device ${deviceId} was detached`);
    // A look-up that failed tells nothing new.
    if (releases) device.latestFirmwareInfo = releases;
  }

  // Settings

  /** The rows that the settings view shows. */
  getFilteredDeviceSettings(deviceId: string): Promise<MorvaDeviceSetting[]> {
    return this.settings.list(deviceId);
  }

  /** Resolves a member of `enumAPIReturnCode`. */
  setDeviceSettings(deviceId: string, rows: MorvaDeviceSetting[], managed?: boolean): Promise<number> {
    return this.settings.write(deviceId, rows, managed);
  }

  /** Resolves a member of `enumAPIReturnCode`. */
  restoreDefaultSettings(deviceId: string): Promise<number> {
    return this.settings.restore(deviceId);
  }

  renameDevice(deviceId: string, name: string): Promise<void> {
    return this.settings.rename(deviceId, name);
  }

  /** An empty password opens the settings to everybody. */
  protectSettings(deviceId: string, password: string): Promise<void> {
    return this.settings.protect(deviceId, password);
  }

  getRegulatoryCertificationUrl(deviceId: string): Promise<string | null> {
    return this.settings.certificationUrl(deviceId);
  }

  // Network

  getNetworkInterfaces(device: DeviceAdapter): Promise<DeviceNetworkInterface[] | undefined> {
    return this.network.interfacesOf(device);
  }

  async networkInterfacesUpdated(deviceId: string): Promise<void> {
    const device = this.getDevice(deviceId);
    // An update for a device that isn't listed is dropped.
    if (device) await this.network.refreshInterfaces(device);
  }

  getNetworkStatus(
    deviceId: string,
    networkInterface: enumNetworkInterface,
  ): Promise<NetworkStatus | undefined> {
    return this.network.statusOf(deviceId, networkInterface);
  }

  networkStatusUpdated(deviceId: string, networkInterface: enumNetworkInterface): Promise<void> {
    return this.network.pushStatus(deviceId, networkInterface);
  }

  getSupportedAuthentication(
    deviceId: string,
    connectionType: enumNetworkInterface,
  ): Promise<SupportedAuthenticationType> {
    return this.network.supportedAuthentication(deviceId, connectionType);
  }

  /**
   * This event and the next two go straight to the windows. The id isn't checked and nothing is
   * stored, so a window that opens later has to ask for the state.
   */
  onWLANScanResultEvent(deviceId: string, networks: WlanScanEntry[]): void {
    this.deviceEventsSender.onWLANScanResultEvent(deviceId, networks);
  }

  onWLANConnectionStatusEvent(deviceId: string, status: enumWLANConnectionStatus): void {
    this.deviceEventsSender.onWLANConnectionStatusChanged(deviceId, status);
  }

  onOndrixConnectionStatusEvent(deviceId: string, status: boolean): void {
    this.deviceEventsSender.ondrixConnectionStatusEvent(deviceId, status);
  }

  // DECT pairing by cable

  pairViaCable(dongleId: string, headsetId: string): Promise<void> {
    return this.dectPairing.pair(dongleId, headsetId);
  }
}
