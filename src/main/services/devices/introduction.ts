import type { DeviceType } from '@ostrel/morva-sdk';
import {
  deviceSettingGuids,
  enumDeviceFeature,
  enumUSBState,
  type FirmwareVersionBundle,
  UNKNOWN_FIRMWARE,
} from '@shared/models';

import { messageOf } from '../../helpers/failures';
import { inTime } from '../../helpers/time';
import { askDevice } from './ask-device';
import { type DeviceAdapter } from './device-adapter';
import { type DevicesService } from './devices.service';
import { type Neighbours } from './neighbours';

const SOURCE = 'devices.service';

/** Another device that doesn't answer must not hold up this one. */
const OTHER_DEVICE_MS = 3_000;

const usbStates: Partial<Record<enumUSBState, string>> = {
  [enumUSBState.USB_2_0_HighSpeed]: '2.0',
  [enumUSBState.USB_3_0_SuperSpeed]: '3.0',
  [enumUSBState.USB_3_2_Gen2]: '3.1',
};

const mapUsbState = (state: enumUSBState): string => usbStates[state] ?? '';

export const unknownVersion = (): FirmwareVersionBundle => ({
  self: UNKNOWN_FIRMWARE,
  child: '',
  components: [],
});

/**
 * The questions that a new device is asked about itself. What it can't answer keeps its default. Most failures stand in
 * the log already, written there by the service of the device's type.
 */
export class Introduction {
  constructor(
    private readonly registry: DevicesService,
    private readonly around: Neighbours,
  ) {}

  async askForVideo(device: DeviceAdapter): Promise<void> {
    const supports = (feature: enumDeviceFeature) => this.supports(device, feature);
    device.isVideoSupported = await supports(enumDeviceFeature.Video);
    device.isAndroidVideoBar = await supports(enumDeviceFeature.AndroidVideo);
    device.isVideoController = await supports(enumDeviceFeature.VideoController);
    device.isAndroidVideoBarStreaming = await supports(enumDeviceFeature.VideoStreamCheck);
    this.around.log.info(
      SOURCE,
      'attachZorDevice',
      `${device.deviceName} (${device.deviceId}): video ${device.isVideoSupported}, ` +
        `video bar ${device.isAndroidVideoBar}, streaming ${device.isAndroidVideoBarStreaming}`,
    );
  }

  /** Some headsets can't be used behind a low-energy dongle, although they connect to it. */
  async askForLowEnergySupport(device: DeviceAdapter): Promise<void> {
    const { parentDeviceId } = device;
    if (device.isDongleDevice || device.isUSBHub || !parentDeviceId) return;
    const isBehindLowEnergyDongle = await inTime(
      OTHER_DEVICE_MS,
      this.registry.isFeatureSupported(parentDeviceId, enumDeviceFeature.Nexo390Dongle),
      false,
    );
    if (!isBehindLowEnergyDongle) return;
    const isSupported = await this.supports(device, enumDeviceFeature.Nexo390Support);
    device.isConnectedWithBLEWithoutSupport = !isSupported;
  }

  async askForRemoteManagement(device: DeviceAdapter, source: DeviceType): Promise<void> {
    device.isRemoteMorvaPlusManagementEnabled = await askDevice(
      false,
      () => source.isRemoteMorvaPlusManagementEnabledAsync(),
      this.log('attach - isRemoteMorvaPlusManagementEnabled'),
    );
  }

  async askForFirmware(device: DeviceAdapter): Promise<void> {
    device.firmwareVersion = await askDevice(
      unknownVersion(),
      () => this.registry.fw_getFirmwareVersion(device.connection),
      this.log('fw_getFirmwareVersion'),
    );
  }

  async askForName(device: DeviceAdapter): Promise<void> {
    device.customName = await askDevice('', () =>
      this.around.zorDevices.getDeviceCustomName(device.connection),
    );
    if (device.isDeviceBluetoothNative || device.isDeviceBluetoothNativeLowEnergy) {
      await this.askForBluetoothName(device);
    }
  }

  async askForReset(device: DeviceAdapter): Promise<void> {
    device.isResetSupported = await askDevice(undefined, () =>
      this.registry.isFactoryResetSupported(device.connection),
    );
    device.isSettingProtectionEnabled = await askDevice(false, () =>
      this.registry.isSettingProtectionEnabled(device.connection),
    );
  }

  async askForDect(device: DeviceAdapter, source: DeviceType): Promise<void> {
    device.isDectDongleDevice = await askDevice(false, () => this.around.zorDevices.isDectDongle(source));
    if (device.connectionType !== 'DECT') return;
    const updatesOverTheAir = await this.supports(device, enumDeviceFeature.DECTOTAFWUSupported);
    device.showOverTheAirUpdateNotSupported = !updatesOverTheAir;
  }

  async askForSoundAndSpeed(device: DeviceAdapter): Promise<void> {
    const { connection } = device;
    device.isMusicEqualizerSupported = await askDevice(false, () =>
      this.registry.isMusicEqualizerSupported(connection),
    );
    device.usbState = await askDevice('', async () =>
      mapUsbState(await this.registry.getUSBStateAsync(connection)),
    );
  }

  async askForNetwork(device: DeviceAdapter, source: DeviceType): Promise<void> {
    const hasNetwork = await askDevice(
      false,
      () => source.isFeatureSupportedAsync(enumDeviceFeature.Ethernet),
      this.log('attach - Ethernet'),
    );
    if (hasNetwork)
      device.networkInterfaces = await askDevice(undefined, () => this.registry.getNetworkInterfaces(device));
  }

  async askForBatteryUnits(device: DeviceAdapter): Promise<void> {
    device.extendedBatteryStatus = await askDevice(null, () =>
      this.registry.getExtendedBatteryStatus(device.connection),
    );
  }

  /** Having none is no failure, though it looks like one. */
  askForBattery({ connection }: DeviceAdapter) {
    return askDevice(null, () => this.registry.getBatteryStatus(connection));
  }

  /** What a device calls itself on the air differs from the name that the system shows for it. */
  private async askForBluetoothName(device: DeviceAdapter): Promise<void> {
    const settings = await askDevice([], () => this.registry.getDeviceSettings(device.connection));
    const name = settings.find(({ guid }) => guid === deviceSettingGuids.AUDIO_NAME)?.currValue;
    if (!name) return;
    device.customName = device.deviceName;
    device.deviceNameForNativeBluetoothDevice = String(name).trim();
  }

  private supports({ connection }: DeviceAdapter, feature: enumDeviceFeature): Promise<boolean> {
    return askDevice(false, async () =>
      Boolean(await this.around.zorDevices.isFeatureSupported(connection, feature)),
    );
  }

  private log(operation: string): (reason: unknown) => void {
    return (reason) => this.around.log.error(SOURCE, operation, 'error occurred', messageOf(reason));
  }
}
