/** Buttons and, from 128 on, lights that an application can take over. */
export enum enumRemoteMmiType {
  MMI_TYPE_MFB = 0,
  MMI_TYPE_VOLUP = 1,
  MMI_TYPE_VOLDOWN = 2,
  MMI_TYPE_VCB = 3,
  MMI_TYPE_APP = 4,
  MMI_TYPE_TR_FORW = 5,
  MMI_TYPE_TR_BACK = 6,
  MMI_TYPE_PLAY = 7,
  MMI_TYPE_MUTE = 8,
  MMI_TYPE_HOOK_OFF = 9,
  MMI_TYPE_HOOK_ON = 10,
  MMI_TYPE_BLUETOOTH = 11,
  MMI_TYPE_MORVA = 12,
  MMI_TYPE_BATTERY = 13,
  MMI_TYPE_PROG = 14,
  MMI_TYPE_LINK = 15,
  MMI_TYPE_ANC = 16,
  MMI_TYPE_LISTEN_IN = 17,
  MMI_TYPE_DOT3 = 18,
  MMI_TYPE_DOT4 = 19,
  MMI_TYPE_MEDIA = 20,
  SEPERATOR_FOR_MMI_TYPE = 128,
  MMI_TYPE_BUSYLIGHT = SEPERATOR_FOR_MMI_TYPE,
  MMI_TYPE_LED_BUSYLIGHT = SEPERATOR_FOR_MMI_TYPE,
  MMI_TYPE_LED_MULTIFUNCTIONAL = 129,
  MMI_TYPE_LED_MUTE = 130,
}

/** Bits, so that several actions can be asked for at once. */
export enum enumRemoteMmiInput {
  MMI_ACTION_NONE = 0,
  MMI_ACTION_UP = 1,
  MMI_ACTION_DOWN = 2,
  MMI_ACTION_TAP = 4,
  MMI_ACTION_DOUBLE_TAP = 8,
  MMI_ACTION_PRESS = 16,
  MMI_ACTION_LONG_PRESS = 32,
  MMI_ACTION_X_LONG_PRESS = 64,
}

export enum enumRemoteMmiPriority {
  MMI_PRIORITY_NONE = 0,
  MMI_PRIORITY_LOW = 1,
  MMI_PRIORITY_HIGH = 2,
}

/** Bits, as a device tells which sequences it can show. */
export enum enumRemoteMmiSequence {
  MMI_LED_SEQUENCE_OFF = 1,
  MMI_LED_SEQUENCE_ON = 2,
  MMI_LED_SEQUENCE_SLOW = 4,
  MMI_LED_SEQUENCE_FAST = 8,
}
