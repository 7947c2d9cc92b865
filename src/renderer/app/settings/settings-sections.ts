/*
 * Turns the present circumstances into the rows of the settings page, in three groups.
 * `getSettingsSections` keeps no state and builds new rows at each call, so it has to run again
 * when a circumstance changes. The rows carry texts and availability but not the values of the
 * switches; the settings map is read only where one setting bears on the row of another.
 */
import { type MorvaAppSetting, type PageSettingKey, appSettingKeys } from '@shared/models';
import { managedNote } from '../controls/managed-note';

export interface BooleanSettingConfig {
  readonly key: PageSettingKey;
  readonly title: string;
  readonly description: string;
  /** Said when the organisation has set the value; empty: nothing is said. */
  readonly locked: string;
  /** It depends on something that is off. */
  readonly isDisabled: boolean;
  readonly disabledTooltip?: string;
}

export interface SettingsSections {
  readonly general: readonly BooleanSettingConfig[];
  readonly notifications: readonly BooleanSettingConfig[];
  readonly softPhone: readonly BooleanSettingConfig[];
}

/**
 * Looked up by the setting's key. One that hasn't arrived gives `undefined`, which neither
 * disables a row nor mentions postponing.
 */
export type SettingsByKey = ReadonlyMap<string, MorvaAppSetting>;

export interface Circumstances {
  readonly settings: SettingsByKey;
  readonly isManagedByOndrix: boolean;
  /** Not where it is set up for everybody who uses the computer, nor on a system that has no login items. */
  readonly canChooseStartAtLogin: boolean;
  readonly isSoftphoneServicePending: boolean;
}

/**
 * Supplies the managed note and an enabled state. `more` is spread last and overrides both, which
 * is how a row can silence the note with an empty `locked`.
 */
const row = (
  key: PageSettingKey,
  title: string,
  description: string,
  more: Partial<BooleanSettingConfig> = {},
): BooleanSettingConfig => ({ key, title, description, locked: managedNote, isDisabled: false, ...more });

export function getSettingsSections(now: Circumstances): SettingsSections {
  // Built in any case, but placed in the list only if `canChooseStartAtLogin` holds; otherwise an
  // empty array is spread and leaves no gap.
  const startAtLogin = row(
    appSettingKeys.KEY_START_MORVA_PALLEX_AT_STARTUP,
    'Morva Pallex on computer startup',
    'Launch Morva Pallex automatically when Windows or macOS is started.',
  );
  // The microphone row is disabled only if the notifications value is exactly `false`; while that
  // setting is missing, the row stays enabled.
  return {
    general: [
      row(
        appSettingKeys.KEY_PALLEX_TRAY,
        'Morva Pallex icon in Windows taskbar or MacOS Dock',
        'Add a Morva Pallex icon to the Windows taskbar or MacOS Dock to enable quick access to Morva Pallex.',
      ),
      row(
        appSettingKeys.KEY_FIRMWARE_AUTOUPDATE,
        'Automatic firmware updates for Morva devices',
        getAutomaticUpdateDescription(now),
      ),
      ...(now.canChooseStartAtLogin ? [startAtLogin] : []),
    ],
    notifications: [
      row(
        appSettingKeys.KEY_PALLEX_NOTIFICATIONS,
        'Notifications in Windows taskbar and MacOS Dock',
        'Display Morva device and firmware notifications in the Windows taskbar or MacOS Dock.',
      ),
      row(
        appSettingKeys.KEY_MICROPHONE_POSITIONING_ALERTS,
        'Incorrect microphone position',
        'Display a notification when the microphone boom arm on a Morva Altus headset is incorrectly positioned.',
        {
          // It also arrives locked while notifications are off, and that is no doing of the organisation.
          locked: '',
          isDisabled: now.settings.get(appSettingKeys.KEY_PALLEX_NOTIFICATIONS)?.value === false,
          disabledTooltip:
            'This setting is disabled due to the Notifications in Windows taskbar and MacOS Dock setting.',
        },
      ),
    ],
    softPhone: [
      row(
        appSettingKeys.KEY_SET_PRESENCE,
        'Status synchronization',
        'The busylight on the Morva device will always match your current status in the selected softphone app.',
        { isDisabled: now.isSoftphoneServicePending },
      ),
    ],
  };
}

export function getAutomaticUpdateDescription({ settings, isManagedByOndrix }: Circumstances): string {
  const enable = 'Enable automatic firmware updates for connected Morva devices when updates are available.';
  // A missing setting and a false value end alike, with the short text, and `isManagedByOndrix`
  // then plays no part.
  if (!settings.get(appSettingKeys.KEY_FIRMWARE_AUTOUPDATE_POSTPONE)?.value) return enable;
  // The optional words bring their own trailing blank, so both forms read well: "reschedule the
  // update" when managed, "reschedule or cancel the update" otherwise.
  return `${enable} You can choose to reschedule ${isManagedByOndrix ? '' : 'or cancel '}the update.`;
}
