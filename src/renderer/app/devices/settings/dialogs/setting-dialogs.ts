import { type Signal, type Type } from '@angular/core';
import {
  CustomSettingDropdown,
  DeviceSettingCustomControl,
  EditButtonTypes,
  type MorvaDeviceSetting,
  type SerializedDevice,
} from '@shared/models';
import { type SettingValue } from '../model/setting-value';

/** The dialogs that rows of the settings view open. "Network settings" opens the one of the chosen connection. */
export type SettingDialogName =
  Exclude<EditButtonTypes, EditButtonTypes.ConnectionSetup> | 'Ethernet' | 'Wlan' | 'Password';

/**
 * What the settings view offers to a dialog, which injects it. The dialog is created when its row is pressed, shows
 * itself, and is gone once it has called `closeDialog`.
 */
export abstract class OpenSettings {
  abstract readonly device: Signal<SerializedDevice>;
  abstract readonly dialog: Signal<SettingDialogName | undefined>;
  /** Values that the dialog has written to the device, so that they no longer count as edits. */
  abstract deviceHas(rows: readonly Pick<MorvaDeviceSetting, 'guid' | 'currValue'>[]): void;
  /** Before users leave the settings they are told what has been saved already, by these names. */
  abstract addSaved(name: string): void;
  abstract removeSaved(name: string): void;
  abstract closeDialog(): void;
}

/** Loads the dialog behind a row. */
export const settingDialogs: Record<SettingDialogName, () => Promise<Type<unknown>>> = {
  [EditButtonTypes.BluetoothPairings]: () =>
    import('../../../pairing/paired-devices-setting.component').then((m) => m.PairedDevicesSettingComponent),
  [EditButtonTypes.PTZPreset1]: loadPresetEditor,
  [EditButtonTypes.PTZPreset2]: loadPresetEditor,
  [EditButtonTypes.ImageQuality]: () =>
    import('../../../video/image-quality/image-settings.component').then((m) => m.ImageSettingsComponent),
  [EditButtonTypes.OndrixUrl]: () =>
    import('../../../network/dialogs/modal-ondrix-url-settings.component').then(
      (m) => m.ModalOndrixUrlSettingsComponent,
    ),
  Ethernet: loadNetworkDialog,
  Wlan: loadNetworkDialog,
  Password: () =>
    import('../../password/modal-password-settings.component').then((m) => m.ModalPasswordSettingsComponent),
  [EditButtonTypes.RoomBoundarySetup]: () =>
    import('../../../room-boundary/basic-mode/room-boundary-basic-mode-container.component').then(
      (m) => m.RoomBoundaryBasicModeContainerComponent,
    ),
  [EditButtonTypes.RoomBoundarySelectTemplate]: () =>
    import('../../../room-boundary/template-mode/room-boundary-template-view-templates.component').then(
      (m) => m.RoomBoundaryTemplateViewTemplatesComponent,
    ),
  [EditButtonTypes.WhiteboardSetup]: () =>
    import('../../../video/whiteboard/modal-whiteboard-settings.component').then(
      (m) => m.ModalWhiteboardSettingsComponent,
    ),
};

function loadNetworkDialog(): Promise<Type<unknown>> {
  return import('../../../network/dialogs/modal-onboarding-manage.component').then(
    (m) => m.ModalOnboardingManageComponent,
  );
}

function loadPresetEditor(): Promise<Type<unknown>> {
  return import('../../../video/pan-tilt-zoom/ptz-settings.component').then((m) => m.PtzSettingsComponent);
}

/** The dialog behind the button of a row; a connection that is off has nothing to configure. */
export function dialogOf(
  { customCntrlType, customEditType }: MorvaDeviceSetting,
  networkType: SettingValue | undefined,
): SettingDialogName | undefined {
  if (customCntrlType === DeviceSettingCustomControl.PasswordTextBox) return 'Password';
  if (customEditType !== EditButtonTypes.ConnectionSetup) return customEditType;
  if (networkType === CustomSettingDropdown.WLAN.key) return 'Wlan';
  return networkType === CustomSettingDropdown.ETHERNET.key ? 'Ethernet' : undefined;
}
