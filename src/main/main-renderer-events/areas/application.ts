/*
 * Builds the table of handlers for the application as a whole: its configuration, the tray
 * dashboard, stored page settings, dialogs and the installer. A factory for each group takes the
 * services it needs from one shared object, and applicationHandlers merges the results. Many
 * entries just pass a request on to a service. Those with rules of their own are the storage
 * entries, which check the key before the settings service sees it, and the autostart entry, which
 * acts on the system only after the setting was accepted.
 */
import {
  AppGeneralEvents,
  BrowserWindowEvents,
  DeviceManagementEvents,
  DiagnosticsEvents,
  EventsDescriptor,
  FileServiceEvents,
  PowerManagementEvents,
  TrayDashboardEvents,
  UpdatesEvents,
} from '@shared/events';
import { appSettingKeys, rendererAccessibleStorageKeys, WindowType } from '@shared/models';
import { startPowerSaveBlocker, stopPowerSaveBlocker } from '../../services/platform/power-save-blocker';
import { readVersions, unknownVersions } from '../versions';
import { type AppConfigurationService } from '../../services/settings/app-configuration.service';
import { type AppSettingsService } from '../../services/settings/app-settings.service';
import { type DiagnosticsService } from '../../services/diagnostics/diagnostics.service';
import { type DialogService } from '../../services/windows/dialog.service';
import { type FileService } from '../../services/platform/file.service';
import { type LoggingService } from '../../services/logging/logging.service';
import { type MorvaPluginService } from '../../services/morva-plugin/morva-plugin.service';
import { type PackageConfigurationService } from '../../services/cloud/package-configuration.service';
import { type FirmwareUpdater } from '../../services/updates/pallex-firmware-updater.service';
import { type SystemStartupManagerService } from '../../services/platform/system-startup-manager.service';
import { type TrayService } from '../../services/windows/tray.service';
import { type UtilityService } from '../../services/platform/utility.service';
import { type WindowService } from '../../services/windows/window.service';
import { type ApplicationInstaller } from '../../services/updates/application-installer';
import { mainWindows } from '../../services/windows/audience';
import { DiagnosticsRequest } from '../diagnostics-request';
import { type Handlers, reply } from '../handlers';

/**
 * The groups take different parts of this, but DiagnosticsRequest is given the whole object.
 */
export interface ApplicationServices {
  logging: LoggingService;
  appConfiguration: AppConfigurationService;
  packageConfiguration: PackageConfigurationService;
  appSettings: AppSettingsService;
  systemStartup: SystemStartupManagerService;
  utility: UtilityService;
  files: FileService;
  windows: WindowService;
  tray: TrayService;
  dialogs: DialogService;
  diagnostics: DiagnosticsService;
  deviceSdk: MorvaPluginService;
  firmwareUpdater: FirmwareUpdater;
  installer: ApplicationInstaller;
}

/**
 * The groups are spread into one object, so if two of them had the same event, the later one would
 * silently replace the earlier. Keep an event in one group.
 */
export const applicationHandlers = (services: ApplicationServices): Handlers => ({
  ...configurationHandlers(services),
  ...dashboardHandlers(services),
  ...storageHandlers(services),
  ...dialogHandlers(services),
  ...installerHandlers(services),
});

/**
 * The services are taken apart once, when the table is built, but their properties are read inside
 * the arrow functions. A page thus gets the value at the time of its question, for example a
 * managementUrl that has changed since the start.
 */
const configurationHandlers = ({
  appConfiguration,
  packageConfiguration,
  utility,
  files,
  deviceSdk,
  firmwareUpdater,
}: ApplicationServices): Handlers => ({
  [EventsDescriptor.GetOndrixUrl]: () => packageConfiguration.managementUrl,
  [EventsDescriptor.GetPackageId]: () => packageConfiguration.morvaConfiguration.id,
  [EventsDescriptor.GetIsOndrixManaged]: () => appConfiguration.managedByOndrix,
  [EventsDescriptor.GetIsWindows10OrEarlier]: () => appConfiguration.isWindows10OrEarlier,
  [FileServiceEvents.GetAllUsersAppDataFolder]: () => appConfiguration.allUsersAppDataFolder,
  [FileServiceEvents.GetSpecialDirectory]: ({ specialDirectoryName, fileName }) =>
    files.getSpecialDirectory(specialDirectoryName, fileName),
  [PowerManagementEvents.StartPowerSaveBlocker]: startPowerSaveBlocker,
  [PowerManagementEvents.StopPowerSaveBlocker]: stopPowerSaveBlocker,
  [BrowserWindowEvents.OpenExternalLink]: (address) => utility.openExternalLink(address),

  [AppGeneralEvents.GetAppVersionInfo]: reply(unknownVersions, () =>
    readVersions(deviceSdk, firmwareUpdater),
  ),
  [AppGeneralEvents.GetSdkVersion]: {
    ...reply(undefined, () => deviceSdk.getSdkVersion()),
    audience: mainWindows,
  },
});

/**
 * The three clicks on a device differ in the event that openWindow is given for the main window;
 * the id goes along as its argument, so the page knows which device was meant.
 */
