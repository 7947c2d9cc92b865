import { type WlanNetwork, type WlanScanEntry } from '@shared/models';

/**
 * Stand-ins for services that are being built: they do nothing, truthfully. Whoever brings the real class deletes its
 * stand-in here, and names the class in `identifiers.ts` and in its row of `service-container.ts`.
 */

export class WindowEventsService {
  subscribe(): void {}
}
export class RendererSubscriptionManager {}

export class DevicesService {}
export class DeviceActivityService {}
export class ManagedDevices {}
export class HybridSettingsService {}
export class MediaConverterService {}

export class MorvaPluginService {
  async subscribe(): Promise<void> {}
  async dispose(): Promise<void> {}
}
export class ZorDevicesService {}
export class BluetoothService {}
export class NetworkService {
  mapWlanPropertiesIntoProtocols(_networks: WlanScanEntry[]): WlanNetwork[] {
    return [];
  }
}
export class MorvaSDKDeviceProvider {}
export class SDKFakeDeviceProvider {}

export class UpdateService {
  async checkCloudForUpdate(_noticeOfApplication = true, _noticeOfFirmware = false): Promise<void> {}
}
export class PackageConfigurationService {
  async initialize(): Promise<void> {}
}
export class FirmwareSchedulerService {}
export class AssetService {}
export class FirmwareInfoService {}
export class HttpService {}
export class ParserService {}
export class UpdateReturnCodeService {}
export class PallexFirmwareUpdaterService {}
export class PallexFirmwareUpdaterServiceMock {}

export class VideoPluginService {
  async startDetection(): Promise<void> {}
}
export class VideoService {}
export class UvcDevicesService {}
export class RoomBoundaryStorageService {}
export class RoomBoundaryTemplateExportImportService {}
export class DetectionZoneDeviceService {}

export class SoftphoneService {
  start(): void {}
  async stop(): Promise<void> {}
}
export class AnalyticsService {}
export class DeviceLogging {}
export class StreamingLogging {}
export class DiagnosticsService {}
export class NpsService {}
