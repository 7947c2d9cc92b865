import { type enumWLANProtocol, type ManagedDevice, ReturnCodeType } from '@shared/models';
import { EventEmitter } from 'node:events';
import { type UvcOperations } from '../services/devices/neighbours';
import { type FirmwareReturnCode } from '../services/zor-devices';

/**
 * Stand-ins for services that are being built: they do nothing, truthfully. Whoever brings the real class deletes its
 * stand-in here, and names the class in `identifiers.ts` and in its row of `service-container.ts`.
 */

const notAvailable = async (): Promise<never> => {
  throw new Error('No configuration URL available');
};

export class WindowEventsService {
  subscribe(): void {}
}
export class RendererSubscriptionManager {}

export class UpdateService {
  async checkCloudForUpdate(_noticeOfApplication = true, _noticeOfFirmware = false): Promise<void> {}
}
export class PackageConfigurationService {
  readonly morvaConfiguration: {
    manifestEndpoint?: string;
    firmwareEndpoint?: string;
    managedDevices: ManagedDevice[];
  } = { managedDevices: [] };
  async initialize(): Promise<void> {}
  getUnsecuredNetworkProtocols(): enumWLANProtocol[] {
    return [];
  }
}
export class FirmwareSchedulerService {}
/** The cloud has no pictures, documents or resources yet. */
export class AssetService {
  downloadHiResDeviceImage = notAvailable;
  getDeviceNamedAssetImagePath = notAvailable;
  getRegulatoryCertificationUrl = notAvailable;
  fetchDeviceResourceVersion = notAvailable;
  downloadDeviceResourceZip = notAvailable;
  cleanTemporaryFile(): void {}
}
export class FirmwareInfoService {
  getFirmwareInfo = notAvailable;
  downloadFirmware = notAvailable;
}
export class HttpService {
  postMedia = notAvailable;
}
export class ParserService {}
export class UpdateReturnCodeService {
  onUpdateReturnCode(code = -1): FirmwareReturnCode {
    return { code, type: ReturnCodeType.Error, title: 'Something went wrong', text: 'Please try again.' };
  }
}
export class PallexFirmwareUpdaterService {
  updateFirmware = notAvailable;
}
export class PallexFirmwareUpdaterServiceMock extends PallexFirmwareUpdaterService {}

export class VideoPluginService {
  readonly eventEmitter = new EventEmitter();
  async startDetection(): Promise<void> {}
}
export class VideoService {
  onStreamChanged(): void {}
}
/** No camera attaches, so nothing but this is ever called. */
export const UvcDevicesService = class {
  attachDevice(): void {}
  detachDevice(): void {}
} as unknown as new () => UvcOperations;
export class RoomBoundaryStorageService {}
export class RoomBoundaryTemplateExportImportService {}
export class DetectionZoneDeviceService {}

export class SoftphoneService {
  start(): void {}
  async stop(): Promise<void> {}
}
export class AnalyticsService {
  async postDeviceDetectionEventsAsync(): Promise<void> {}
  async postDeviceNetworkInterfacesAsync(): Promise<void> {}
  async postDeviceBatteryEventsAsync(): Promise<void> {}
}
export class DeviceLogging {
  log(): void {}
}
export class StreamingLogging {}
export class DiagnosticsService {}
export class NpsService {}
