/*
 * Fills in the adapter of a new device by asking its connection one group of questions after
 * another. Each public method writes its answers onto the adapter that it is given and returns
 * nothing. Almost all questions pass through `ask`, which puts a substitute in place of a failed
 * answer, so one refusal doesn't end the introduction. Some methods read what is already on the
 * adapter, such as `connectionType` or whether it is a dongle, so those fields must be set
 * beforehand.
 */
import type { DeviceType } from '@ostrel/morva-sdk';
import {
  deviceSettingGuids,
  enumAPIReturnCode,
  enumDeviceFeature,
  enumUSBState,
  type FirmwareVersionBundle,
  UNKNOWN_FIRMWARE,
} from '@shared/models';

import { codeOf, messageOf } from '../../helpers/failures';
import { inTime } from '../../helpers/time';
import { askDevice } from './ask-device';
import { type DeviceAdapter } from './device-adapter';
import { type DevicesService } from './devices.service';
import { type Neighbours } from './neighbours';
import { parentIdOf } from '../zor-devices';
import { type AnswerOf, type ArgumentsOf, type DeviceMethod } from '../zor-devices/device-calls';

/**
 * Log entries carry the name of the registry, so search for that name and not for this class.
 */
const SOURCE = 'devices.service';

/** Another device that doesn't answer must not hold up this one. */
const OTHER_DEVICE_MS = 3_000;

const usbStates: Partial<Record<enumUSBState, string>> = {
  [enumUSBState.USB_2_0_HighSpeed]: '2.0',
  [enumUSBState.USB_3_0_SuperSpeed]: '3.0',
  [enumUSBState.USB_3_2_Gen2]: '3.1',
};

/**
 * A function and not a constant, so that each adapter gets its own object and component list.
 * `UNKNOWN_FIRMWARE` in `self` is also the mark by which the registry's `fw_getFirmwareVersion`
 * recognises an answer not worth keeping.
 */
export const unknownVersion = (): FirmwareVersionBundle => ({
  self: UNKNOWN_FIRMWARE,
  child: '',
  components: [],
});

/**
 * The questions that a new connection is asked about its device, itself: another one may speak for the device. What it
 * can't answer keeps its default.
 */
export class Introduction {
  constructor(
    private readonly registry: DevicesService,
    private readonly around: Neighbours,
  ) {}

