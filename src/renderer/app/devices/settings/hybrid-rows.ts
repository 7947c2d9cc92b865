/*
 * Holds the fixed list of settings that the computer carries out for a base, and picks those that
 * fit a device. hybridRowsOf() filters the list by what the base supports and marks a row as
 * locked when its key is among the managed ones. The keys and support tests stay inside; callers
 * get plain rows.
 */
import { DeviceSettingCustomControl, hybridSettingKeys } from '@shared/models';

/** A setting that the program carries out for the device, from the computer. */
export interface HybridRow {
  /**
   * Tells the rows apart, as each kind occurs once in the list.
   */
  readonly kind:
    | DeviceSettingCustomControl.HybridRingtone
    | DeviceSettingCustomControl.HybridBaseImage
    | DeviceSettingCustomControl.HybridTimeSync;
  readonly name: string;
  readonly helpText: string;
  readonly isLocked: boolean;
}

export interface HybridSupport {
  readonly ringtone: boolean;
  readonly image: boolean;
}

export const HYBRID_GROUP = 'Custom Settings';

/**
 * The order here is the order in which the rows are returned.
 */
const rows: readonly (Omit<HybridRow, 'isLocked'> & {
  managedKey: string;
  isSupported(by: HybridSupport): boolean;
})[] = [
  {
    kind: DeviceSettingCustomControl.HybridRingtone,
    name: 'Personal Base Ringtone',
    helpText:
      "Upload a personal ringtone to the base of the device. Uploading a ringtone will not take immediate effect.You must first choose 'Personal' from the device settings dropdown list in any ringtone setting. Uploading ringtone will reload Device Settings.",
    managedKey: hybridSettingKeys.KEY_ONDRIX_UPLOAD_RINGTONE,
    isSupported: ({ ringtone }) => ringtone,
  },
  {
    kind: DeviceSettingCustomControl.HybridBaseImage,
    name: 'Personal Base Screen Image',
    helpText:
      'Upload a personal image to the base of the device. The image will be shown when the device is idle and not in sleep mode. Uploading an image will take immediate effect and might reload Device Settings.',
    managedKey: hybridSettingKeys.KEY_ONDRIX_UPLOAD_IMAGE,
    isSupported: ({ image }) => image,
  },
  {
    kind: DeviceSettingCustomControl.HybridTimeSync,
    name: 'Sync device clock with computer',
    helpText:
      'Synchronize the device clock with the computer clock when connecting the device to the computer. Switching this setting to ON will take immediate effect.',
    managedKey: hybridSettingKeys.KEY_ONDRIX_SYNC_TIME,
    // A base with a screen has a clock on it; there is no other way to ask.
    isSupported: ({ ringtone, image }) => ringtone && image,
  },
];

/**
 * With ringtone support alone this gives one row, with both kinds of support all three, and with
 * neither an empty list. Managed rows are kept and only marked as locked.
 */
export const hybridRowsOf = (support: HybridSupport, managedKeys: readonly string[]): HybridRow[] =>
  rows
    .filter(({ isSupported }) => isSupported(support))
    .map(({ kind, name, helpText, managedKey }) => ({
      kind,
      name,
      helpText,
      isLocked: managedKeys.includes(managedKey),
    }));
