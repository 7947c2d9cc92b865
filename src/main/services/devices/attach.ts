import type { DeviceType } from '@ostrel/morva-sdk';
import {
  deviceSettingGuids,
  enumDeviceFeature,
  enumUSBState,
  type FirmwareVersionBundle,
} from '@shared/models';

import { DeviceAdapter } from '../../models/device-adapter';
import { UvcDevice, type UvcDeviceSource } from '../../models/uvc-device';
import { ZorDevice } from '../../models/zor-device';
import { type DeviceList, displayNameOfPartner } from './device-list';
import { type DevicesService } from './devices.service';
import { inTime } from '../../helpers/in-time';
import {
  type DeviceAssets,
  type DeviceEvents,
  type Log,
  type Platform,
  type UvcOperations,
} from './neighbours';
import { type ZorDevicesService } from '../zor-devices';

const SOURCE = 'devices.service';

/** A picture that takes longer follows the device. */
const PICTURE_MS = 2_000;
/** Another device that doesn't answer must not hold up this one. */
const OTHER_DEVICE_MS = 3_000;

const usbStates: Partial<Record<enumUSBState, string>> = {
  [enumUSBState.USB_2_0_HighSpeed]: '2.0',
  [enumUSBState.USB_3_0_SuperSpeed]: '3.0',
  [enumUSBState.USB_3_2_Gen2]: '3.1',
};

export const mapUsbState = (state: enumUSBState): string => usbStates[state] ?? '';

const unknownVersion = (): FirmwareVersionBundle => ({ self: '0.0.0', child: '', components: [] });

/** Gets to know a device that has been plugged in, and lets the others know. */
export class DeviceAttach {
  /** Windows hear of changes to a device after they have heard of the device. */
  private readonly shown = new WeakSet<DeviceAdapter>();

  constructor(
    private readonly registry: DevicesService,
    private readonly devices: DeviceList,
    private readonly zorDevices: ZorDevicesService,
    private readonly uvcDevices: UvcOperations,
    private readonly assets: DeviceAssets,
    private readonly windows: DeviceEvents,
    private readonly platform: Platform,
    private readonly log: Log,
  ) {}

  async attachZorDevice(source: DeviceType): Promise<void> {
    if (source.isNonZorDevice) return this.attachForeignDevice(source);

    this.zorDevices.attachDevice(source);
    const device = new DeviceAdapter(new ZorDevice(source));
    device.isMorvaDevice = true;
    await this.askForVideo(device);
    await this.askForLowEnergySupport(device);
    if (device.isVidora50Device()) await this.prepareVidora50(device, source);

    // Unplugged meanwhile: nobody would take it off the list again.
    if (this.zorDevices.getDeviceType(device.deviceId) !== source) return;
    this.devices.add(device);
    device.firmwareVersion = await this.answerOr(unknownVersion(), 'fw_getFirmwareVersion', () =>
      this.registry.fw_getFirmwareVersion(device.deviceId),
    );
    if (!device.isInFirmwareUpdateMode) await this.getToKnow(device, source);
    await this.askForNetwork(device, source);
    device.extendedBatteryStatus = await this.answerOr(null, 'getExtendedBatteryStatus', () =>
      this.registry.getExtendedBatteryStatus(device.deviceId),
    );

    if (!this.devices.holds(device)) return;
    this.show(device);
    await this.askForBattery(device);
    if (this.devices.holds(device)) await this.registry.attachDevice(device);
  }

  async attachVideoDevice(camera: UvcDeviceSource): Promise<void> {
    this.uvcDevices.attachDevice(camera);
    const device = new DeviceAdapter(new UvcDevice(camera));
    const { deviceId } = device;
    device.isMorvaDevice = true;
    this.devices.add(device);
    await this.loadPicture(device, this.assets.downloadHiResDeviceImage(camera.pid, camera.vid), () =>
      this.registry.getImagePath(deviceId),
    );
    device.deviceImageThumbnailUrl = await this.answerOr(undefined, 'getImageThumbnailPath', () =>
      this.registry.getImageThumbnailPath(deviceId),
    );
    device.firmwareVersion = await this.answerOr(undefined, 'fw_getFirmwareVersion', () =>
      this.registry.fw_getFirmwareVersion(deviceId),
    );
    await this.announce(device);
  }

