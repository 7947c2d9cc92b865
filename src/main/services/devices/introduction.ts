import type { DeviceType } from '@ostrel/morva-sdk';
import {
  deviceSettingGuids,
  enumDeviceFeature,
  enumUSBState,
  type FirmwareVersionBundle,
} from '@shared/models';

import { inTime } from '../../helpers/in-time';
import { type DeviceAdapter } from '../../models/device-adapter';
import { type AnswerOr, answerOr } from './answer-or';
import { type DevicesService } from './devices.service';
import { type Neighbours } from './neighbours';

/** Another device that doesn't answer must not hold up this one. */
const OTHER_DEVICE_MS = 3_000;

const usbStates: Partial<Record<enumUSBState, string>> = {
  [enumUSBState.USB_2_0_HighSpeed]: '2.0',
  [enumUSBState.USB_3_0_SuperSpeed]: '3.0',
  [enumUSBState.USB_3_2_Gen2]: '3.1',
};

export const mapUsbState = (state: enumUSBState): string => usbStates[state] ?? '';

export const unknownVersion = (): FirmwareVersionBundle => ({ self: '0.0.0', child: '', components: [] });

/** The questions that a new device is asked about itself. What it can't answer keeps its default. */
export class Introduction {
  private readonly ask: AnswerOr;

  constructor(
    private readonly registry: DevicesService,
    private readonly around: Neighbours,
  ) {
    this.ask = answerOr(around.log);
  }

  async askForVideo(device: DeviceAdapter): Promise<void> {
    const supports = (feature: enumDeviceFeature) => this.supports(device, feature);
    device.isVideoSupported = await supports(enumDeviceFeature.Video);
    device.isAndroidVideoBar = await supports(enumDeviceFeature.AndroidVideo);
    device.isVideoController = await supports(enumDeviceFeature.VideoController);
    device.isAndroidVideoBarStreaming = await supports(enumDeviceFeature.VideoStreamCheck);
    this.around.log.info(
      'devices.service',
      'attachZorDevice',
      `${device.deviceName} (${device.deviceId}): video ${device.isVideoSupported}, ` +
        `video bar ${device.isAndroidVideoBar}, streaming ${device.isAndroidVideoBarStreaming}`,
    );
  }

  /** Some headsets can't be used behind a low-energy dongle, although they connect to it. */
  async askForLowEnergySupport(device: DeviceAdapter): Promise<void> {
    const { parentDeviceId } = device;
    if (device.isDongleDevice || device.isUSBHub || !parentDeviceId) return;
    const isBehindLowEnergyDongle = await this.ask(false, 'isFeatureSupported', () =>
      inTime(
        OTHER_DEVICE_MS,
        this.registry.isFeatureSupported(parentDeviceId, enumDeviceFeature.Nexo390Dongle),
        false,
      ),
    );
    if (!isBehindLowEnergyDongle) return;
    const isSupported = await this.supports(device, enumDeviceFeature.Nexo390Support);
    device.isConnectedWithBLEWithoutSupport = !isSupported;
  }

  async prepareVidora50(device: DeviceAdapter, source: DeviceType): Promise<void> {
    if (this.around.platform.isMacOS()) await this.showWhiteboardInMainView(source);
    device.isRemoteMorvaPlusManagementEnabled = await this.ask(
      false,
      'attach - isRemoteMorvaPlusManagementEnabled',
      () => source.isRemoteMorvaPlusManagementEnabledAsync(),
    );
  }

  async askForFirmware(device: DeviceAdapter): Promise<void> {
    device.firmwareVersion = await this.ask(unknownVersion(), 'fw_getFirmwareVersion', () =>
      this.registry.fw_getFirmwareVersion(device.deviceId),
    );
  }

  async askForName(device: DeviceAdapter): Promise<void> {
    device.customName = await this.ask('', 'getDeviceCustomName', () =>
      this.registry.getDeviceCustomName(device.deviceId),
    );
    if (device.isDeviceBluetoothNative || device.isDeviceBluetoothNativeLowEnergy) {
      await this.askForBluetoothName(device);
    }
  }

  async askForReset(device: DeviceAdapter): Promise<void> {
    device.isResetSupported = await this.ask(undefined, 'isFactoryResetSupported', () =>
      this.registry.isFactoryResetSupported(device.deviceId),
    );
    device.isSettingProtectionEnabled = await this.ask(false, 'isSettingProtectionEnabled', () =>
      this.registry.isSettingProtectionEnabled(device.deviceId),
    );
  }

  async askForDect(device: DeviceAdapter, source: DeviceType): Promise<void> {
    device.isDectDongleDevice = await this.ask(false, 'attach - isDectDongle', () =>
      this.registry.isDectDongle(source),
    );
    if (device.connectionType !== 'DECT') return;
    device.showOverTheAirUpdateNotSupported = await this.ask(
      false,
      'attach - isDectOTASupported',
      async () => !(await this.registry.isDectOTASupported(device.deviceId)),
    );
  }

  async askForSoundAndSpeed(device: DeviceAdapter): Promise<void> {
    const { deviceId } = device;
    device.isMusicEqualizerSupported = await this.ask(false, 'isMusicEqualizerSupported', () =>
      this.registry.isMusicEqualizerSupported(deviceId),
    );
    device.usbState = await this.ask('', 'getUSBStateAsync', async () =>
      mapUsbState(await this.registry.getUSBStateAsync(deviceId)),
    );
  }

  async askForNetwork(device: DeviceAdapter, source: DeviceType): Promise<void> {
    const hasNetwork = await this.ask(false, 'attach - Ethernet', () =>
      source.isFeatureSupportedAsync(enumDeviceFeature.Ethernet),
    );
    if (hasNetwork) device.networkInterfaces = await this.registry.getNetworkInterfaces(device);
  }

  async askForBatteryUnits(device: DeviceAdapter): Promise<void> {
    device.extendedBatteryStatus = await this.ask(null, 'getExtendedBatteryStatus', () =>
      this.registry.getExtendedBatteryStatus(device.deviceId),
    );
  }

  askForBattery({ deviceId }: DeviceAdapter) {
    return this.ask(null, 'getBatteryStatus', () => this.registry.getBatteryStatus(deviceId));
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
      this.around.log.debug('devices.service', 'attach - whiteboard sharing mode', error);
    }
  }

  /** What a device calls itself on the air differs from the name that the system shows for it. */
  private async askForBluetoothName(device: DeviceAdapter): Promise<void> {
    const settings = await this.ask([], 'getDeviceSettings', () =>
      this.registry.getDeviceSettings(device.deviceId),
    );
    const name = settings.find(({ guid }) => guid === deviceSettingGuids.AUDIO_NAME)?.currValue;
    if (!name) return;
    device.customName = device.deviceName;
    device.deviceNameForNativeBluetoothDevice = String(name).trim();
  }

  private supports({ deviceId }: DeviceAdapter, feature: enumDeviceFeature): Promise<boolean> {
    return this.ask(false, 'isFeatureSupported', async () =>
      Boolean(await this.around.zorDevices.isFeatureSupported(deviceId, feature)),
    );
  }
}
