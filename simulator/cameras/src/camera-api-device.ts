import { CameraControl, type CameraPresetType } from '@shared/models/camera';
import {
  enumDeviceConnectionType,
  type enumSettingCtrlType,
  type enumSettingDataType,
} from '@shared/models/sdk-enums';
import type { Link } from '../../kit/link';
import { picture } from '../../devices/src/pictures';
import type { SettingValue } from '../../devices/src/settings';
import type { PropertyWrite, SimulatedCamera } from './camera';
import { controlDescriptions } from './control-descriptions';

export interface CameraProperty {
  guid: string;
  name: string;
  helpText: string;
  groupName: string;
  cntrlType: enumSettingCtrlType;
  settingDataType: enumSettingDataType;
  currValue: SettingValue;
  isDeviceRestart: boolean;
  listKeyValue?: {
    key: SettingValue;
    value: string;
    dependentcount: number;
    dependents?: { guid: string; enableFlag: boolean }[];
  }[];
}

export interface CameraPropertyValue {
  guid: string;
  /** The key of the current choice. */
  currValueKey: SettingValue;
  isAvailable: boolean;
}

export interface CameraControlDescriptor {
  control: CameraControl;
  group: CameraPresetType;
  name: string;
  description: string;
  autoControl: boolean;
  autoControlDescription: string;
}

export interface CameraControlValue {
  control: CameraControl;
  value: number;
  autoEnabled: boolean;
  min: number;
  max: number;
}

/** A camera as the program holds it: from its attach to its detach. */
export class CameraApiDevice {
  /** Tells one camera from all others. */
  readonly devicePath: string;
  readonly name: string;
  readonly vid: number;
  readonly pid: number;
  readonly serial: string;
  readonly connectionType = enumDeviceConnectionType.USB;
  readonly usbState: string;
  readonly isInFirmwareUpdateMode: boolean;
  readonly isResetSupported = true;
  readonly micEnabled: boolean;
  readonly regionGroups: unknown[] = [];
  readonly firmwareUpdateOptions: { guid: string; name: string; value: boolean }[];
  /** Of the microphone inside the camera; 0 without one. */
  readonly fwControlledSiblingPid: number;
  /** Whether a program takes its picture. */
  streaming: boolean;
  readonly imagePath: string;
  readonly imageThumbnailPath: string;
  readonly properties: CameraProperty[];
  readonly cameraControls: CameraControlDescriptor[];
  readonly #camera: SimulatedCamera;
  readonly #link: Link;
  readonly #restart: () => void;

  constructor(camera: SimulatedCamera, link: Link, restart: () => void) {
    const { model, state } = camera;
    this.#camera = camera;
    this.#link = link;
    this.#restart = restart;
    this.devicePath = camera.path;
    this.name = model.name;
    this.vid = model.vid;
    this.pid = model.pid;
    this.serial = model.serial;
    this.usbState = model.usbState;
    this.isInFirmwareUpdateMode = state.isInUpdateMode;
    this.micEnabled = state.isMicrophoneOn;
    this.firmwareUpdateOptions = model.microphone
      ? [{ guid: 'micEnabled', name: 'Microphone', value: state.isMicrophoneOn }]
      : [];
    this.fwControlledSiblingPid = model.microphone?.pid ?? 0;
    this.streaming = camera.isStreaming;
    this.imagePath = this.imageThumbnailPath = picture(model.picture);
    this.properties = propertiesOf(camera);
    this.cameraControls = controlsOf(camera);
  }

  /** With a letter in front that stands for the hardware. */
  getFirmwareVersion(): Promise<string> {
    return this.#ask('getFirmwareVersion', ({ state }) => `C${state.firmware}`);
  }

  getProperties(): Promise<CameraPropertyValue[]> {
    return this.#ask('getProperties', propertyValuesOf);
  }

  getProperty(guid: string): Promise<CameraPropertyValue | undefined> {
    return this.#ask('getProperty', (camera) => propertyValuesOf(camera).find((one) => one.guid === guid));
  }

