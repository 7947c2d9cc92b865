/*
 * Lets the user edit the stored image of a camera while the camera shows it live. The component
 * hands itself to the camera editor as the edit: begin keeps the present state and then brings up
 * the stored preset, and save writes what is on the page back into it. In between, the controls
 * work directly on the shared ImageQuality, whose hasChanged tells the editor whether there is
 * something to save. Reset only changes the image; storing it still takes a save.
 */
import { ChangeDetectionStrategy, Component, DestroyRef, inject, signal } from '@angular/core';
import { videoSettingsMethod as Method } from '@shared/events';
import { enumColorControlPreset } from '@shared/models';
import { ButtonComponent } from '../../controls/button/button.component';
import { IpcWrapperService } from '../../window/channels/ipc-wrapper.service';
import { OpenSettings } from '../../devices/settings/dialogs/setting-dialogs';
import { ToastService } from '../../controls/toasts/toast.service';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';
import { CameraEditorComponent, type CameraEdit } from '../camera-editor.component';
import { CameraGuard } from '../camera-guard';
import { ImageQuality } from './image-quality';
import { ImageQualityControlsComponent } from './image-quality-controls.component';

/** Edits the image with which the camera wakes up. */
@Component({
  selector: 'app-image-settings',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonComponent, CameraEditorComponent, ImageQualityControlsComponent, TooltipDirective],
  template: `
    <app-camera-editor
      #editor
      name="Image Quality Settings"
      [edit]="this"
      [hasChanges]="quality.hasChanged()"
    >
      <app-image-quality-controls [quality]="quality" />
      <button
        slot="actions"
        type="button"
        appButton="quiet"
        appTooltip="All image quality settings will be reset to their default values."
        [disabled]="isResetting() || !editor.isEditing()"
        (click)="reset()"
      >
        Reset
      </button>
    </app-camera-editor>
  `,
  styles: `
    /* Its text begins where those above do. */
    [slot='actions'] {
      margin: 0 auto 0 calc(-1 * var(--space-4));
    }
  `,
})
export class ImageSettingsComponent implements CameraEdit {
  /**
   * Must stay above the camera and the quality: fields are initialised in order, and both read it.
   */
  private readonly device = inject(OpenSettings).device();
  readonly camera = new CameraGuard(inject(IpcWrapperService), this.device.deviceId, inject(DestroyRef));
  private readonly toasts = inject(ToastService);

  protected readonly quality = new ImageQuality(this.camera, {
    hasHdr: !this.device.isAndroidVideoBar,
    isHdrInCharge: true,
    onRefused: () => this.toasts.alert('An error occured'),
  });
  protected readonly isResetting = signal(false);

  async begin(): Promise<void> {
    const { camera, quality } = this;
    await camera.whenFree();
    await quality.load();
    // Comes after the load, so that the state is what the camera has, and before the next line
    // overwrites it.
    await camera.keep(quality.state());
    await quality.restoreToDefault();
    if (!quality.hasHdr) return;
    const isHdrDefault = await camera.isOn(Method.isDefaultVideoHDREnabledAsync);
    await camera.write(Method.videoHDREnableAsync, isHdrDefault);
    // Set only once the camera has taken it, and directly, so that it doesn't count as a change by
    // the user.
    quality.isHdrEnabled.set(isHdrDefault);
  }

  async save(): Promise<void> {
    const { camera, quality } = this;
    // Sends everything on the page first, because the preset is stored from what the camera has,
    // and a drag may still be on its way.
    await quality.apply();
    // The HDR default is stored by a call of its own, apart from the preset.
    if (quality.hasHdr) await camera.write(Method.defaultVideoHDREnableAsync, quality.isHdrEnabled());
    await camera.write(Method.storeColorControlPresetAsync, enumColorControlPreset.PRESET1);
    await camera.saved(quality.state());
  }

  protected async reset(): Promise<void> {
    this.isResetting.set(true);
    await this.quality.resetToFactory(this.device);
    // Reached after a refusal too, since resetToFactory reports that itself instead of failing.
    this.isResetting.set(false);
  }
}
