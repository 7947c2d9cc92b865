/*
 * Wires the services of the main process together and builds them on demand. A table of bindings
 * says which class stands behind each identifier and which identifiers supply its constructor;
 * `createContainer` adds two rows that depend on the development switches and gives the whole to a
 * `ServiceContainer`. There `get` leads to `resolve`, which calls the binding's `make`, and that
 * comes back to `resolve` for each need, so a service's needs are built before its own constructor
 * runs. The order of the rows does not matter, but the identifiers within a `single` or `each` row
 * must follow the order of the constructor's parameters.
 */
import { DeviceEventsSender } from '../services/windows/device-events-sender';
import { RendererSubscriptionManager } from '../main-renderer-events/renderer-subscription-manager';
import { WindowEventsService } from '../main-renderer-events/window-events.service';
import { WindowEventsSenderService } from '../services/windows/window-events-sender.service';
import { AnalyticsService } from '../services/analytics/analytics.service';
import { AppConfigurationService } from '../services/settings/app-configuration.service';
import { AppSettingsService } from '../services/settings/app-settings.service';
import { ApplicationInstaller } from '../services/updates/application-installer';
import { AppStateManagerService } from '../services/updates/app-state-manager.service';
import { ApplicationService } from '../services/application.service';
import { AssetService } from '../services/device-resources/asset.service';
import { BluetoothService } from '../services/bluetooth/bluetooth.service';
import { ChosenFiles } from '../services/platform/chosen-files';
import { DetectionZoneDeviceService } from '../services/room-boundary/detection-zone-device.service';
import { DeviceActivityService } from '../services/devices/device-activity.service';
import { MorvaSDKDeviceProvider } from '../services/device_providers/morva-sdk-device-provider';
import { SDKFakeDeviceProvider } from '../services/device_providers/sdk-fake-device-provider';
import { DevicesService } from '../services/devices/devices.service';
import { DiagnosticsService } from '../services/diagnostics/diagnostics.service';
import { DialogService } from '../services/windows/dialog.service';
import { FeatureToggleService } from '../services/settings/feature-toggle.service';
import { FileService } from '../services/platform/file.service';
import { FirmwareInfoService } from '../services/updates/firmware-info.service';
import { FirmwareSchedulerService } from '../services/updates/firmware-scheduler.service';
import { FSBridgeService } from '../services/platform/fs-bridge.service';
import { HttpService } from '../services/cloud/http.service';
import { HybridSettingsService } from '../services/hybrid-settings/hybrid-settings.service';
import { InitialFileSetupService } from '../services/device-resources/initial-file-setup.service';
import { DeviceLogging } from '../services/analytics/device-logging';
import { LoggerFactory } from '../services/logging/logger-factory';
import { LoggingService } from '../services/logging/logging.service';
import { StreamingLogging } from '../services/analytics/streaming-logging';
import { ManagedDevices } from '../services/managed-devices/managed-devices.service';
import { MediaConverterService } from '../services/device-resources/media-converter.service';
import { MorvaPluginService } from '../services/morva-plugin/morva-plugin.service';
import { NetworkService } from '../services/zor-devices/network.service';
import { NotifierService } from '../services/windows/notifier.service';
import { NpsService } from '../services/feedback/nps.service';
import { PackageConfigurationService } from '../services/cloud/package-configuration.service';
import { PallexFirmwareUpdaterServiceMock } from '../services/updates/pallex-firmware-updater-mock.service';
import { PallexFirmwareUpdaterService } from '../services/updates/pallex-firmware-updater.service';
import { PageSourceService } from '../services/windows/page-source.service';
import { ParserService } from '../services/updates/parser.service';
import { PlatformBridgeService } from '../services/platform/platform-bridge.service';
import { PowerMonitorService } from '../services/platform/power-monitor.service';
import { RoomBoundaryStorageService } from '../services/room-boundary/room-boundary-storage.service';
import { RoomBoundaryTemplateExportImportService } from '../services/room-boundary/room-boundary-template-export-import.service';
import { RunningUpdaterService } from '../services/updates/running-updater.service';
import { SoftphoneService } from '../services/softphone/softphone.service';
import { StorageService } from '../services/settings/storage.service';
import { SystemStartupManagerService } from '../services/platform/system-startup-manager.service';
import { TelemetryService } from '../services/logging/telemetry.service';
import { TrayService } from '../services/windows/tray.service';
import { UpdateReturnCodeService } from '../services/updates/update-return-code.service';
import { UpdateService } from '../services/updates/update.service';
import { UtilityService } from '../services/platform/utility.service';
import { CameraGuardService } from '../services/cameras/camera-guard.service';
import { UvcDevicesService } from '../services/cameras/uvc-devices.service';
import { VideoPluginService } from '../services/cameras/video-plugin.service';
import { VideoService } from '../services/cameras/video.service';
import { WindowConfigurationService } from '../services/windows/window-configuration.service';
import { WindowService } from '../services/windows/window.service';
import { ZorDevicesService } from '../services/zor-devices';
import { alias, type Binding, each, type ServiceIdentifier, single, singleByName } from './binding';
import { SERVICE_IDENTIFIER as ID } from './identifiers';

