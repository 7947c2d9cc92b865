/*
 * Keeps the image sliders and the HDR switch of one camera in signals and carries changes to the
 * camera. A move of a slider changes the signal first and then goes out through DraggedSliders,
 * which thins out the positions; apply bypasses that and writes everything. When the camera
 * refuses a drag, a switch or a factory reset, the caller is told and the values are read again,
 * so the page returns to what the camera has. The functions below the class turn sliders into the
 * camera's format and choose the factory values.
 */
import { computed, signal } from '@angular/core';
import { videoSettingsMethod as Method } from '@shared/events';
import {
  CameraControl,
  type CameraState,
  type ColorControlData,
  type ImageQualitySliderData,
  type SerializedDevice,
  enumColorControlPreset,
} from '@shared/models';
import { type CameraSettings } from '../camera-settings';
import { DraggedSliders } from '../dragged-sliders';

type Sliders = readonly ImageQualitySliderData[];

export interface ImageQualityOptions {
  /** Video bars have no HDR mode. */
  readonly hasHdr: boolean;
  /** In the HDR mode the camera chooses everything but the brightness. */
  readonly isHdrInCharge: boolean;
  /** The camera didn't take a change. */
  onRefused(error: unknown): void;
}

/** The image of one camera as it is now, and how it can be changed. A change shows at once. */
export class ImageQuality {
  /**
   * These are arrow functions so that the camera is looked up at the call, not while the fields
   * are being initialised.
   */
  private readonly dragged = new DraggedSliders<ImageQualitySliderData>({
    read: () => this.camera.read(Method.getImageSettingsDataAsync),
    write: (sliders) => this.write(sliders),
    onRefused: (error) => this.refused(error),
  });
  readonly sliders = this.dragged.all;
  readonly isHdrEnabled = signal(false);
  /** By the user. */
  readonly hasChanged = signal(false);
  readonly hasHdr: boolean;
  private readonly isHdrInCharge = computed(() => this.options.isHdrInCharge && this.isHdrEnabled());

  constructor(
    private readonly camera: CameraSettings,
    private readonly options: ImageQualityOptions,
  ) {
    this.hasHdr = options.hasHdr;
  }

  /** What the user is moving just now stays where it is. */
  async load(): Promise<void> {
    await this.dragged.load();
    // Asked only after the sliders have been read; if that reading fails, the HDR switch keeps its
    // value.
    if (this.hasHdr) this.isHdrEnabled.set(await this.camera.isOn(Method.isVideoHDREnabledAsync));
  }

  state(): Pick<CameraState, 'isHdrEnabled' | 'imageQuality'> {
    const imageQuality = colorsOf(this.sliders());
    // Without an HDR mode the field is left out altogether rather than given as false.
    return this.hasHdr ? { isHdrEnabled: this.isHdrEnabled(), imageQuality } : { imageQuality };
  }

  isLocked({ autoEnabled, control }: ImageQualitySliderData): boolean {
    // An automatic locks its own slider, even the brightness; the HDR mode locks the others
    // whatever their automatic says.
    return Boolean(autoEnabled) || (this.isHdrInCharge() && control !== CameraControl.BRIGHTNESS);
  }

  isAutomaticLocked(): boolean {
    return this.isHdrInCharge();
  }

  setValue({ control }: ImageQualitySliderData, currentValue: number): void {
    // The change must come before the send, because the write takes its values from the sliders.
    // The other way round, a move from 1 to 10 would send 1.
    this.change(control, { currentValue });
    this.dragged.send(control);
  }

  setAutomatic({ control }: ImageQualitySliderData, isAutomatic: boolean): void {
    this.change(control, { autoEnabled: isAutomatic ? 1 : 0 });
    this.dragged.send(control);
  }

  async switchHdr(isOn: boolean): Promise<void> {
    this.hasChanged.set(true);
    this.isHdrEnabled.set(isOn);
    // Without HDR it would go on with the values that it had chosen itself.
    const takesValues = !isOn && this.options.isHdrInCharge;
    // Switching off with HDR in charge goes through apply, which sends the switch, already false
    // here, and then the value of each slider. Otherwise the switch alone is enough.
    await this.trying(() =>
      takesValues ? this.apply() : this.camera.write(Method.videoHDREnableAsync, isOn),
    );
  }

