import { signal } from '@angular/core';
import { type CameraControl } from '@shared/models';
import { latestOnly } from '../window/channels/latest-only';

interface Camera<Slider> {
  read(): Promise<readonly Slider[]>;
  /** Fails when the camera refuses. */
  write(changed: readonly Slider[]): Promise<unknown>;
  onRefused(error: unknown): Promise<unknown>;
}

/**
 * The sliders of one camera. A change shows at once; while a slider is dragged the camera gets as many of its positions
 * as it can follow, and always the last.
 */
export class DraggedSliders<Slider extends { readonly control: CameraControl }> {
  readonly all = signal<readonly Slider[]>([]);
  private readonly senders = new Map<CameraControl, (move: number) => Promise<void>>();
  private moves = 0;
  /** The latest move of each slider, until the camera has answered. */
  private readonly moving = new Map<CameraControl, number>();
  private readonly followers = new Map<CameraControl, Promise<void>>();

  constructor(private readonly camera: Camera<Slider>) {}

  /** What the user is moving just now stays where it is. */
  async load(): Promise<void> {
    const before = this.all();
    const found = await this.camera.read();
    const moved = this.all().filter((slider) => this.moving.has(slider.control) || !before.includes(slider));
    this.all.set(found.map((slider) => moved.find(({ control }) => control === slider.control) ?? slider));
  }

  change(control: CameraControl, fields: Partial<Slider>): void {
    this.all.update((sliders) =>
      sliders.map((slider) => (slider.control === control ? { ...slider, ...fields } : slider)),
    );
  }

  /** The camera takes them together. */
  send(...controls: CameraControl[]): void {
    const [first] = controls;
    const move = ++this.moves;
    for (const control of controls) this.moving.set(control, move);
    if (!this.senders.has(first))
      this.senders.set(
        first,
        latestOnly((latest) => this.write(controls, latest)),
      );
    this.followers.set(first, this.senders.get(first)!(move));
  }

  /** Done when the camera has the last position of each slider: that is what it saves. */
  async followed(): Promise<void> {
    await Promise.all(this.followers.values());
  }

  private async write(controls: readonly CameraControl[], move: number): Promise<void> {
    const changed = this.all().filter(({ control }) => controls.includes(control));
    const [refusal] = await Promise.allSettled([this.camera.write(changed)]);
    for (const control of controls) if (this.moving.get(control) === move) this.moving.delete(control);
    if (refusal.status === 'rejected') await this.camera.onRefused(refusal.reason);
  }
}