  setProperties(properties: PropertyWrite[]): Promise<void> {
    return this.#order('setProperties', (camera) => {
      if (camera.write(properties)) this.#restart();
    });
  }

  restoreProperties(): Promise<void> {
    return this.#order('restoreProperties', (camera) => {
      camera.state.values = {};
      this.#restart();
    });
  }

  getCameraControls(): Promise<CameraControlValue[]> {
    return this.#ask('getCameraControls', controlValuesOf);
  }

  setCameraControl({ control, value }: { control: CameraControl; value: number }): Promise<void> {
    return this.#order('setCameraControl', (camera) => camera.turn(control, value));
  }

  setCameraControlAuto(control: CameraControl, value: number, enabled: boolean): Promise<void> {
    return this.#order('setCameraControlAuto', (camera) => camera.setAuto(control, value, enabled));
  }

  SaveCameraControlsAsDefaults(group: CameraPresetType): Promise<void> {
    return this.#order('SaveCameraControlsAsDefaults', (camera) => camera.saveDefaults(group));
  }

  ClearCameraControlsDefaults(group: CameraPresetType): Promise<void> {
    return this.#order('ClearCameraControlsDefaults', (camera) => camera.clearDefaults(group));
  }

  ResetToCameraControlDefaults(group: CameraPresetType): Promise<CameraControlValue[]> {
    return this.#order('ResetToCameraControlDefaults', (camera) => {
      camera.resetControls(group);
      return controlValuesOf(camera);
    });
  }

  /** @param vid and siblingPid are given to switch the microphone over as well */
  updateFirmware(
    file: string,
    _force: boolean,
    progress: (percent: number) => void,
    vid?: number,
    siblingPid?: number,
  ): Promise<void> {
    const switchesMicrophone = vid === this.vid && siblingPid === this.fwControlledSiblingPid;
    return this.#order('updateFirmware', async (camera) => {
      await camera.install(file, progress, switchesMicrophone);
      this.#restart();
    });
  }

  #ask<Answer>(call: string, work: (camera: SimulatedCamera) => Answer): Promise<Awaited<Answer>> {
    return this.#link.call(call, () => work(this.#camera)) as Promise<Awaited<Answer>>;
  }

  #order<Answer>(call: string, work: (camera: SimulatedCamera) => Answer): Promise<Awaited<Answer>> {
    return this.#ask(call, async (camera) => {
      const answer = await work(camera);
      camera.keep();
      return answer;
    }) as Promise<Awaited<Answer>>;
  }
}

const propertiesOf = (camera: SimulatedCamera): CameraProperty[] =>
  camera.settings().map((setting) => ({
    guid: setting.guid,
    name: setting.name,
    helpText: setting.helpText,
    groupName: setting.groupName,
    cntrlType: setting.cntrlType,
    settingDataType: setting.settingDataType,
    currValue: setting.currValue,
    isDeviceRestart: setting.isDeviceRestart,
    listKeyValue: setting.listKeyValue.map(({ dependents, ...choice }) => ({
      ...choice,
      dependents: dependents.map(({ GUID, enableFlag }) => ({ guid: GUID, enableFlag })),
    })),
  }));

const propertyValuesOf = (camera: SimulatedCamera): CameraPropertyValue[] =>
  camera.settings().map(({ guid, currValue }) => ({
    guid,
    currValueKey: currValue,
    isAvailable: camera.isAvailable(guid),
  }));

const controlsOf = ({ controls, model }: SimulatedCamera): CameraControlDescriptor[] =>
  controls.map((name) => {
    const hasAuto = model.controls[name]?.auto !== undefined;
    return {
      control: CameraControl[name],
      ...controlDescriptions[name],
      autoControl: hasAuto,
      autoControlDescription: hasAuto ? 'Lets the camera find the best value by itself.' : '',
    };
  });

const controlValuesOf = ({ controls, model, state }: SimulatedCamera): CameraControlValue[] =>
  controls.map((name) => {
    const { min, max } = model.controls[name]!;
    return { control: CameraControl[name], ...state.controls[name]!, min, max };
  });
