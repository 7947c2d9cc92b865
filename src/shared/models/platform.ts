/**
 * Names operating systems by number and feature toggles by text, and gives the shapes for
 * well-known folders and for facts about the computer.
 */
export enum OS {
  Unknown = 0,
  Windows = 1,
  Mac = 2,
}

/** Toggles that the program asks for by name. */
export enum PallexFeatureToggles {
  COLLECT_PEOPLECOUNT = 'CollectPeopleCount',
  FEEDBACK_ACTION = 'FeedbackAction',
}

export interface PlatformPaths {
  userData: string;
  appData: string;
  logs: string;
  exe: string;
  temp: string;
  home: string;
}

export interface PlatformInfo {
  platform: string;
  arch: string;
  release: string;
  isWindows: boolean;
  isMac: boolean;
  isLinux: boolean;
}
