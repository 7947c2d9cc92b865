/*
 * Passes the buttons for turning, zooming and presets on to the camera. Moving, going to a preset
 * and returning to the start first take over from the framing and then call the position; saving a
 * preset leaves the framing alone. Work that can fail runs through one helper, which logs the
 * error, shows a toast and returns whether it went well.
 */
import { ChangeDetectionStrategy, Component, DestroyRef, inject, input, signal } from '@angular/core';
import { enumPTZPreset } from '@shared/models';
import { ButtonComponent } from '../../controls/button/button.component';
import { IconComponent } from '../../controls/icon/icon.component';
import { LoggingService } from '../../window/logging.service';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';
import { ToastService } from '../../controls/toasts/toast.service';
import { type CameraFraming } from '../controller/camera-framing';
import { HoldDirective } from './hold.directive';
import { type Movement, standStill, turns, zoomIn, zoomOut } from './movements';
import { type PanTiltZoom } from './pan-tilt-zoom';

/** Turns the camera by hand, and keeps two positions. */
@Component({
  selector: 'camera-controller-ptz',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonComponent, HoldDirective, IconComponent, TooltipDirective],
  templateUrl: './camera-controller-ptz.component.html',
  styleUrl: './camera-controller-ptz.component.css',
})
export class CameraControllerPtzComponent {
  readonly framing = input.required<CameraFraming>();
  readonly position = input.required<PanTiltZoom>();

  private readonly toasts = inject(ToastService);
  private readonly log = inject(LoggingService);

  protected readonly turns = turns;
  protected readonly zoomIn = zoomIn;
  protected readonly zoomOut = zoomOut;
  /**
   * The literal types also give saveTo its parameter type.
   */
  protected readonly presets = [
    { slot: enumPTZPreset.PRESET1, icon: 'preset-1', name: 'Preset 1' },
    { slot: enumPTZPreset.PRESET2, icon: 'preset-2', name: 'Preset 2' },
  ] as const;
  protected readonly hasMoved = signal(false);
  protected readonly isSaving = signal(false);

  constructor() {
    // A held button that disappears gets no release, and the camera would turn on. If it already
    // stands still, no axis changes and nothing is sent.
    inject(DestroyRef).onDestroy(() => this.position().move(standStill));
  }

  protected move(movement: Partial<Movement>): void {
    this.takeOver();
    // Only the named axes change: a release of Right sends the pan to a stop while a held Up goes
    // on.
    this.position().move(movement);
  }

  protected async activate(preset: enumPTZPreset): Promise<void> {
    this.takeOver(preset);
    const isThere = await this.trying('An error occured', () => this.position().applyPreset(preset));
    // The preset was already announced to the framing, so a failure has to take that back.
    if (!isThere) this.framing().activePreset.set(enumPTZPreset.DEFAULTS);
  }

  protected async reset(): Promise<void> {
    this.takeOver();
    // Does nothing as long as no start position has been loaded.
    await this.trying('An error occured', () => this.position().returnToStart());
  }

  protected async saveTo({ name, slot }: (typeof this.presets)[number]): Promise<void> {
    this.isSaving.set(true);
    await this.trying('An error occured while saving', async () => {
      await this.position().storePreset(slot);
      // Inside the work, so that a failed store skips it and only the complaint appears.
      this.toasts.confirm(`Saved to ${name}`);
    });
    // The helper catches the failure, so the buttons are released either way.
    this.isSaving.set(false);
  }

  /** The camera hears it before it is told where to look. */
  private takeOver(preset?: enumPTZPreset): void {
    this.hasMoved.set(true);
    // Not awaited: hold is called first, but the movement doesn't wait for its answer. A failure
    // gets its own toast.
    void this.trying('An error occured', () => this.framing().hold(preset));
  }

  private async trying(complaint: string, work: () => Promise<void>): Promise<boolean> {
    try {
      await work();
      return true;
    } catch (error) {
      this.log.error('camera-controller-ptz.component', complaint, error);
      this.toasts.alert(complaint);
      return false;
    }
  }
}