/** Every service, with the identifiers of what its constructor takes. A service is built when it is first needed. */
const services: Binding[] = [
  // the ground
  single(ID.ITelemetryService, TelemetryService, []),
  single(ID.IUtility, UtilityService, []),
  single(ID.ILogging, LoggingService, [ID.IUtility, ID.ITelemetryService]),
  single(ID.ILoggerFactory, LoggerFactory, []),
  single(ID.IStorage, StorageService, [ID.ILogging]),
  single(ID.IAppConfiguration, AppConfigurationService, [ID.ILogging, ID.IUtility]),
  alias(ID.IDiagnosticsConfigProvider, ID.IAppConfiguration),
  single(ID.IAppSettings, AppSettingsService, [
    ID.IStorage,
    ID.ILogging,
    ID.IWindowService,
    ID.IWindowEventsSender,
    ID.ITrayService,
  ]),
  single(ID.IFeatureToggle, FeatureToggleService, [ID.ILogging]),
  single(ID.IInitialFileSetup, InitialFileSetupService, [
    ID.IStorage,
    ID.ILogging,
    ID.IAppConfiguration,
    ID.IUtility,
  ]),
  single(ID.ISystemStartupManagerService, SystemStartupManagerService, [
    ID.IAppConfiguration,
    ID.IStorage,
    ID.IUtility,
    ID.ILogging,
    ID.IAppSettings,
  ]),
  single(ID.IChosenFiles, ChosenFiles, []),
  single(ID.IFileService, FileService, [ID.ILogging, ID.IChosenFiles]),
  single(ID.IFSBridgeService, FSBridgeService, []),
  single(ID.IPlatformBridgeService, PlatformBridgeService, [ID.ILogging]),
  single(ID.IPowerMonitorService, PowerMonitorService, []),
  single(ID.IAppStateManager, AppStateManagerService, []),
  single(ID.IApplication, ApplicationService, [
    ID.ILogging,
    ID.IAppConfiguration,
    ID.IWindowEvents,
    ID.IWindowService,
    ID.IPageSource,
    ID.IPackageConfiguration,
    ID.ISystemStartupManagerService,
    ID.IInitialFileSetup,
    ID.IMorvaPlugin,
    ID.IVideoPlugin,
    ID.ICameraGuard,
    ID.ISoftphone,
    ID.IUpdate,
    ID.IAppStateManager,
    ID.IDiagnostics,
  ]),

  // windows
  single(ID.IWindowService, WindowService, [
    ID.IUtility,
    ID.IStorage,
    ID.IAppStateManager,
    ID.IWindowConfigurationService,
    ID.ITrayService,
    ID.ILogging,
  ]),
  single(ID.IWindowConfigurationService, WindowConfigurationService, []),
  single(ID.IPageSource, PageSourceService, [ID.IAppConfiguration]),
  single(ID.ITrayService, TrayService, [ID.IUtility]),
  single(ID.INotifier, NotifierService, [ID.IAppSettings, ID.IUtility, ID.IWindowService]),
  single(ID.IDialog, DialogService, [ID.IChosenFiles]),

  // channels
  singleByName(ID.IWindowEvents, WindowEventsService, {
    subscriptions: ID.IRendererSubscriptionManager,
    logging: ID.ILogging,
    utility: ID.IUtility,
    appConfiguration: ID.IAppConfiguration,
    appSettings: ID.IAppSettings,
    systemStartup: ID.ISystemStartupManagerService,
    files: ID.IFileService,
    chosenFiles: ID.IChosenFiles,
    pageFiles: ID.IFSBridgeService,
    platform: ID.IPlatformBridgeService,
    windows: ID.IWindowService,
    tray: ID.ITrayService,
    dialogs: ID.IDialog,
    devices: ID.IDevices,
    deviceActivity: ID.IDeviceActivityService,
    managedDevices: ID.IManagedDevices,
    hybridSettings: ID.IHybridSettings,
    mediaConverter: ID.IMediaConverter,
    bluetooth: ID.IBluetooth,
    deviceSdk: ID.IMorvaPlugin,
    cameras: ID.IVideo,
    cameraGuard: ID.ICameraGuard,
    roomBoundaries: ID.IDetectionZoneDevices,
    roomBoundaryStorage: ID.IRoomBoundaryStorage,
    roomBoundaryFiles: ID.IRoomBoundaryTemplateExportImportService,
    updates: ID.IUpdate,
    installer: ID.IApplicationInstaller,
    scheduler: ID.IFirmwareSchedulerService,
    firmwareUpdater: ID.IPallexFirmwareUpdaterService,
    parser: ID.IParser,
    http: ID.IHttp,
    packageConfiguration: ID.IPackageConfiguration,
    diagnostics: ID.IDiagnostics,
    feedback: ID.INps,
    softphones: ID.ISoftphone,
  }),
  single(ID.IWindowEventsSender, WindowEventsSenderService, [ID.IWindowService]),
  single(ID.IDeviceEventsSender, DeviceEventsSender, [
    ID.IWindowService,
    ID.INetworkservice,
    ID.IAppStateManager,
  ]),
  each(ID.IRendererSubscriptionManager, RendererSubscriptionManager, [ID.IWindowService, ID.ILogging]),

  // devices
  single(ID.IDevices, DevicesService, [
    ID.IUtility,
    ID.IDeviceEventsSender,
    ID.IAnalytics,
    ID.ILogging,
    ID.IZorDevices,
    ID.IUvcDevices,
    ID.IVideoPlugin,
    ID.IAssets,
    ID.IAppStateManager,
    ID.IPackageConfiguration,
  ]),
  single(ID.IDeviceActivityService, DeviceActivityService, [ID.IDevices, ID.IWindowService, ID.IStorage]),
  single(ID.IManagedDevices, ManagedDevices, [
    ID.IUtility,
    ID.IPackageConfiguration,
    ID.ILogging,
    ID.IWindowEventsSender,
    ID.IDevices,
    ID.IMediaConverter,
    ID.IHybridSettings,
    ID.IDeviceActivityService,
  ]),
  single(ID.IHybridSettings, HybridSettingsService, [
    ID.ILogging,
    ID.IWindowEventsSender,
    ID.IStorage,
    ID.IDevices,
    ID.IPackageConfiguration,
    ID.IDeviceActivityService,
    ID.IUtility,
  ]),
  single(ID.IMediaConverter, MediaConverterService, [ID.IHttp, ID.IAppConfiguration]),
  single(ID.IMorvaPlugin, MorvaPluginService, [
    ID.IDevices,
    ID.ILogging,
    ID.IBluetooth,
    ID.INotifier,
    ID.IHybridSettings,
    ID.IDeviceProvider,
    ID.IDeviceLogging,
    ID.IZorDevices,
    ID.IVideo,
    ID.IAssets,
    ID.IDeviceActivityService,
    ID.IInitialFileSetup,
    ID.IPackageConfiguration,
    ID.IPowerMonitorService,
  ]),
  single(ID.IZorDevices, ZorDevicesService, [
    ID.IPackageConfiguration,
    ID.IDeviceEventsSender,
    ID.IAppConfiguration,
    ID.INotifier,
    ID.IAnalytics,
    ID.ILogging,
    ID.IUpdateReturnCode,
    ID.IPallexFirmwareUpdaterService,
    ID.IFirmwareInfoService,
    ID.INetworkservice,
  ]),
  single(ID.IBluetooth, BluetoothService, [ID.ILogging, ID.IDevices, ID.IDeviceEventsSender]),
  single(ID.INetworkservice, NetworkService, [ID.IPackageConfiguration]),

  // cameras
  single(ID.IVideoPlugin, VideoPluginService, [
    ID.ILogging,
    ID.IStreamingLogging,
    ID.IDeviceEventsSender,
    ID.IFeatureToggle,
    ID.IAppSettings,
  ]),
  single(ID.IVideo, VideoService, [
    ID.ILogging,
    ID.IDevices,
    ID.IDeviceEventsSender,
    ID.IWindowEventsSender,
    ID.IVideoPlugin,
    ID.IWindowService,
    ID.IDeviceActivityService,
  ]),
  single(ID.ICameraGuard, CameraGuardService, [
    ID.IDevices,
    ID.ILogging,
    ID.IWindowService,
    ID.IDeviceActivityService,
    ID.IStorage,
  ]),
  single(ID.IUvcDevices, UvcDevicesService, [
    ID.ILogging,
    ID.IHttp,
    ID.IAppConfiguration,
    ID.IPackageConfiguration,
  ]),
  single(ID.IRoomBoundaryStorage, RoomBoundaryStorageService, [ID.IStorage]),
  single(ID.IRoomBoundaryTemplateExportImportService, RoomBoundaryTemplateExportImportService, []),
  single(ID.IDetectionZoneDevices, DetectionZoneDeviceService, [ID.IDevices, ID.ILogging]),

  // updates and the cloud
  singleByName(ID.IUpdate, UpdateService, {
    packageConfiguration: ID.IPackageConfiguration,
    devices: ID.IDevices,
    logging: ID.ILogging,
    windowEvents: ID.IWindowEventsSender,
    http: ID.IHttp,
    notifier: ID.INotifier,
    managedDevices: ID.IManagedDevices,
    appSettings: ID.IAppSettings,
    softphones: ID.ISoftphone,
    scheduler: ID.IFirmwareSchedulerService,
    storage: ID.IStorage,
    platform: ID.IAppConfiguration,
    power: ID.IPowerMonitorService,
    deviceActivity: ID.IDeviceActivityService,
    cameraGuard: ID.ICameraGuard,
    windows: ID.IWindowService,
    appState: ID.IAppStateManager,
    runningUpdater: ID.IRunningUpdater,
  }),
  single(ID.IApplicationInstaller, ApplicationInstaller, [ID.IUpdate, ID.IUtility]),
  single(ID.IFirmwareSchedulerService, FirmwareSchedulerService, [ID.IStorage, ID.ILogging, ID.IAppSettings]),
  single(ID.IRunningUpdater, RunningUpdaterService, [ID.IAppConfiguration, ID.ILogging]),
  single(ID.IFirmwareInfoService, FirmwareInfoService, [ID.IHttp, ID.ILogging]),
  single(ID.IUpdateReturnCode, UpdateReturnCodeService, []),
  single(ID.IPackageConfiguration, PackageConfigurationService, [
    ID.IAppConfiguration,
    ID.IAppSettings,
    ID.IHttp,
    ID.ILogging,
    ID.IStorage,
    ID.IWindowService,
    ID.IPowerMonitorService,
  ]),
  single(ID.IAssets, AssetService, [ID.IHttp, ID.IPackageConfiguration, ID.IAppConfiguration, ID.ILogging]),
  single(ID.IHttp, HttpService, []),
  single(ID.IParser, ParserService, []),

  // analytics, diagnostics and softphones
  single(ID.IAnalytics, AnalyticsService, [
    ID.IAppSettings,
    ID.IPackageConfiguration,
    ID.IHttp,
    ID.ILogging,
    ID.ILoggerFactory,
  ]),
  single(ID.IDeviceLogging, DeviceLogging, [ID.INotifier, ID.IAnalytics, ID.IDevices]),
  single(ID.IStreamingLogging, StreamingLogging, [ID.IAnalytics]),
  single(ID.IDiagnostics, DiagnosticsService, [
    ID.ILogging,
    ID.IWindowEventsSender,
    ID.IDevices,
    ID.IDiagnosticsConfigProvider,
    ID.IDeviceProvider,
    ID.IHybridSettings,
  ]),
  single(ID.INps, NpsService, [
    ID.IStorage,
    ID.IAppSettings,
    ID.IDevices,
    ID.INotifier,
    ID.IWindowEventsSender,
    ID.IFeatureToggle,
  ]),
  single(ID.ISoftphone, SoftphoneService, [
    ID.IWindowEventsSender,
    ID.IStorage,
    ID.IAppSettings,
    ID.IDevices,
    ID.IDeviceActivityService,
    ID.ILogging,
    ID.IAnalytics,
    ID.IUtility,
  ]),
];

