import {
  enumAPIReturnCode,
  type ManagedDevice,
  type ManagedSetting,
  type MorvaDeviceSetting,
  type OS,
} from '@shared/models';

import { answerOr } from '../../helpers/answer-or';
import { askDevice } from '../devices/ask-device';
import { type DeviceAdapter } from '../devices/device-adapter';
import { type DevicesService } from '../devices/devices.service';
import { type LoggingService } from '../logging/logging.service';
import { isPassword } from '../zor-devices/passwords';
import { judge } from './prescribed-value';

const SOURCE = 'managed-devices.service';

const { Return_Ok, Device_Rebooted, Device_Rebooted_May_Need_Reconnect } = enumAPIReturnCode;
const restarted: readonly number[] = [Device_Rebooted, Device_Rebooted_May_Need_Reconnect];

/** Does something to a device once nobody uses it, unless what is prescribed has changed by then. */
export type Give = <Result>(work: () => Promise<Result>) => Promise<Result | undefined>;

/** Brings the settings of devices to what is prescribed for them. */
export class PrescribedSettings {
  /** By serial number: the settings that a device has restarted for and not been seen with yet. */
  private readonly restarts = new WeakMap<ManagedDevice, Map<string, Set<string>>>();

  constructor(
    private readonly devices: Pick<
      DevicesService,
      | 'getDeviceSettingDetails'
      | 'setDeviceSettings'
      | 'getDevicePassword'
      | 'protectSettings'
      | 'isBackFromRestart'
    >,
    private readonly logging: Pick<LoggingService, 'info' | 'error'>,
    private readonly platform: { readonly currentOS: OS },
  ) {}

  async applyNewManagedSettings(
    prescription: ManagedDevice,
    device: DeviceAdapter,
    give: Give,
  ): Promise<void> {
    const { deviceId } = device;
    const changed = await give(() => this.findManagedDeviceSettings(prescription, device));
    if (!changed) return;
    const restartedFor = this.restartsOf(device, prescription);
    const rows = notInVain(changed, restartedFor).filter(device.filterSettings(this.platform.currentOS));
    const password = rows.find(isPassword);
    const others = rows.filter((row) => row !== password);
    // Taken anew for each write: a call may have begun meanwhile, which a restart would cut.
    const protect = () => give(async () => password && this.protect(deviceId, password));
    const send = (some: MorvaDeviceSetting[]) => give(() => this.send(deviceId, some, restartedFor));
    if (password) await answerOr(undefined, protect, this.logFailure);
    if (others.length) await answerOr(undefined, () => this.write(others, send), this.logFailure);
    this.note('applyNewManagedSettings', 'completed', deviceId);
  }

  /** The rows of the device that must change, with their new values. */
  async findManagedDeviceSettings(
    prescription: ManagedDevice,
    { deviceId }: DeviceAdapter,
  ): Promise<MorvaDeviceSetting[]> {
    const changed: MorvaDeviceSetting[] = [];
    for (const setting of prescription.managedDeviceSettings) {
      const row = await answerOr(
        undefined,
        () => this.prescribedRow(setting, deviceId),
        (reason) => this.logging.error(SOURCE, 'findManagedDeviceSettings', deviceId, setting.id, reason),
      );
      if (row) changed.push(row);
    }
    return changed;
  }

  /**
   * A device takes all rows or none. What it refuses mustn't cost the others, nor these more than one restart.
   *
   * @param send answers false when the device has refused the rows
   */
  private async write(
    rows: MorvaDeviceSetting[],
    send: (rows: MorvaDeviceSetting[]) => Promise<boolean | undefined>,
  ): Promise<void> {
    const isRefused = (await send(rows)) === false;
    if (!isRefused || rows.length === 1) return;
    const restarting = rows.filter(({ isDeviceRestart }) => isDeviceRestart);
    const others = rows.filter(({ isDeviceRestart }) => !isDeviceRestart);
    const parts = restarting.length && others.length ? [others, restarting] : rows.map((row) => [row]);
    for (const part of parts) await this.write(part, send);
  }

  private async send(
    deviceId: string,
    rows: MorvaDeviceSetting[],
    restartedFor: Set<string>,
  ): Promise<boolean> {
    const code = await this.devices.setDeviceSettings(deviceId, rows, true);
    const hasRestarted = restarted.includes(code);
    if (code !== Return_Ok && !hasRestarted) {
      this.logFailure(`code ${code}`);
      return false;
    }
    this.logging.info(SOURCE, 'SUCCESS: new managed settings was applied');
    if (hasRestarted) {
      for (const { guid } of rows) restartedFor.add(guid);
      await this.devices.isBackFromRestart(deviceId);
    }
    return true;
  }

  /** The way that a user's password takes, too: a device keeps it apart from its settings. */
  private async protect(deviceId: string, { currValue }: MorvaDeviceSetting): Promise<void> {
    await this.devices.protectSettings(deviceId, String(currValue));
    this.logging.info(SOURCE, 'SUCCESS: the device is protected with the managed password');
  }

  private async prescribedRow(
    { id, value }: ManagedSetting,
    deviceId: string,
  ): Promise<MorvaDeviceSetting | undefined> {
    const rows = await askDevice([], () => this.devices.getDeviceSettingDetails(deviceId, id));
    const row = rows?.[0] && (await this.withPassword(rows[0], deviceId));
    const note = (message: string, ...more: string[]) =>
      this.note('findManagedDeviceSettings', message, deviceId, `settingID: ${id}`, ...more);
    if (!row) {
      note('empty setting value');
      return undefined;
    }
    if (!value) return undefined;

    const verdict = await judge(row, value);
    const result = verdict.outcome === 'write' ? { ...row, currValue: verdict.value } : undefined;
    note(
      verdict.outcome === 'write' ? 'added setting to list' : verdict.reason,
      `value: ${isPassword(row) ? '***' : (result ?? row).currValue}`,
    );
    return result;
  }

  /** Nothing for a device that doesn't tell its password: it may be the one that is prescribed. */
  private async withPassword(
    row: MorvaDeviceSetting,
    deviceId: string,
  ): Promise<MorvaDeviceSetting | undefined> {
    if (!isPassword(row)) return row;
    const password = await askDevice(undefined, () => this.devices.getDevicePassword(deviceId));
    return password === undefined ? undefined : { ...row, currValue: password };
  }

  private restartsOf({ serialNumber }: DeviceAdapter, prescription: ManagedDevice): Set<string> {
    const devices = this.restarts.get(prescription) ?? new Map<string, Set<string>>();
    const settings = devices.get(serialNumber) ?? new Set();
    this.restarts.set(prescription, devices.set(serialNumber, settings));
    return settings;
  }

  private readonly logFailure = (reason: unknown): void =>
    this.logging.error(SOURCE, 'FAIL: new managed settings could not be applied', reason);

  private note(operation: string, message: string, deviceId: string, ...more: string[]): void {
    this.logging.info(SOURCE, operation, message, `deviceID: ${deviceId}`, ...more);
  }
}

/** What a device has restarted for, and come back without, would send it from restart to restart. */
function notInVain(changed: MorvaDeviceSetting[], restartedFor: Set<string>): MorvaDeviceSetting[] {
  const kept = [...restartedFor].filter((guid) => !changed.some((row) => row.guid === guid));
  for (const guid of kept) restartedFor.delete(guid);
  return changed.filter(({ guid }) => !restartedFor.has(guid));
}
