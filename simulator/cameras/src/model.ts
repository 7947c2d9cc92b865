import type { CameraControl } from '@shared/models/camera';
import type { Picture } from '../../devices/src/pictures';
import type { SettingRow, SettingValue } from '../../devices/src/settings';

export type ControlName = keyof typeof CameraControl;

export interface ControlRange {
  min: number;
  max: number;
  value: number;
  /** Whether it starts in automatic mode; a control without the member has none. */
  auto?: boolean;
}

/** A camera as its data file describes it, fresh from the factory. */
export interface CameraModel {
  name: string;
  vid: number;
  pid: number;
  serial: string;
  /** The speed of its connection: "2.0", "3.0" or "3.1". */
  usbState: string;
  picture: Picture;
  firmware: string;
  controls: Partial<Record<ControlName, ControlRange>>;
  settings: SettingRow[];
  /** A second USB device inside, which new firmware switches on or off. */
  microphone?: { isOn: boolean; pid: number };
}

export interface ControlState {
  value: number;
  autoEnabled: boolean;
}

export type ControlStates = Partial<Record<ControlName, ControlState>>;

/** What a camera remembers. */
export interface CameraState {
  firmware: string;
  /** An update that didn't end left it there. */
  isInUpdateMode: boolean;
  isMicrophoneOn: boolean;
  values: Record<string, SettingValue>;
  controls: ControlStates;
  /** What the controls go back to, where the user has saved something else than the factory. */
  defaults: ControlStates;
}
