/*
 * Describes the channels for versions, leaving and opening the program, log lines and the
 * power-save blocker. Version requests are answered by a push on a second channel, while log lines
 * go one way and get no answer.
 */
import { AppGeneralEvents, LoggingEvents, PowerManagementEvents } from '../events';
import { type AppVersionInfo } from '../models';
import { invoke, push, reserved, send } from './channel';

/** Either the parts of one log line in a list, or each as an argument of its own. */
type LogLine = unknown[];

/**
 * The two blocker rows are here because the contract needs a row for each wire name in the tables.
 * Pages can't call them: `ALLOWED_CHANNELS` leaves out the whole `PowerManagementEvents` table.
 */
export const application = {
  [AppGeneralEvents.GetAppVersionInfo]: send().answeredOn(AppGeneralEvents.GetAppVersionInfoComplete),
  [AppGeneralEvents.GetAppVersionInfoComplete]: push<[versions: AppVersionInfo]>(),
  [AppGeneralEvents.GetSdkVersion]: send().answeredOn(AppGeneralEvents.GetSdkVersionComplete),
  [AppGeneralEvents.GetSdkVersionComplete]: push<[version: string | undefined]>(),
  [AppGeneralEvents.ExitKVU]: send(),
  [AppGeneralEvents.ExitApp]: send(),
  [AppGeneralEvents.OpenPallex]: send(),
  [AppGeneralEvents.OpenDotsContextMenu]: send(),
  [AppGeneralEvents.ShowDevice]: push<[deviceId: string]>(),
  [AppGeneralEvents.ApplicationLostFocus]: push(),
  [AppGeneralEvents.SendManagedAppSettingsUpdated]: push(),
  [AppGeneralEvents.UncaughtException]: reserved,
  [AppGeneralEvents.RendererUncaught]: reserved,

  [LoggingEvents.LogDebug]: send<LogLine>(),
  [LoggingEvents.LogVerbose]: send<LogLine>(),
  [LoggingEvents.LogInfo]: send<LogLine>(),
  [LoggingEvents.LogWarn]: send<LogLine>(),
  [LoggingEvents.LogError]: send<LogLine>(),

  [PowerManagementEvents.StartPowerSaveBlocker]: invoke(),
  [PowerManagementEvents.StopPowerSaveBlocker]: invoke(),
};