  async askForVideo(device: DeviceAdapter, connection: DeviceType): Promise<void> {
    const supports = (feature: enumDeviceFeature) => this.supports(connection, feature);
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
  async askForLowEnergySupport(device: DeviceAdapter, connection: DeviceType): Promise<void> {
    const dongleId = parentIdOf(connection);
    // Dongles, hubs and devices without a parent keep the flag as it was.
    if (device.isDongleDevice || device.isUSBHub || !dongleId) return;
    // The dongle is asked by id through the registry, which answers false if it has gone. Silence
    // for 3,000 ms counts as false too, and the headset is then not marked.
    const isBehindLowEnergyDongle = await inTime(
      OTHER_DEVICE_MS,
      this.registry.isFeatureSupported(dongleId, enumDeviceFeature.Nexo390Dongle),
      false,
    );
    if (!isBehindLowEnergyDongle) return;
    const isSupported = await this.supports(connection, enumDeviceFeature.Nexo390Support);
    // A headset that fails to answer counts as unsupported, because `supports` turns the failure
    // into false and this line negates it.
    device.isConnectedWithBLEWithoutSupport = !isSupported;
  }

  async askForRemoteManagement(device: DeviceAdapter, connection: DeviceType): Promise<void> {
    device.isRemoteMorvaPlusManagementEnabled = await this.ask(
      connection,
      'isRemoteMorvaPlusManagementEnabledAsync',
      false,
    );
  }

  /**
   * How the version is read is left to the caller. A failed reading is logged, and the adapter
   * gets an unknown version.
   */
  async askForFirmware(device: DeviceAdapter, read: () => Promise<FirmwareVersionBundle>): Promise<void> {
    device.firmwareVersion = await askDevice(unknownVersion(), read, (reason) =>
      this.around.log.error(SOURCE, 'fw_getFirmwareVersion', 'error occurred', messageOf(reason)),
    );
  }

  async askForName(device: DeviceAdapter, connection: DeviceType): Promise<void> {
    // Must come first: for native Bluetooth devices the step below may overwrite this name.
    device.customName = await this.ask(connection, 'getUserDefinedDeviceNameAsync', '');
    if (device.isDeviceBluetoothNative || device.isDeviceBluetoothNativeLowEnergy) {
      await this.askForBluetoothName(device, connection);
    }
  }

  async askForReset(device: DeviceAdapter, connection: DeviceType): Promise<void> {
    // Undefined keeps an unanswered question apart from a plain no.
    device.isResetSupported = await this.ask(connection, 'isFactoryResetSupportedAsync', undefined);
    device.isSettingProtectionEnabled = await this.ask(connection, 'isSettingProtectionEnabledAsync', false);
  }

  async askForDect(device: DeviceAdapter, connection: DeviceType): Promise<void> {
    device.isDectDongleDevice = await askDevice(false, () => this.around.zorDevices.isDectDongle(connection));
    // Other connection types leave the over-the-air flag untouched. For DECT, an unanswered
    // question sets it to true, as the fallback false is negated.
    if (device.connectionType !== 'DECT') return;
    const updatesOverTheAir = await this.supports(connection, enumDeviceFeature.DECTOTAFWUSupported);
    device.showOverTheAirUpdateNotSupported = !updatesOverTheAir;
  }

  async askForSoundAndSpeed(device: DeviceAdapter, connection: DeviceType): Promise<void> {
    device.isMusicEqualizerSupported = await this.ask(connection, 'isEqualizerSupportedAsync', false);
    // The fallback Unplugged has no entry in `usbStates`, so a failed question ends as an empty
    // text, like any state not in that table.
    const usbState = await this.ask(connection, 'getUSBStateAsync', enumUSBState.Unplugged);
    device.usbState = usbStates[usbState] ?? '';
  }

  async askForNetwork(device: DeviceAdapter, connection: DeviceType): Promise<void> {
    // Without the Ethernet feature the interfaces aren't asked for at all, and the field stays as
    // it was.
    if (await this.supports(connection, enumDeviceFeature.Ethernet))
      device.networkInterfaces = await askDevice(undefined, () => this.registry.getNetworkInterfaces(device));
  }

  async askForBatteryUnits(device: DeviceAdapter, connection: DeviceType): Promise<void> {
    device.extendedBatteryStatus = await this.ask(connection, 'getExtendedBatteryStatusAsync', null);
  }

  /** What a device calls itself on the air differs from the name that the system shows for it. */
  private async askForBluetoothName(device: DeviceAdapter, connection: DeviceType): Promise<void> {
    const settings = await this.ask(connection, 'getSettingsAsync', undefined);
    // Failed settings, a missing row and an empty value all end here without a name, and the
    // adapter keeps the names that it had.
    const name = settings?.settingInfo.find(({ guid }) => guid === deviceSettingGuids.AUDIO_NAME)?.currValue;
    if (!name) return;
    // The system's name becomes the custom name and the name on the air gets its own field. With
    // the device name "Headset A" and the setting " Kitchen ", the fields become "Headset A" and
    // "Kitchen".
    device.customName = device.deviceName;
    device.deviceNameForNativeBluetoothDevice = String(name).trim();
  }

  /**
   * No answer counts as no. Callers that negate the result therefore treat silence as a lack of
   * support.
   */
  private async supports(connection: DeviceType, feature: enumDeviceFeature): Promise<boolean> {
    return Boolean(await this.ask(connection, 'isFeatureSupportedAsync', false, feature));
  }

  private ask<Method extends DeviceMethod, Instead>(
    connection: DeviceType,
    method: Method,
    instead: Instead,
    ...args: ArgumentsOf<Method>
  ): Promise<AnswerOf<Method> | Instead> {
    // The async wrapper turns an immediate throw, such as that of a missing method, into a
    // rejection, so `askDevice` meets both kinds of failure in the same way.
    const question = async () =>
      (connection[method] as (...args: unknown[]) => Promise<AnswerOf<Method>>)(...args);
    return askDevice(instead, question, (reason) => {
      // No device knows all that it is asked.
      if (codeOf(reason) !== enumAPIReturnCode.Not_Supported)
        this.around.zorDevices.LogError(method, connection, reason);
    });
  }
}
