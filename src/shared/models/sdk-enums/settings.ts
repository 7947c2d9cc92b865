export enum enumSettingVisibility {
  VISIBLE = 0,
  HIDDEN = 1,
  DISABLED = 2,
}

export enum enumSettingDataType {
  NUMBER = 0,
  STRING = 1,
}

/** The control that the device SDK suggests for a setting. */
export enum enumSettingCtrlType {
  RADIO = 0,
  TOGGLE = 1,
  COMBOBOX = 2,
  DROPDOWN = 3,
  LABEL = 4,
  TEXTBOX = 5,
  BUTTON = 6,
  EDITBUTTON = 7,
  HORZRULER = 8,
  PWDTEXTBOX = 9,
  UIHEADLINE = 10,
  UISUBHEADLINE = 11,
  UITEXT = 12,
  UNKNOWN = 13,
}

export enum enumSettingLoadMode {
  expressMode = 0,
  retrieveMode = 1,
}
