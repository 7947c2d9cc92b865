/*
 * Builds the text of Devices.txt: a header with the date, the program version and the device
 * count, then a section for each attached device. The text is put together in full before it is
 * handed to the archive. Devices are described one after the other, while the questions to one
 * device run side by side, each with a time limit and an answer to fall back on. So a device that
 * is silent or refuses costs a line its content, not the report.
 */
import { type MorvaDeviceSetting, UNKNOWN_FIRMWARE } from '@shared/models';
import { app } from 'electron';
import { type Clock, inTime } from '../../helpers/time';
import { type DeviceAdapter } from '../devices/device-adapter';
import { type DevicesService } from '../devices/devices.service';
import { type HybridSettingsService } from '../hybrid-settings/hybrid-settings.service';
import { type LoggingService } from '../logging/logging.service';
import { withoutPasswords } from '../zor-devices/passwords';
import { type Collector, SOURCE } from './collector';
import { type DiagnosticsArchive } from './diagnostics-archive';

/** A device that has stopped answering keeps nobody from reading about the others. */
const QUESTION_MS = 10_000;

type Registry = Pick<
  DevicesService,
  | 'getAllDevices'
  | 'getDevicePanicCodes'
  | 'getDeviceSerialNumber'
  | 'getDeviceSettings'
  | 'getRemoteControlFirmwareVersionAsync'
  | 'isSetDateTimeSupported'
>;

/** Describes the attached devices in a text that support engineers read first. */
export class ConnectedDevicesLogCollector implements Collector {
  constructor(
    private readonly devices: Registry,
    private readonly hybridSettings: Pick<HybridSettingsService, 'getIsDeviceTimeSyncValue'>,
    private readonly logging: Pick<LoggingService, 'info' | 'error'>,
    private readonly clock: Clock,
  ) {}

  async appendToArchive(archive: DiagnosticsArchive): Promise<void> {
    // Not awaited: the archive queues its entries itself and gives up when one fails, so no
    // rejection is left open here.
    void archive.AddStringAsFile(await this.buildDeviceData(), 'Devices.txt');
  }

  private async buildDeviceData(): Promise<string> {
    // Copied once, so that the count and the sections agree even if a device comes or goes during
    // the awaits below.
    const devices = [...this.devices.getAllDevices()];
    const lines = [
      `Date Created:${new Date(this.clock.now()).toUTCString()}`,
      `KVU Version: ${app.getVersion()}`,
      `Device Count: ${devices.length}`,
      '',
    ];
    if (devices.length === 0) return [...lines, '[No devices detected]'].join('\r\n');
    for (const device of devices) lines.push(...(await this.buildDeviceInfo(device)));
    return [...lines, ''].join('\r\n');
  }

  private async buildDeviceInfo(device: DeviceAdapter): Promise<string[]> {
    const { deviceId, deviceName, productId, variant, connectionType, usbState } = device;
    this.logging.info(SOURCE, 'Collecting', 'Building device info', deviceId, deviceName);
    const ask = <Answer>(question: Promise<Answer>, otherwise: Answer) =>
      this.ask(deviceName, question, otherwise);
    // All five are asked at once, so a mute device holds up the report for about 10 seconds, not
    // 50.
    const [panicCodes, serialNumber, settings, remoteControl, hasClock] = await Promise.all([
      ask(this.devices.getDevicePanicCodes(deviceId), []),
      ask(this.devices.getDeviceSerialNumber(deviceId), ''),
      ask(this.devices.getDeviceSettings(deviceId), []),
      ask(this.devices.getRemoteControlFirmwareVersionAsync(deviceId), ''),
      ask(this.devices.isSetDateTimeSupported(deviceId), false),
    ]);
    return [
      '[Connected Device]',
      `Product Name: ${deviceName}`,
      `ProductID: ${productId} (0x${productId.toString(16)})`,
      `VariantType: ${variant}`,
      `ESN number: ${device.serialNumber}`,
      `Serial Number: ${serialNumber}`,
      `Firmware Version: ${device.firmwareVersion?.self ?? UNKNOWN_FIRMWARE}`,
      `Device Connection: ${[connectionType, usbState].filter(Boolean).join(' ')}`,
      `Panic Codes: {${panicCodes.join()}}`,
      `Remote Control Firmware Version: ${remoteControl} `,
      '',
      '[Device Settings]',
      ...linesOf(withoutPasswords(settings)),
      ...(hasClock ? this.customSettings(device) : []),
      '',
    ];
  }

  /**
   * Turns a rejection into the fallback answer. Promise.all in buildDeviceInfo relies on that: one
   * rejected question would lose the answers to the other four.
   */
  private async ask<Answer>(name: string, question: Promise<Answer>, otherwise: Answer): Promise<Answer> {
    try {
      return await inTime(QUESTION_MS, question, otherwise, this.clock);
    } catch (error) {
      this.logging.error(SOURCE, `creatingDeviceInfo for ${name} failed with error`, error);
      return otherwise;
    }
  }

  private customSettings({ productId, variant }: DeviceAdapter): string[] {
    const isSynced = this.hybridSettings.getIsDeviceTimeSyncValue(productId, variant);
    return ['[Custom Settings]', `Sync device clock with computer = ${isSynced ? 'On' : 'Off'}`];
  }
}

/** Settings below the names of their groups. */
function linesOf(settings: readonly MorvaDeviceSetting[]): string[] {
  if (settings.length === 0) return ['None Found'];
  // A heading is written where the group differs from that of the setting before, so the order
  // matters: groups A, A, B give two headings, but A, B, A give three. The first setting is
  // compared with an empty name and gets no heading if it has no group.
  return settings.flatMap(({ groupName, name, ...setting }, index) => [
    ...(groupName === (settings[index - 1]?.groupName ?? '') ? [] : [`[${groupName}]`]),
    `${name} = ${valueOf(setting)}`,
  ]);
}

function valueOf({ currValue, listKeyValue }: Pick<MorvaDeviceSetting, 'currValue' | 'listKeyValue'>) {
  // Keys are compared as text, so a current value of 2 finds the key '2'. Without a match, or with
  // an empty label, the value itself is shown.
  const choice = listKeyValue?.find(({ key }) => String(key) === String(currValue));
  return choice?.value || currValue;
}