  /** A device of the maker that the device SDK sees but has no commands for. */
  private async attachForeignDevice(source: DeviceType): Promise<void> {
    const device = new DeviceAdapter(new ZorDevice(source));
    device.isMorvaDevice = true;
    device.firmwareVersion = unknownVersion();
    device.isVideoSupported = false;
    this.devices.add(device);
    if (!device.isInFirmwareUpdateMode) {
      const { productID, vendorID, variant } = source;
      await this.loadPicture(device, this.assets.downloadHiResDeviceImage(productID, vendorID, variant, ''));
    }
    await this.announce(device);
  }

  private async announce(device: DeviceAdapter): Promise<void> {
    if (!this.devices.holds(device)) return;
    this.show(device);
    await this.registry.attachDevice(device);
  }

  private show(device: DeviceAdapter): void {
    this.shown.add(device);
    this.windows.deviceAttached(device);
  }

  private update(device: DeviceAdapter, namesChanged: boolean): void {
    if (this.shown.has(device) && this.devices.holds(device))
      this.windows.deviceUpdated(device, namesChanged);
  }

  private async askForVideo(device: DeviceAdapter): Promise<void> {
    const supports = (feature: enumDeviceFeature) => this.supports(device, feature);
    device.isVideoSupported = await supports(enumDeviceFeature.Video);
    device.isAndroidVideoBar = await supports(enumDeviceFeature.AndroidVideo);
    device.isVideoController = await supports(enumDeviceFeature.VideoController);
    device.isAndroidVideoBarStreaming = await supports(enumDeviceFeature.VideoStreamCheck);
    this.log.info(
      SOURCE,
      'attachZorDevice',
      `${device.deviceName} (${device.deviceId}): video ${device.isVideoSupported}, ` +
        `video bar ${device.isAndroidVideoBar}, streaming ${device.isAndroidVideoBarStreaming}`,
    );
  }

  /** Some headsets can't be used behind a low-energy dongle, although they connect to it. */
  private async askForLowEnergySupport(device: DeviceAdapter): Promise<void> {
    const { parentDeviceId } = device;
    if (device.isDongleDevice || device.isUSBHub || !parentDeviceId) return;
    const isBehindLowEnergyDongle = await this.answerOr(false, 'isFeatureSupported', () =>
      inTime(
        OTHER_DEVICE_MS,
        this.registry.isFeatureSupported(parentDeviceId, enumDeviceFeature.Nexo390Dongle),
        false,
      ),
    );
    if (!isBehindLowEnergyDongle) return;
    device.isConnectedWithBLEWithoutSupport = !(await this.supports(
      device,
      enumDeviceFeature.Nexo390Support,
    ));
  }

  private async prepareVidora50(device: DeviceAdapter, source: DeviceType): Promise<void> {
    if (this.platform.isMacOS()) await this.showWhiteboardInMainView(source);
    device.isRemoteMorvaPlusManagementEnabled = await this.answerOr(
      false,
      'attach - isRemoteMorvaPlusManagementEnabled',
      () => source.isRemoteMorvaPlusManagementEnabledAsync(),
    );
  }

  private async showWhiteboardInMainView(source: DeviceType): Promise<void> {
    try {
      const { settingInfo } = await source.getSettingsAsync();
      const sharing = settingInfo.find(({ guid }) => guid === deviceSettingGuids.WHITEBOARD_SHARING_MODE);
      if (sharing && sharing.currValue !== 0) {
        await source.setSettingsAsync({ settingInfo: [{ ...sharing, currValue: 0 }] });
      }
    } catch (error) {
      // The camera restarts while it is being written to, and the write ends in a failure.
      this.log.debug(SOURCE, 'attach - whiteboard sharing mode', error);
    }
  }

