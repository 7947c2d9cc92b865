import {
  deviceSettingGuids,
  enumAPIReturnCode,
  enumDeviceFeature,
  enumDeviceType,
  type MorvaDeviceSetting,
} from '@shared/models';

import { environment } from '../../environments/environment';
import { answerOr } from '../../helpers/answer-or';
import { messageOf } from '../../helpers/failures';
import { inTime } from '../../helpers/time';
import { type DeviceAdapter } from './device-adapter';
import {
  createHorizontalDivider,
  createRegistrationSetting,
  createRegulatorySetting,
  withCustomControl,
  withNetworkRows,
  withoutDeadButton,
} from './custom-settings';
import { displayNameOfPartner } from './device-list';
import { type DevicesService } from './devices.service';
import { type Neighbours } from './neighbours';
import { type DeviceRestarts } from './restarts';

/** The user is looking at an empty page meanwhile. */
const CERTIFICATION_MS = 1_500;
/** The name of a device that may have stopped answering, while others wait for it. */
const NAME_MS = 3_000;

const PRODUCT_INFORMATION = 'PRODUCT INFORMATION';

/** The settings of a device as the settings view shows them, and the way back. */
export class DeviceSettings {
  constructor(
    private readonly registry: DevicesService,
    private readonly around: Neighbours,
    private readonly restarts: DeviceRestarts,
  ) {}

  async list(deviceId: string): Promise<MorvaDeviceSetting[]> {
    const ownRows = this.createCustomSettings(deviceId);
    const deviceRows = await this.registry.getDeviceSettings(deviceId);
    const device = this.registry.getDevice(deviceId);
    if (!device) return [];

    // On a Mac whiteboards are shared in the main view only.
    const isMac = this.around.platform.isMacOS();
    const kept = deviceRows.filter(
      ({ guid }) => !isMac || guid !== deviceSettingGuids.WHITEBOARD_SHARING_MODE,
    );
    const rows = kept.map((row) => withCustomControl(row, kept));
    await this.nameRoomBoundary(device, rows);
    return [...withNetworkRows(rows, deviceRows).map(withoutDeadButton), ...(await ownRows)];
  }

  /** Rows that the program adds: where to register the product and where its certificates are. */
  async createCustomSettings(deviceId: string): Promise<MorvaDeviceSetting[]> {
    if (await this.registry.isFeatureSupported(deviceId, enumDeviceFeature.Video)) {
      return registrationRows('ProductInfo', '/videoregister');
    }
    const canBeRegistered = await this.registry.isFeatureSupported(
      deviceId,
      enumDeviceFeature.ProductRegistration,
    );
    const certification = await this.certificationInTime(deviceId);
    return [
      ...(canBeRegistered ? registrationRows('ProductRegistration', '/product-registration') : []),
      ...(certification ? [createRegulatorySetting(certification, PRODUCT_INFORMATION)] : []),
    ];
  }

  async certificationUrl(deviceId: string): Promise<string | null> {
    const device = this.registry.getDevice(deviceId);
    if (!device) return null;
    const { productId, variant, firmwareVersion } = device;
    return this.around.assets.getRegulatoryCertificationUrl(productId, variant, firmwareVersion?.self);
  }

  async write(deviceId: string, rows: MorvaDeviceSetting[], managed?: boolean): Promise<number> {
    const device = this.registry.getDevice(deviceId);
    const order = () => this.send(deviceId, rows, managed);
    if (device && rows?.some(({ isDeviceRestart }) => isDeviceRestart))
      return this.restarts.during(device, order);
    const code = await order();
    // One that still waited for its first set-up restarts with any setting.
    const restarts = device && code === enumAPIReturnCode.Device_Rebooted;
    return restarts ? this.restarts.during(device, async () => code) : code;
  }

  async restore(deviceId: string): Promise<number> {
    const device = this.registry.getDevice(deviceId);
    const order = () => this.reset(deviceId);
    return device ? this.restarts.during(device, order) : order();
  }