/** What `MORVA_PALLEX_DEV_SWITCHES` exchanges for a double; both switches may stand among other text. */
const doubles = (switches: string): Binding[] => [
  switches.includes('-mock:PFWU')
    ? single(ID.IPallexFirmwareUpdaterService, PallexFirmwareUpdaterServiceMock, [ID.IUtility])
    : single(ID.IPallexFirmwareUpdaterService, PallexFirmwareUpdaterService, [
        ID.IUtility,
        ID.IRunningUpdater,
        ID.IAppConfiguration,
      ]),
  switches.includes('-mock:Devices')
    ? single(ID.IDeviceProvider, SDKFakeDeviceProvider, [ID.IAppConfiguration])
    : single(ID.IDeviceProvider, MorvaSDKDeviceProvider, [ID.IPackageConfiguration, ID.ILogging]),
];

/** Builds services with all that they need. */
export class ServiceContainer {
  /**
   * Looked up by the symbol itself, so equal texts of two identifiers cannot be confused. It is
   * filled once in the constructor and not altered afterwards.
   */
  private readonly bindings: ReadonlyMap<symbol, Binding>;
  /**
   * The instances of shared bindings that have been built so far, by identifier. Nothing is taken
   * out again, so a shared service lives as long as its container, and two containers have no
   * instances in common through it. Bindings made with `each` or `alias` leave no entry.
   */
  private readonly shared = new Map<symbol, unknown>();

