/*
 * Describes the messages about application settings between pages and the service process, one row
 * per wire name. A `send` returns nothing itself: where a row names a reply channel, the answer
 * comes as a push on one of the `MainEvents` rows. The argument types serve the compiler only.
 */
import { MainEvents, RendererEvents } from '../events';
import { type MorvaAppSetting } from '../models';
import { push, send } from './channel';

/** Whether a change that isn't in the settings file holds at least as long as the program runs. */
export type NotStored = 'lost' | 'until the end';

/**
 * Setting and getting the feedback switch both answer on `UpdateShowFeedback`, so a listener there
 * can't tell from the message which request caused it.
 */
export const applicationSettings = {
  [RendererEvents.GetAppSettingsFromStore]: send().answeredOn(MainEvents.GetAppSettingsFromStoreComplete),
  [RendererEvents.GetDefaultAppSettings]: send().answeredOn(MainEvents.GetDefaultAppSettingsComplete),
  [RendererEvents.SetItemStoreData]: send<[setting: MorvaAppSetting]>(),
  [RendererEvents.GetItemStoreData]: send<[key: string]>().answeredOn(MainEvents.GetItemStoreDataComplete),
  [RendererEvents.SetAppSettingShowTray]: send<[setting: MorvaAppSetting]>(),
  [RendererEvents.SetAppSettingShowFeedback]: send<[setting: MorvaAppSetting]>().answeredOn(
    MainEvents.UpdateShowFeedback,
  ),
  [RendererEvents.GetAppSettingShowFeedback]: send().answeredOn(MainEvents.UpdateShowFeedback),
  [RendererEvents.SetAppSettingAutomaticDeviceUpdate]: send<[setting: MorvaAppSetting]>(),

  [MainEvents.GetAppSettingsFromStoreComplete]: push<[settings: MorvaAppSetting[]]>(),
  [MainEvents.GetDefaultAppSettingsComplete]: push<[settings: MorvaAppSetting[]]>(),
  [MainEvents.GetItemStoreDataComplete]: push<[key: string, setting?: MorvaAppSetting]>(),
  [MainEvents.UpdateShowFeedback]: push<[show: boolean]>(),
  [MainEvents.SettingNotStored]: push<[how: NotStored]>(),
};