const dashboardHandlers = ({ windows, tray }: ApplicationServices): Handlers => ({
  [TrayDashboardEvents.TrayDeviceClicked]: (id) =>
    windows.openWindow(WindowType.Main, null, AppGeneralEvents.ShowDevice, id),
  [TrayDashboardEvents.TrayUpdateClicked]: (id) =>
    windows.openWindow(WindowType.Main, null, EventsDescriptor.ShowUpdatesPage, id),
  [TrayDashboardEvents.TrayPairDeviceClicked]: (id) =>
    windows.openWindow(WindowType.Main, null, EventsDescriptor.ShowPairingPage, id),
  // No event goes along here, so the window is opened without being asked to show a certain device
  // or page.
  [AppGeneralEvents.OpenPallex]: () => windows.openWindow(WindowType.Main),
  [AppGeneralEvents.OpenDotsContextMenu]: () => tray.openContextMenu(),
  [TrayDashboardEvents.ChangeTrayIcon]: (image) => windows.changeTryIcon(image),
  [TrayDashboardEvents.TrayHeightUpdated]: (height) => tray.setDashboardHeight(height),
  // Both exit events end in the same quit.
  [AppGeneralEvents.ExitApp]: () => windows.quit(),
  [AppGeneralEvents.ExitKVU]: () => windows.quit(),
});

/**
 * The values are the keys under which things are stored, and these are what pages send; the member
 * names would not match.
 */
const pageKeys: readonly string[] = Object.values(rendererAccessibleStorageKeys);

/** Whatever else is stored may be a secret, or a setting that is managed. */
function permitted(key: string): string {
  // Throwing, and doing so while the arguments are still being worked out, keeps the settings
  // service from being called at all, for reading as well as for writing.
  if (!pageKeys.includes(key)) throw new Error(`Pages have no access to what is stored as "${key}".`);
  return key;
}

const storageHandlers = (services: ApplicationServices): Handlers => {
  const { appConfiguration, appSettings, systemStartup, utility } = services;
  return {
    [EventsDescriptor.GetRendererAccessibleStorageItem]: ({ key }) =>
      appSettings.getPageSetting(permitted(key)),
    [EventsDescriptor.SetRendererAccessibleStorageItem]: ({ key, value }) => {
      // The checked key has to come after the spread. If a page sends the key "a" and a value that
      // contains the key "b", the setting is saved under "a"; the other way round, "b" would slip
      // past the check. A save that the service turns down becomes an error, so the page doesn't
      // take it for done.
      if (!appSettings.savePageSetting({ ...value, key: permitted(key) }))
        throw new Error(`That can't be stored as "${key}".`);
    },

    [EventsDescriptor.IsKvuAutoStartupEnabled]: () => systemStartup.isAutoStartEnabled(),
    // On macOS the stored scope isn't consulted: there, a managed installation counts as autostart
    // for the machine. Elsewhere the scope has to be exactly "machine".
    [EventsDescriptor.IsKvuAutoStartupEnabledLocalMachine]: () =>
      utility.isMacOS()
        ? appConfiguration.managedByOndrix
        : systemStartup.getSystemStartupScopeFromStorage() === 'machine',
    [EventsDescriptor.SetKvuAutoStartup]: (sent) => {
      // Without this line, another setting sent on this channel would be saved and its value then
      // taken as the choice for autostart.
      if (sent.key !== appSettingKeys.KEY_START_MORVA_PALLEX_AT_STARTUP) return;
      const setting = appSettings.savePageSetting(sent);
      // The system is changed only after the save, and by the value that was saved. If the service
      // refuses the change, autostart stays as it is.
      if (setting) systemStartup.chooseAutoStart(Boolean(setting.value));
    },
  };
};

/** Questions that the main window puts to the user. It hears the answer, whoever asked. */
const dialogHandlers = (services: ApplicationServices): Handlers => {
  const { diagnostics, dialogs, windows } = services;
  // Made once with the table, so that all requests for a report go through the same object.
  // Cancelling goes straight to the diagnostics service instead.
  const report = new DiagnosticsRequest(services);
  return {
    [DiagnosticsEvents.CreateDiagnosticsReport]: {
      ...reply('', () => report.start()),
      audience: mainWindows,
    },
    [DiagnosticsEvents.CreateDiagnosticsReportCancel]: () => diagnostics.cancelOperation(),
    [DeviceManagementEvents.DeviceBrowseUploadMedia]: {
      ...reply('', async (_deviceId, kind) => {
        // Looked up at each request, since the main window may have been closed or opened again
        // since the table was built. Without one there is nothing to attach the dialog to, and the
        // page gets the same answer as after a failure.
        const window = windows.queryWindowsOfType(WindowType.Main).first?.browser;
        return window ? dialogs.showOpenDialog(window, kind) : '';
      }),
      audience: mainWindows,
    },
  };
};

const installerHandlers = ({ installer }: ApplicationServices): Handlers => ({
  [EventsDescriptor.DownloadFile]: ({ url, filePath }) => installer.download(url, filePath),
  [UpdatesEvents.UpdateKVU]: (filePath) => installer.run(filePath),
});
