import { type FirmwareUpdateOption, type StreamingStatus } from '@shared/models';

/** What the registry reads of a camera of the camera API, whose `deviceID` is its device path. */
export interface UvcDeviceSource {
  readonly deviceID: string;
  readonly devicePath: string;
  readonly name: string;
  readonly pid: number;
  readonly vid: number;
  readonly serial: string;
  readonly connectionType: number;
  readonly firmwareUpdateOptions?: FirmwareUpdateOption[];
  readonly regionGroups?: unknown[];
  readonly isInFirmwareUpdateMode: boolean;
  readonly isResetSupported: boolean;
  readonly micEnabled: boolean;
  readonly streaming: boolean;
  readonly usbState: string;
}

/** A camera as the camera API reports it, in the registry's words. */
export class UvcDevice {
  readonly canReadDeviceSettings = true;
  readonly connectionType: number;
  readonly deviceId: string;
  readonly deviceName: string;
  readonly devicePath: string;
  readonly firmwareUpdateOptions: FirmwareUpdateOption[] | undefined;
  readonly hasfirmwareUpdateOptions: boolean;
  readonly isImageOptimized = false;
  readonly isInFirmwareUpdateMode: boolean;
  readonly isMorvaDevice = false;
  readonly isResetSupported: boolean;
  readonly micEnabled: boolean;
  readonly productId: number;
  readonly regionGroups: unknown[] | undefined;
  readonly serialNumber: string;
  readonly vendorId: number;
  readonly streamingStatus: StreamingStatus;
  readonly isZorDevice = false;
  readonly usbState: string;

  constructor(source: UvcDeviceSource) {
    this.connectionType = source.connectionType;
    this.deviceId = String(source.deviceID);
    this.deviceName = source.name;
    this.devicePath = source.devicePath;
    this.firmwareUpdateOptions = source.firmwareUpdateOptions;
    this.hasfirmwareUpdateOptions = Boolean(source.firmwareUpdateOptions?.length);
    this.isInFirmwareUpdateMode = source.isInFirmwareUpdateMode;
    this.isResetSupported = source.isResetSupported;
    this.micEnabled = source.micEnabled;
    this.productId = source.pid;
    this.regionGroups = source.regionGroups;
    this.serialNumber = source.serial;
    this.streamingStatus = { isStreaming: source.streaming, peopleCount: 0 };
    this.vendorId = source.vid;
    this.usbState = source.usbState;
  }
}
