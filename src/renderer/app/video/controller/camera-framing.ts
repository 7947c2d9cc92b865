import { computed, signal } from '@angular/core';
import { enumPTZPreset, enumVideoMode } from '@shared/models';
import { type DevicesService } from '../../devices/devices.service';

type Camera = Pick<
  DevicesService,
  | 'getVideoModeAsync'
  | 'setVideoModeAsync'
  | 'getPictureInPictureAsync'
  | 'setPictureInPictureAsync'
  | 'checkIsBackgroundBlurEnabled'
>;

/**
 * What decides where the camera looks: itself, a stored position, or the user. Picture-in-picture needs a picture that
 * stays where it is, so it and the camera's own framing end each other.
 */
export class CameraFraming {
  /** Unknown until the camera has told it. */
  readonly mode = signal<enumVideoMode | undefined>(undefined);
  readonly isManual = computed(() => this.mode() === enumVideoMode.FULL_SCREEN);
  readonly activePreset = signal(enumPTZPreset.DEFAULTS);
  readonly isPipEnabled = signal(false);
  /** By a background effect. */
  readonly isPipLocked = signal(false);

  constructor(
    private readonly camera: Camera,
    private readonly deviceId: string,
  ) {}

  async load(hasPip: boolean): Promise<void> {
    this.mode.set(await this.camera.getVideoModeAsync(this.deviceId));
    if (!hasPip) return;
    this.isPipEnabled.set(await this.camera.getPictureInPictureAsync(this.deviceId).catch(() => false));
    this.isPipLocked.set(await this.camera.checkIsBackgroundBlurEnabled(this.deviceId));
  }

  async chooseMode(mode: enumVideoMode): Promise<void> {
    await this.camera.setVideoModeAsync(this.deviceId, mode);
    this.mode.set(mode);
    this.activePreset.set(enumPTZPreset.DEFAULTS);
    if (!this.isManual() && this.isPipEnabled() && !this.isPipLocked()) await this.setPip(false);
  }

  async switchPip(isOn: boolean): Promise<void> {
    if (this.isPipLocked()) return;
    await this.setPip(isOn);
    if (isOn) await this.hold(this.activePreset());
  }

  /** The camera stays where it is put. */
  async hold(preset = enumPTZPreset.DEFAULTS): Promise<void> {
    this.activePreset.set(preset);
    if (this.isManual()) return;
    const before = this.mode();
    this.mode.set(enumVideoMode.FULL_SCREEN);
    try {
      await this.camera.setVideoModeAsync(this.deviceId, enumVideoMode.FULL_SCREEN);
    } catch (error) {
      this.mode.set(before);
      throw error;
    }
  }

  private async setPip(isOn: boolean): Promise<void> {
    await this.camera.setPictureInPictureAsync(this.deviceId, isOn);
    this.isPipEnabled.set(isOn);
  }
}