  /** What is stored in the camera. */
  async restoreToDefault(): Promise<void> {
    await this.camera.write(Method.applyColorControlPresetAsync, enumColorControlPreset.PRESET1);
    // Set directly instead of through load, which would keep the position of a slider that is
    // still being moved. A failure here goes to the caller.
    this.sliders.set(await this.camera.read(Method.getImageSettingsDataAsync));
  }

  /** What the camera had when it left the factory. */
  async resetToFactory(device: KindOfCamera): Promise<void> {
    this.hasChanged.set(true);
    const values = getFactoryDefaultSliderData(device);
    // A control without a factory value keeps its current one, and a slider that has an automatic
    // gets it switched on.
    const sliders = this.sliders().map((slider) => ({
      ...slider,
      currentValue: values[slider.control] ?? slider.currentValue,
      autoEnabled: slider.hasAutoControl ? 1 : 0,
    }));
    await this.trying(() => this.apply(sliders, false));
  }

  /** Makes the camera show all of it, whatever is still on its way. */
  async apply(sliders = this.sliders(), isHdrEnabled = this.isHdrEnabled()): Promise<void> {
    // Both signals are set before the first await. A drag that is still waiting then sends these
    // values instead of its old ones.
    this.sliders.set(sliders);
    this.isHdrEnabled.set(isHdrEnabled);
    // The mode goes first, since in HDR the camera chooses most values itself. If this write
    // fails, the values are not sent.
    if (this.hasHdr) await this.camera.write(Method.videoHDREnableAsync, isHdrEnabled);
    await this.write(sliders);
  }

  private write(sliders: Sliders): Promise<void> {
    // A drag passes only the sliders it moved, giving for example { brightness: 10 }; apply passes
    // them all.
    return this.camera.write(Method.setImageSettingsDataAsync, colorsOf(sliders));
  }

  private async trying(work: () => Promise<void>): Promise<void> {
    try {
      await work();
    } catch (error) {
      await this.refused(error);
    }
  }

  /**
   * Ends normally even if the reload fails, so callers can go on after a refusal.
   */
  private async refused(error: unknown): Promise<void> {
    this.options.onRefused(error);
    await this.load().catch(() => undefined); // the refusal has been told already
  }

  private change(control: CameraControl, fields: Partial<ImageQualitySliderData>): void {
    this.hasChanged.set(true);
    this.dragged.change(control, fields);
  }
}

/**
 * White balance is missing because it is sent as a value together with its automatic, not as a
 * plain number.
 */
const levels = {
  [CameraControl.BRIGHTNESS]: 'brightness',
  [CameraControl.CONTRAST]: 'contrast',
  [CameraControl.SATURATION]: 'saturation',
  [CameraControl.SHARPNESS]: 'sharpness',
} as const;

export function colorsOf(sliders: Sliders): ColorControlData {
  const colors: ColorControlData = {};
  // A control that is neither white balance nor in the levels is left out. For the levels just the
  // number goes out, without the automatic.
  for (const { autoEnabled, control, currentValue } of sliders)
    if (control === CameraControl.WHITEBALANCE)
      colors.whiteBalance = { value: currentValue, autoWB: Number(autoEnabled) };
    else if (control in levels) colors[levels[control as keyof typeof levels]] = currentValue;
  return colors;
}

type KindOfCamera = Pick<SerializedDevice, 'isDeviceVidora50' | 'isAndroidVideoBar'>;
type Values = Partial<Record<CameraControl, number>>;

const { BRIGHTNESS, CONTRAST, SATURATION, SHARPNESS, WHITEBALANCE } = CameraControl;
const camera: Values = {
  [BRIGHTNESS]: 127,
  [CONTRAST]: 140,
  [SATURATION]: 143,
  [SHARPNESS]: 145,
  [WHITEBALANCE]: 5000,
};
/**
 * The later key wins, so the contrast is 150 instead of 140 and the rest stays the same.
 */
const vidora50: Values = { ...camera, [CONTRAST]: 150 };
/**
 * On a scale of its own: the contrast is 4 here and 140 above, so the tables can't stand in for
 * each other.
 */
const videoBar: Values = {
  [BRIGHTNESS]: 2,
  [CONTRAST]: 4,
  [SATURATION]: 5,
  [SHARPNESS]: 1,
  [WHITEBALANCE]: 5000,
};

export function getFactoryDefaultSliderData({ isAndroidVideoBar, isDeviceVidora50 }: KindOfCamera): Values {
  // Asked first, so a video bar gets its own table whatever the other flag says.
  if (isAndroidVideoBar) return videoBar;
  return isDeviceVidora50 ? vidora50 : camera;
}
