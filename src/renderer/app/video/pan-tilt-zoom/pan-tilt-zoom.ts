import { signal } from '@angular/core';
import { type CameraArgument } from '@shared/contract';
import { videoSettingsMethod as Method } from '@shared/events';
import { CameraControl, type CameraState, type VideoSliderData, type enumPTZPreset } from '@shared/models';
import { latestOnly } from '../../window/channels/latest-only';
import { type CameraGuard } from '../camera-guard';
import { DraggedSliders } from '../dragged-sliders';
import { type Movement, standStill } from './movements';

type Sliders = readonly VideoSliderData[];

const { PAN, TILT, ZOOM } = CameraControl;

const SPEED = 1;
/** A camera that refuses to stop would turn on to its end. */
const STOP_TRIES = 5;
const STOP_PAUSE_MS = 100;
/** A tap is over at once, and still one small step. */
const STEP_MS = 120;

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

/** Where one camera looks, and how it is turned. */
export class PanTiltZoom {
  private readonly dragged = new DraggedSliders<VideoSliderData>({
    read: () => this.camera.read(Method.getPtzDataAsync),
    write: (sliders) => this.camera.write(Method.setPtzDataAsync, [...sliders]),
    onRefused: (error) => this.refused(error),
  });
  readonly sliders = this.dragged.all;
  /** By the user, on a slider. */
  readonly hasChanged = signal(false);
  private start: Sliders = [];

  private movement = standStill;
  /** The camera can't follow every wish, but it must hear the last: otherwise it would never stop. */
  private readonly turn = latestOnly<void>(() => {
    const { pan, tilt } = this.movement;
    const action = { panDirection: pan, panSpeed: SPEED, tiltDirection: tilt, tiltSpeed: SPEED };
    const isStop = pan === standStill.pan && tilt === standStill.tilt;
    return this.trying(this.steer(Method.setPanTiltRelativeActionAsync, action, isStop));
  });
  private readonly zoom = latestOnly<void>(() => {
    const { zoom: direction } = this.movement;
    const isStop = direction === standStill.zoom;
    return this.trying(this.steer(Method.setZoomRelativeActionAsync, { direction, speed: SPEED }, isStop));
  });

  constructor(
    private readonly camera: CameraGuard,
    private readonly onRefused: (error: unknown) => void,
  ) {}

  /** The camera can return to where it looks now. */
  async load(): Promise<void> {
    await this.dragged.load();
    this.start = this.sliders();
  }

  state(): Pick<CameraState, 'panTilt' | 'zoom'> {
    const valueOf = (control: CameraControl) =>
      this.sliders().find((slider) => slider.control === control)!.currentValue;
    return { panTilt: { pan: valueOf(PAN), tilt: valueOf(TILT) }, zoom: valueOf(ZOOM) };
  }

  setValue({ control }: VideoSliderData, currentValue: number): void {
    this.hasChanged.set(true);
    this.dragged.change(control, { currentValue });
    if (control === ZOOM) this.dragged.send(ZOOM);
    else this.dragged.send(PAN, TILT);
  }

  /** The axes that are not named go on as they are. */
  move(change: Partial<Movement>): void {
    const before = this.movement;
    this.movement = { ...before, ...change };
    if (before.zoom !== this.movement.zoom) void this.zoom();
    if (before.pan !== this.movement.pan || before.tilt !== this.movement.tilt) void this.turn();
  }

  async applyPreset(preset: enumPTZPreset): Promise<void> {
    await this.camera.write(Method.applyPTZPresetAsync, preset);
  }

  async storePreset(preset: enumPTZPreset): Promise<void> {
    await this.camera.write(Method.storePTZPresetAsync, preset);
  }

  async returnToStart(): Promise<void> {
    if (this.start.length > 0) await this.moveTo(this.start);
  }

  /** Whatever is still on its way. */
  async moveTo(sliders = this.sliders()): Promise<void> {
    this.sliders.set(sliders);
    await this.camera.write(Method.setPtzDataAsync, [...sliders]);
  }

  private async steer<M extends Method>(
    method: M,
    action: CameraArgument<M>,
    isStop: boolean,
  ): Promise<void> {
    if (isStop) return this.stop(method, action);
    await this.camera.keep({ isTurning: false }); // a window that closes lets go of no button
    await Promise.all([this.camera.write(method, action), pause(STEP_MS)]);
  }

  private async stop<M extends Method>(method: M, action: CameraArgument<M>): Promise<void> {
    for (let tries = STOP_TRIES; ; tries--) {
      try {
        return await this.camera.write(method, action);
      } catch (error) {
        if (tries === 1) throw error;
        await pause(STOP_PAUSE_MS);
      }
    }
  }

  private async trying(work: Promise<void>): Promise<void> {
    try {
      await work;
    } catch (error) {
      await this.refused(error);
    }
  }

  private async refused(error: unknown): Promise<void> {
    this.onRefused(error);
    await this.dragged.load().catch(() => undefined); // the refusal has been told already
  }
}
