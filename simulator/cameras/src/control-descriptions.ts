/*
 * Ties a control's name to the group, label and text that a camera gives for it. The lookups below
 * read that one table, and its type demands a row for every `ControlName`, so a control that joins
 * the enum without one fails to compile.
 */
import { CameraControl, CameraPresetType } from '@shared/models/camera';
import type { ControlName } from './model';

interface Description {
  group: CameraPresetType;
  name: string;
  description: string;
}

const image = (name: string, description: string): Description => ({
  group: CameraPresetType.IMAGE_QUALITY,
  name,
  description,
});
const ptz = (name: string, description: string): Description => ({
  group: CameraPresetType.PTZ,
  name,
  description,
});

/** How cameras call their controls, in the order in which they list them. */
export const controlDescriptions: Record<ControlName, Description> = {
  BRIGHTNESS: image('Brightness', 'Makes the whole picture lighter or darker.'),
  CONTRAST: image('Contrast', 'Sets light and dark areas further apart.'),
  SATURATION: image('Saturation', 'Makes colors stronger or paler.'),
  SHARPNESS: image('Sharpness', 'Makes edges crisper or softer.'),
  WHITEBALANCE: image('White balance', 'Makes the light warmer or colder.'),
  PAN: ptz('Pan', 'Turns the view to the left or right.'),
  TILT: ptz('Tilt', 'Turns the view up or down.'),
  ZOOM: ptz('Zoom', 'Brings the view closer.'),
};

/**
 * `Object.keys` keeps the order in which the rows are written, so moving a row moves the control
 * here too.
 */
export const controlNames = Object.keys(controlDescriptions) as ControlName[];

export const groupOf = (name: ControlName): CameraPresetType => controlDescriptions[name].group;

/**
 * Leans on the reverse lookup of a numeric enum, from value back to member name.
 */
export const nameOf = (control: CameraControl): ControlName => CameraControl[control] as ControlName;