  /**
   * Only stores the rows and builds nothing, so a missing binding or a circle comes to light when
   * a service that depends on it is first asked for.
   */
  constructor(bindings: readonly Binding[]) {
    // When two rows have the same identifier, the later one replaces the earlier one without a
    // word.
    this.bindings = new Map(bindings.map((binding) => [binding.id, binding]));
  }

  /**
   * The way in from outside; it starts with nobody waiting. Asking for `IStorage` first, for
   * example, leads to `ILogging`, which needs `IUtility` and `ITelemetryService`. The constructors
   * therefore run in the order `UtilityService`, `TelemetryService`, `LoggingService`,
   * `StorageService`. A second request for any of the four finds it ready. It throws when a
   * service on the way has no binding or needs itself.
   */
  get<Service>(id: ServiceIdentifier<Service>): Service {
    // The cast holds because the helpers that make bindings accept only a class, or another
    // identifier, that fits the type carried by the identifier.
    return this.resolve(id, []) as Service;
  }

  /** @param askers the services that are being built and wait for this one */
  private resolve(id: symbol, askers: readonly symbol[]): unknown {
    // This comes before the check for circles, so a finished service may be needed in many places.
    // `IAppConfiguration`, for example, needs `ILogging` and `IUtility`; building the first
    // already builds the second, which is then simply taken from here.
    if (this.shared.has(id)) return this.shared.get(id);
    // A new array for each call, so it holds just the chain of services that led here and not
    // those built beside them. Below `IStorage` and `ILogging`, the path for `IUtility` ends in
    // `IUtility`, and the path for `ITelemetryService` does not contain it. With one array for
    // all, a service needed in two branches would look like a circle.
    const path = [...askers, id];
    const binding = this.bindings.get(id);
    // Both cases must stop before `make`. Without the second check, services that need each other
    // would call `resolve` until the stack overflows. The message shows the whole path: for a
    // missing service the last name is the one without a binding and the name before it is the one
    // that asked; for a circle the last name also stands earlier in the path. `String` is needed
    // because a symbol cannot be joined to a text implicitly.
    if (!binding || askers.includes(id))
      throw new Error(
        `${binding ? 'A circle of services' : 'No such service'}: ${path.map(String).join(' → ')}`,
      );
    // Each need is resolved with this service added to the path, which is how a circle is noticed.
    // The needs are fetched while `make` runs, and the service receives the finished instances,
    // not the container. If a constructor throws, the error goes through to the caller of `get`
    // and this service is not kept, so the next request tries again. `never` fits whatever type
    // the binding asks for.
    const service = binding.make((need) => this.resolve(need, path) as never);
    // Kept only after `make` has returned, so no half-built service is ever handed out. An alias
    // is not kept, but it still gives the same instance each time when its target is shared, as
    // `IDiagnosticsConfigProvider` does with `IAppConfiguration`. `IRendererSubscriptionManager`
    // is not shared, so each request makes a new one; `WindowEventsService`, itself shared, keeps
    // the one it was built with.
    if (binding.isShared) this.shared.set(id, service);
    return service;
  }
}

/**
 * Each call gives a new container with instances of its own, so code that must work with the same
 * services has to use the same container. The environment is read at the time of the call, and
 * only if no argument is given; an empty text therefore means no doubles, whatever the environment
 * says. With `-mock:PFWU 12`, the firmware updater is the double while the device provider stays
 * the real one.
 */
export const createContainer = (
  switches = process.env['MORVA_PALLEX_DEV_SWITCHES'] ?? '',
): ServiceContainer => new ServiceContainer([...services, ...doubles(switches)]);
