import type { CameraControl, CameraPresetType } from '@shared/models/camera';
import { enumAPIReturnCode } from '@shared/models/sdk-enums';
import type { Clock } from '../../kit/clock';
import type { Link } from '../../kit/link';
import type { Memory } from '../../kit/memory';
import { accepts, describeSetting, type DeviceSetting, initialValue } from '../../devices/src/settings';
import { controlNames, groupOf, nameOf } from './control-descriptions';
import { versionOfImage } from './firmware-image';
import type { CameraModel, CameraState, ControlName, ControlState, ControlStates } from './model';
import { Refusal } from './refusal';

const INSTALL_STEP_MS = 400;
const INSTALL_STEP_PERCENT = 5;

export interface PropertyWrite {
  guid: string;
  currValueKey: number | string;
}

/** A camera in the simulated world, plugged in or not. */
export class SimulatedCamera {
  readonly state: CameraState;
  /** None while the program can't reach the camera. */
  link?: Link;
  isUsedElsewhere = false;
  /** Those who take its picture on the simulated desktop. */
  viewers = 0;
  /** In front of it; nothing while it can't tell. */
  people?: number = 0;
  private isInstalling = false;

  /** @param name of its data file */
  constructor(
    readonly name: string,
    readonly model: CameraModel,
    private readonly clock: Clock,
    private readonly memory: Memory,
  ) {
    this.state = memory.recall(model.serial, factoryState(model));
  }

  /** Like the path that an operating system gives to what is plugged in: the same camera has the same one again. */
  get path(): string {
    const { vid, pid, serial } = this.model;
    return `usb#vid_${hex(vid)}&pid_${hex(pid)}#${serial}`;
  }

  get isStreaming(): boolean {
    return this.isUsedElsewhere || this.viewers > 0;
  }

  keep(): void {
    this.memory.keep(this.model.serial, factoryState(this.model), this.state);
  }

  /** Without power the controls forget what wasn't saved. */
  losePower(): void {
    this.state.controls = this.defaultsOf(() => true);
    this.keep();
  }

  // Settings

  settings(): DeviceSetting[] {
    const { settings } = this.model;
    const guidOf = (wanted: string) => settings.find(({ name }) => name === wanted)?.guid ?? wanted;
    return settings.map((row) =>
      describeSetting(row, this.state.values[row.guid] ?? initialValue(row), guidOf),
    );
  }

  /** Some choices leave no room for other settings. */
  isAvailable(guid: string): boolean {
    const chosen = this.settings().flatMap(({ currValue, listKeyValue }) =>
      listKeyValue.filter(({ key }) => key === currValue),
    );
    return !chosen.some(({ dependents }) => dependents.some((one) => one.GUID === guid && !one.enableFlag));
  }

  /** All or none. Answers whether one of them makes the camera restart. */
  write(properties: PropertyWrite[]): boolean {
    const known = new Map(this.settings().map((setting) => [setting.guid, setting]));
    const changed = properties.filter(({ guid, currValueKey }) => {
      const setting = known.get(guid);
      if (!setting) throw new Refusal(`The camera has no property ${guid}`);
      if (!accepts(setting, currValueKey))
        throw new Refusal(`"${setting.name}" can't be ${currValueKey}`, enumAPIReturnCode.Device_WriteFail);
      return setting.currValue !== currValueKey;
    });
    for (const { guid, currValueKey } of changed) this.state.values[guid] = currValueKey;
    return changed.some(({ guid }) => known.get(guid)?.isDeviceRestart);
  }

  // Controls

  get controls(): ControlName[] {
    return controlNames.filter((name) => name in this.model.controls);
  }

  control(control: CameraControl): ControlState {
    const state = this.state.controls[nameOf(control)];
    if (!state) throw new Refusal(`The camera has no control ${control}`, enumAPIReturnCode.Not_Supported);
    return state;
  }

  turn(control: CameraControl, value: number): void {
    const state = this.control(control);
    const { min, max } = this.model.controls[nameOf(control)]!;
    if (!Number.isInteger(value) || value < min || value > max)
      throw new Refusal(`${nameOf(control)} goes from ${min} to ${max}, not to ${value}`);
    state.value = value;
  }

  setAuto(control: CameraControl, value: number, enabled: boolean): void {
    if (this.model.controls[nameOf(control)]?.auto === undefined)
      throw new Refusal(`${nameOf(control)} has no automatic mode`, enumAPIReturnCode.Not_Supported);
    this.turn(control, value);
    this.control(control).autoEnabled = enabled;
  }

  saveDefaults(group: CameraPresetType): void {
    const { controls, defaults } = this.state;
    for (const name of this.controls) if (groupOf(name) === group) defaults[name] = { ...controls[name]! };
  }

  clearDefaults(group: CameraPresetType): void {
    for (const name of this.controls) if (groupOf(name) === group) delete this.state.defaults[name];
  }

  resetControls(group: CameraPresetType): void {
    Object.assign(
      this.state.controls,
      this.defaultsOf((name) => groupOf(name) === group),
    );
  }

  // Firmware

  /** A camera that is unplugged meanwhile stays in update mode, and takes new firmware there. */
  async install(file: string, progress: (percent: number) => void, switchMicrophone: boolean): Promise<void> {
    if (this.isInstalling)
      throw new Refusal('The camera is being updated already', enumAPIReturnCode.Download_AlreadyInProgress);
    const { link } = this;
    const isGone = () => this.link !== link;
    this.isInstalling = true;
    try {
      const version = await versionOfImage(file);
      this.state.isInUpdateMode = true;
      this.keep();
      for (let percent = 0; percent <= 100; percent += INSTALL_STEP_PERCENT) {
        if (isGone()) return;
        progress(percent);
        await this.clock.wait(INSTALL_STEP_MS);
      }
      if (isGone()) return;
      Object.assign(this.state, { firmware: version, isInUpdateMode: false });
      if (switchMicrophone) this.state.isMicrophoneOn = !this.state.isMicrophoneOn;
    } finally {
      this.isInstalling = false;
    }
  }

  private defaultsOf(isWanted: (name: ControlName) => boolean): ControlStates {
    const factory = factoryControls(this.model);
    const defaults = this.controls
      .filter(isWanted)
      .map((name) => [name, { ...(this.state.defaults[name] ?? factory[name]!) }]);
    return Object.fromEntries(defaults) as ControlStates;
  }
}

const hex = (id: number) => id.toString(16).padStart(4, '0');

const factoryControls = ({ controls }: CameraModel): ControlStates =>
  Object.fromEntries(
    Object.entries(controls).map(([name, { value, auto = false }]) => [name, { value, autoEnabled: auto }]),
  );

const factoryState = (model: CameraModel): CameraState => ({
  firmware: model.firmware,
  isInUpdateMode: false,
  isMicrophoneOn: model.microphone?.isOn ?? false,
  values: {},
  controls: factoryControls(model),
  defaults: {},
});
