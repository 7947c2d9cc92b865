/*
 * Gives every service of the main process a symbol by which the container finds it, and ties the
 * type of the service to that symbol. The services are imported as types only, so no class is used
 * as a value here; which class stands behind an identifier is decided by the bindings in
 * `service-container.ts`. The type that an identifier carries lets the compiler check there that
 * the class fits it, and that the identifiers listed for a constructor match its parameters. It
 * also gives `get` its return type, so callers need no cast.
 */
import { type DeviceEventsSender } from '../services/windows/device-events-sender';
import { type RendererSubscriptionManager } from '../main-renderer-events/renderer-subscription-manager';
import { type WindowEventsService } from '../main-renderer-events/window-events.service';
import { type WindowEventsSenderService } from '../services/windows/window-events-sender.service';
import { type AnalyticsService } from '../services/analytics/analytics.service';
import { type AppConfigurationService } from '../services/settings/app-configuration.service';
import { type AppSettingsService } from '../services/settings/app-settings.service';
import { type ApplicationInstaller } from '../services/updates/application-installer';
import { type AppStateManagerService } from '../services/updates/app-state-manager.service';
import { type ApplicationService } from '../services/application.service';
import { type AssetService } from '../services/device-resources/asset.service';
import { type BluetoothService } from '../services/bluetooth/bluetooth.service';
import { type ChosenFiles } from '../services/platform/chosen-files';
import { type DetectionZoneDeviceService } from '../services/room-boundary/detection-zone-device.service';
import { type DeviceActivityService } from '../services/devices/device-activity.service';
import { type IDeviceProvider } from '../services/device_providers/device-provider';
import { type DevicesService } from '../services/devices/devices.service';
import { type DiagnosticsService } from '../services/diagnostics/diagnostics.service';
import { type DialogService } from '../services/windows/dialog.service';
import { type FeatureToggleService } from '../services/settings/feature-toggle.service';
import { type FileService } from '../services/platform/file.service';
import { type FirmwareInfoService } from '../services/updates/firmware-info.service';
import { type FirmwareSchedulerService } from '../services/updates/firmware-scheduler.service';
import { type FSBridgeService } from '../services/platform/fs-bridge.service';
import { type HttpService } from '../services/cloud/http.service';
import { type HybridSettingsService } from '../services/hybrid-settings/hybrid-settings.service';
import { type InitialFileSetupService } from '../services/device-resources/initial-file-setup.service';
import { type DeviceLogging } from '../services/analytics/device-logging';
import { type LoggerFactory } from '../services/logging/logger-factory';
import { type LoggingService } from '../services/logging/logging.service';
import { type StreamingLogging } from '../services/analytics/streaming-logging';
import { type ManagedDevices } from '../services/managed-devices/managed-devices.service';
import { type MediaConverterService } from '../services/device-resources/media-converter.service';
import { type MorvaPluginService } from '../services/morva-plugin/morva-plugin.service';
import { type NetworkService } from '../services/zor-devices/network.service';
import { type NotifierService } from '../services/windows/notifier.service';
import { type NpsService } from '../services/feedback/nps.service';
import { type PackageConfigurationService } from '../services/cloud/package-configuration.service';
import { type FirmwareUpdater } from '../services/updates/pallex-firmware-updater.service';
import { type PageSourceService } from '../services/windows/page-source.service';
import { type RunningUpdaterService } from '../services/updates/running-updater.service';
import { type ParserService } from '../services/updates/parser.service';
import { type PlatformBridgeService } from '../services/platform/platform-bridge.service';
import { type PowerMonitorService } from '../services/platform/power-monitor.service';
import { type RoomBoundaryStorageService } from '../services/room-boundary/room-boundary-storage.service';
import { type RoomBoundaryTemplateExportImportService } from '../services/room-boundary/room-boundary-template-export-import.service';
import { type SoftphoneService } from '../services/softphone/softphone.service';
import { type StorageService } from '../services/settings/storage.service';
import { type SystemStartupManagerService } from '../services/platform/system-startup-manager.service';
import { type TelemetryService } from '../services/logging/telemetry.service';
import { type TrayService } from '../services/windows/tray.service';
import { type UpdateReturnCodeService } from '../services/updates/update-return-code.service';
import { type UpdateService } from '../services/updates/update.service';
import { type UtilityService } from '../services/platform/utility.service';
import { type CameraGuardService } from '../services/cameras/camera-guard.service';
import { type UvcDevicesService } from '../services/cameras/uvc-devices.service';
import { type VideoPluginService } from '../services/cameras/video-plugin.service';
import { type VideoService } from '../services/cameras/video.service';
import { type WindowConfigurationService } from '../services/windows/window-configuration.service';
import { type WindowService } from '../services/windows/window.service';
import { type ZorDevicesService } from '../services/zor-devices';
import { identifier } from './binding';

/**
 * An identifier is known by its symbol and not by its text: `identifier` makes a new symbol on
 * each call, so two entries with equal texts would still be two services. The text shows up in the
 * container's error messages, and it may differ from the key, as with `IFeatureToggle` and
 * `IFeatureToggleService`. `IDiagnosticsConfigProvider` and `IAppConfiguration` carry the same
 * type but are separate symbols, which an alias joins to one instance. A new entry needs a binding
 * too, or `get` throws; the container's test asks for every entry and so finds one that was
 * forgotten.
 */