  private async send(deviceId: string, rows: MorvaDeviceSetting[], managed?: boolean): Promise<number> {
    const type = this.registry.getDeviceTypeEnum(deviceId);
    if (type === enumDeviceType.Uvc) return this.around.uvcDevices.setDeviceSettings(deviceId, rows);
    if (type !== enumDeviceType.Zor) return codeWithoutService(type);
    const code = await this.around.zorDevices.setDeviceSettings(deviceId, rows, managed);
    // Nobody waits for the names: a device that restarts with its new settings takes long to tell its own.
    void this.refreshNames(deviceId).catch((error: unknown) =>
      this.around.log.warn('devices.service', 'refreshNames', deviceId, messageOf(error)),
    );
    return code;
  }

  private async reset(deviceId: string): Promise<number> {
    const type = this.registry.getDeviceTypeEnum(deviceId);
    if (type === enumDeviceType.Zor) return this.around.zorDevices.restoreDefaultSettings(deviceId);
    if (type === enumDeviceType.Uvc) return this.around.uvcDevices.restoreDefaultSettings(deviceId);
    return codeWithoutService(type);
  }

  async rename(deviceId: string, name: string): Promise<void> {
    await this.registry.setDeviceBlueToothName(deviceId, name);
    await this.refreshNames(deviceId, name);
  }

  async protect(deviceId: string, password: string): Promise<void> {
    await this.registry.setDevicePassword(deviceId, password);
    const device = this.registry.getDevice(deviceId);
    if (!device) return;
    device.isSettingProtectionEnabled = password !== '';
    this.around.windows.deviceUpdated(device, false);
  }

  /**
   * One of the settings is the name of the device, and its partner shows it too. A name that the device has just taken
   * isn't read back: while it stores the name, it may not tell it.
   */
  private async refreshNames(deviceId: string, taken?: string): Promise<void> {
    const device = this.registry.getDevice(deviceId);
    if (!device?.isZorDevice) return;
    device.customName = taken ?? (await this.readName(device));
    const partner = this.registry.getPairedDevice(device);
    if (partner) {
      partner.customName = await this.readName(partner);
      partner.pairedWithName = displayNameOfPartner(device);
      device.pairedWithName = displayNameOfPartner(partner);
      this.tellNewName(partner);
    }
    this.tellNewName(device);
  }

  private readName({ deviceId, customName }: DeviceAdapter): Promise<string | undefined> {
    return answerOr(customName, () =>
      inTime(NAME_MS, this.around.zorDevices.getDeviceCustomName(deviceId), customName),
    );
  }

  /** Unless the device has gone while its name was read, as one does that restarts with its new settings. */
  private tellNewName(device: DeviceAdapter): void {
    if (this.registry.getDevice(device.deviceId) === device) this.around.windows.deviceUpdated(device, true);
  }

  private certificationInTime(deviceId: string): Promise<string | null> {
    return answerOr(null, () => inTime(CERTIFICATION_MS, this.certificationUrl(deviceId), null));
  }

  /** The device gives the id of its room boundary; people know it by name. */
  private async nameRoomBoundary(device: DeviceAdapter, rows: MorvaDeviceSetting[]): Promise<void> {
    const row = rows.find(({ guid }) => guid === deviceSettingGuids.ROOM_BOUNDARY_TEMPLATE);
    if (!row) return;
    try {
      const source = this.registry.getDeviceType(device.deviceId);
      if (!source) throw new Error('The device is gone');
      const { name } = await source.getRoomBoundaryDefaultAsync();
      if (name) row.currValue = name;
    } catch (error) {
      this.around.log.error(
        device.deviceName,
        'Failed to fetch Room Boundary template name',
        error instanceof Error ? error.message : error,
      );
    }
  }
}

const registrationRows = (settingName: string, path: string): MorvaDeviceSetting[] => [
  createHorizontalDivider(PRODUCT_INFORMATION, settingName),
  createRegistrationSetting(PRODUCT_INFORMATION, environment.registrationUrl + path),
];

/** A device that isn't there has not been written to; one without settings has nothing to write. */
const codeWithoutService = (type: enumDeviceType): enumAPIReturnCode =>
  type === enumDeviceType.Unknown ? enumAPIReturnCode.Device_Unknown : enumAPIReturnCode.Return_Ok;
