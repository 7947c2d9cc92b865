/*
 * Translates the control type that the device SDK gives a setting into the control that the
 * settings view draws. The table at the end does this by plain lookup, while the edit button types
 * add what a control alone can't tell. The SDK enum is imported as a value because its members are
 * the table's keys at run time.
 */
import { enumSettingCtrlType } from './sdk-enums';

/** The control that the settings view draws for a row. */
export enum DeviceSettingCustomControl {
  Button = 'BUTTON',
  Combobox = 'COMBOBOX',
  Dropdown = 'DROPDOWN',
  EditButton = 'EDIT_BUTTON',
  HorizontalDivider = 'HORZ_RULER',
  Label = 'LABEL',
  PasswordTextBox = 'PWD_TEXT_BOX',
  Radio = 'RADIO',
  TextBox = 'TEXT_BOX',
  Toggle = 'TOGGLE',
  UiHeadLine = 'UIHEADLINE',
  UiSubHeadLine = 'UISUBHEADLINE',
  UiText = 'UITEXT',
  Unknown = 'UNKNOWN',
  /**
   * From here on the table below yields none of these; a row gets them only by naming them itself.
   */
  HybridBaseImage = 'HSpersonalBaseImage',
  HybridRingtone = 'HSpersonalRingtone',
  HybridTimeSync = 'HStoggleTimeSync',
  ExternalLink = 'ExternalLink',
  DetectionZone = 'DetectionZoneLink',
}

/** The dialog that an edit button opens. */
export enum EditButtonTypes {
  /**
   * `EditButton` is the same for all these dialogs, so a row needs this second value to tell which
   * one it means.
   */
  OndrixUrl = 'ONDRIX_URL',
  WhiteboardSetup = 'WhiteboardSetup',
  ConnectionSetup = 'ConnectionSetup',
  BluetoothPairings = 'BluetoothPairings',
  RoomBoundarySetup = 'RoomBoundarySetup',
  RoomBoundarySelectTemplate = 'RoomBoundarySelectTemplate',
  PTZPreset1 = 'PTZPreset1',
  PTZPreset2 = 'PTZPreset2',
  ImageQuality = 'ImageQuality',
}

/**
 * The `Record` type demands an entry for each SDK member, so a new one fails to compile until it
 * is mapped. A value outside the enum gives undefined, not `Unknown`.
 */
export const deviceSettingsEnumToNameMap: Record<enumSettingCtrlType, DeviceSettingCustomControl> = {
  [enumSettingCtrlType.RADIO]: DeviceSettingCustomControl.Radio,
  [enumSettingCtrlType.TOGGLE]: DeviceSettingCustomControl.Toggle,
  [enumSettingCtrlType.COMBOBOX]: DeviceSettingCustomControl.Combobox,
  [enumSettingCtrlType.DROPDOWN]: DeviceSettingCustomControl.Dropdown,
  [enumSettingCtrlType.LABEL]: DeviceSettingCustomControl.Label,
  [enumSettingCtrlType.TEXTBOX]: DeviceSettingCustomControl.TextBox,
  [enumSettingCtrlType.BUTTON]: DeviceSettingCustomControl.Button,
  [enumSettingCtrlType.EDITBUTTON]: DeviceSettingCustomControl.EditButton,
  [enumSettingCtrlType.HORZRULER]: DeviceSettingCustomControl.HorizontalDivider,
  [enumSettingCtrlType.PWDTEXTBOX]: DeviceSettingCustomControl.PasswordTextBox,
  [enumSettingCtrlType.UIHEADLINE]: DeviceSettingCustomControl.UiHeadLine,
  [enumSettingCtrlType.UISUBHEADLINE]: DeviceSettingCustomControl.UiSubHeadLine,
  [enumSettingCtrlType.UITEXT]: DeviceSettingCustomControl.UiText,
  [enumSettingCtrlType.UNKNOWN]: DeviceSettingCustomControl.Unknown,
};