export const SERVICE_IDENTIFIER = {
  IApplication: identifier<ApplicationService>('IApplication'),
  IWindowService: identifier<WindowService>('IWindowService'),
  IPowerMonitorService: identifier<PowerMonitorService>('IPowerMonitorService'),
  IDeviceActivityService: identifier<DeviceActivityService>('IDeviceActivityService'),
  IWindowEvents: identifier<WindowEventsService>('IWindowEvents'),
  IWindowEventsSender: identifier<WindowEventsSenderService>('IWindowEventsSender'),
  INotifier: identifier<NotifierService>('INotifier'),
  IUtility: identifier<UtilityService>('IUtility'),
  IParser: identifier<ParserService>('IParser'),
  IMorvaPlugin: identifier<MorvaPluginService>('IMorvaPlugin'),
  IVideoPlugin: identifier<VideoPluginService>('IVideoPlugin'),
  IDialog: identifier<DialogService>('IDialog'),
  ISoftphone: identifier<SoftphoneService>('ISoftphone'),
  IDevices: identifier<DevicesService>('IDevices'),
  IDeviceEventsSender: identifier<DeviceEventsSender>('IDeviceEventsSender'),
  IFirmwareSchedulerService: identifier<FirmwareSchedulerService>('IFirmwareSchedulerService'),
  IAnalytics: identifier<AnalyticsService>('IAnalytics'),
  IHttp: identifier<HttpService>('IHttp'),
  ILogging: identifier<LoggingService>('ILogging'),
  ILoggerFactory: identifier<LoggerFactory>('ILoggerFactory'),
  IAppConfiguration: identifier<AppConfigurationService>('IAppConfiguration'),
  IDiagnosticsConfigProvider: identifier<AppConfigurationService>('IDiagnosticsConfigProvider'),
  IStorage: identifier<StorageService>('IStorage'),
  IDeviceLogging: identifier<DeviceLogging>('IDeviceLogging'),
  IStreamingLogging: identifier<StreamingLogging>('IStreamingLogging'),
  IUpdate: identifier<UpdateService>('IUpdate'),
  IBluetooth: identifier<BluetoothService>('IBluetooth'),
  ICameraGuard: identifier<CameraGuardService>('ICameraGuard'),
  IVideo: identifier<VideoService>('IVideo'),
  IDiagnostics: identifier<DiagnosticsService>('IDiagnostics'),
  IManagedDevices: identifier<ManagedDevices>('IManagedDevices'),
  IHybridSettings: identifier<HybridSettingsService>('IHybridSettings'),
  IMediaConverter: identifier<MediaConverterService>('IMediaConverter'),
  IZorDevices: identifier<ZorDevicesService>('IZorDevices'),
  IUvcDevices: identifier<UvcDevicesService>('IUvcDevices'),
  IRendererSubscriptionManager: identifier<RendererSubscriptionManager>('IRendererSubscriptionManager'),
  INps: identifier<NpsService>('INps'),
  IAssets: identifier<AssetService>('IAssets'),
  IApplicationInstaller: identifier<ApplicationInstaller>('IApplicationInstaller'),
  IAppStateManager: identifier<AppStateManagerService>('IAppStateManager'),
  IAppSettings: identifier<AppSettingsService>('IAppSettings'),
  IFeatureToggle: identifier<FeatureToggleService>('IFeatureToggleService'),
  IUpdateReturnCode: identifier<UpdateReturnCodeService>('IUpdateReturnCode'),
  IRunningUpdater: identifier<RunningUpdaterService>('IRunningUpdater'),
  IPallexFirmwareUpdaterService: identifier<FirmwareUpdater>('IPallexFirmwareUpdaterService'),
  IDeviceProvider: identifier<IDeviceProvider>('IDeviceProvider'),
  ITelemetryService: identifier<TelemetryService>('ITelemetryService'),
  IFirmwareInfoService: identifier<FirmwareInfoService>('IFirmwareInfoService'),
  IPageSource: identifier<PageSourceService>('IPageSource'),
  IWindowConfigurationService: identifier<WindowConfigurationService>('IWindowConfigurationService'),
  ITrayService: identifier<TrayService>('ITrayService'),
  IPackageConfiguration: identifier<PackageConfigurationService>('IPackageConfiguration'),
  IRoomBoundaryStorage: identifier<RoomBoundaryStorageService>('IRoomBoundaryStorage'),
  IRoomBoundaryTemplateExportImportService: identifier<RoomBoundaryTemplateExportImportService>(
    'IRoomBoundaryTemplateExportImportService',
  ),
  IDetectionZoneDevices: identifier<DetectionZoneDeviceService>('IDetectionZoneDevices'),
  IChosenFiles: identifier<ChosenFiles>('IChosenFiles'),
  IFileService: identifier<FileService>('IFileService'),
  ISystemStartupManagerService: identifier<SystemStartupManagerService>('ISystemStartupManagerService'),
  IInitialFileSetup: identifier<InitialFileSetupService>('IInitialFileSetup'),
  IPlatformBridgeService: identifier<PlatformBridgeService>('IPlatformBridgeService'),
  IFSBridgeService: identifier<FSBridgeService>('IFSBridgeService'),
  INetworkservice: identifier<NetworkService>('INetworkService'),
};