  private async getToKnow(device: DeviceAdapter, source: DeviceType): Promise<void> {
    const { deviceId } = device;
    const { registry } = this;

    device.customName = await this.answerOr('', 'getDeviceCustomName', () =>
      registry.getDeviceCustomName(deviceId),
    );
    if (device.isDeviceBluetoothNative || device.isDeviceBluetoothNativeLowEnergy) {
      await this.readBluetoothName(device);
    }
    device.isResetSupported = await this.answerOr(device.isResetSupported, 'isFactoryResetSupported', () =>
      registry.isFactoryResetSupported(deviceId),
    );
    device.isSettingProtectionEnabled = await this.answerOr(false, 'isSettingProtectionEnabled', () =>
      registry.isSettingProtectionEnabled(deviceId),
    );
    const { productID, vendorID, variant } = source;
    await this.loadPicture(
      device,
      this.assets.downloadHiResDeviceImage(productID, vendorID, variant, device.firmwareVersion?.self),
      () => registry.getImagePath(deviceId),
    );
    device.deviceImageThumbnailUrl = await this.answerOr(undefined, 'getImageThumbnailPath', () =>
      registry.getImageThumbnailPath(deviceId),
    );
    device.isDectDongleDevice = await this.answerOr(false, 'attach - isDectDongle', () =>
      registry.isDectDongle(source),
    );
    if (device.connectionType === 'DECT') {
      device.showOverTheAirUpdateNotSupported = await this.answerOr(
        false,
        'attach - isDectOTASupported',
        async () => !(await registry.isDectOTASupported(deviceId)),
      );
    }
    this.introduceToPartner(device);
    device.isMusicEqualizerSupported = await this.answerOr(false, 'isMusicEqualizerSupported', () =>
      registry.isMusicEqualizerSupported(deviceId),
    );
    device.usbState = await this.answerOr('', 'getUSBStateAsync', async () =>
      mapUsbState(await this.zorDevices.getUSBStateAsync(deviceId)),
    );
  }

  /** What a device calls itself on the air differs from the name that the system shows for it. */
  private async readBluetoothName(device: DeviceAdapter): Promise<void> {
    const settings = await this.answerOr([], 'getDeviceSettings', () =>
      this.registry.getDeviceSettings(device.deviceId),
    );
    const name = settings.find(({ guid }) => guid === deviceSettingGuids.AUDIO_NAME)?.currValue;
    if (!name) return;
    device.customName = device.deviceName;
    device.deviceNameForNativeBluetoothDevice = String(name).trim();
  }

  private introduceToPartner(device: DeviceAdapter): void {
    const partner = this.devices.partnerOf(device);
    if (!partner || !this.devices.holds(device)) return;
    device.pairedWithName = displayNameOfPartner(partner);
    partner.pairedWithName = displayNameOfPartner(device);
    this.update(partner, true);
  }

  private async askForNetwork(device: DeviceAdapter, source: DeviceType): Promise<void> {
    const hasNetwork = await this.answerOr(false, 'attach - Ethernet', () =>
      source.isFeatureSupportedAsync(enumDeviceFeature.Ethernet),
    );
    if (hasNetwork) device.networkInterfaces = await this.registry.getNetworkInterfaces(device);
  }

  private async askForBattery(device: DeviceAdapter): Promise<void> {
    const status = await this.answerOr(null, 'getBatteryStatus', () =>
      this.registry.getBatteryStatus(device.deviceId),
    );
    if (!status || !this.devices.holds(device)) return;
    device.batteryStatus = status;
    this.windows.deviceBatteryUpdated(device.deviceId, status);
  }

  private supports(device: DeviceAdapter, feature: enumDeviceFeature): Promise<boolean> {
    return this.answerOr(false, 'isFeatureSupported', async () =>
      Boolean(await this.zorDevices.isFeatureSupported(device.deviceId, feature)),
    );
  }

  /**
   * The picture from the cloud, else the one that the device brings. When the cloud takes its time, the device is
   * shown without waiting and its picture follows.
   */
  private async loadPicture(
    device: DeviceAdapter,
    download: Promise<string>,
    bringsAlong?: () => Promise<string>,
  ): Promise<void> {
    const loaded = download.then(
      (path) => {
        device.deviceImageUrl = path;
        device.isImageOptimized = true;
        this.update(device, false);
        return true;
      },
      (error) => {
        this.log.warn(SOURCE, `Failed to load the image of ${device.deviceName}`, error);
        return false;
      },
    );
    if ((await inTime(PICTURE_MS, loaded, false)) || !bringsAlong) return;
    const own = await this.answerOr(undefined, 'getImagePath', bringsAlong);
    if (!device.isImageOptimized) device.deviceImageUrl = own;
  }

  /** A question that fails costs the device the answer, not its place in the list. */
  private async answerOr<Answer, Default>(
    instead: Default,
    operation: string,
    question: () => Promise<Answer>,
  ): Promise<Answer | Default> {
    try {
      return await question();
    } catch (error) {
      this.log.error(SOURCE, `${operation} failed`, error);
      return instead;
    }
  }
}
