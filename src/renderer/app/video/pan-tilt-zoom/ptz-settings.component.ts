/*
 * Edits a stored camera position by moving the camera itself. The component is the edit of the
 * camera editor: begin keeps the present position and video mode, goes to the preset and loads the
 * sliders from there, and save sends the sliders and stores the position. Slider moves go through
 * PanTiltZoom to the camera at once. Meanwhile the preview windows of this device are hidden, and
 * they come back when the component is destroyed or the window closes.
 */
import { ChangeDetectionStrategy, Component, DestroyRef, inject } from '@angular/core';
import { CameraControl, EditButtonTypes, WindowType, enumPTZPreset, enumVideoMode } from '@shared/models';
import { IpcWrapperService } from '../../window/channels/ipc-wrapper.service';
import { DevicesService } from '../../devices/devices.service';
import { OpenSettings } from '../../devices/settings/dialogs/setting-dialogs';
import { SliderComponent } from '../../controls/forms/slider.component';
import { ToastService } from '../../controls/toasts/toast.service';
import { LoggingService } from '../../window/logging.service';
import { WindowService } from '../../window/window.service';
import { CameraEditorComponent, type CameraEdit } from '../camera-editor.component';
import { CameraGuard } from '../camera-guard';
import { labelOf } from '../control-label';
import { PanTiltZoom } from './pan-tilt-zoom';

/** Edits one of the positions that the camera has stored. */
@Component({
  selector: 'ptz-settings',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CameraEditorComponent, SliderComponent],
  template: `
    <app-camera-editor [name]="preset.name" [edit]="this" [hasChanges]="position.hasChanged()">
      @for (slider of position.sliders(); track slider.control) {
        <app-slider
          [label]="labelOf(slider)"
          [tooltip]="slider.tooltip"
          [min]="slider.range.min"
          [max]="slider.range.max"
          [step]="slider.range.stepSize"
          [value]="slider.currentValue"
          [fill]="slider.control === CameraControl.ZOOM"
          (onInput)="position.setValue(slider, +$event)"
        />
      }
    </app-camera-editor>
  `,
})
export class PtzSettingsComponent implements CameraEdit {
  private readonly settings = inject(OpenSettings);
  private readonly windows = inject(WindowService);
  private readonly devices = inject(DevicesService);
  private readonly toasts = inject(ToastService);
  private readonly log = inject(LoggingService);
  /**
   * Must come before the preview filter, the camera and the position, which depend on it directly
   * or through each other.
   */
  private readonly device = this.settings.device();

  protected readonly CameraControl = CameraControl;
  protected readonly labelOf = labelOf;
  /**
   * Read once, at creation. Any dialog other than that of the first preset edits the second.
   */
  protected readonly preset =
    this.settings.dialog() === EditButtonTypes.PTZPreset1
      ? { slot: enumPTZPreset.PRESET1, name: 'Preset 1 Pan, Tilt & Zoom Settings' }
      : { slot: enumPTZPreset.PRESET2, name: 'Preset 2 Pan, Tilt & Zoom Settings' };
  /** They stay on top of all windows, the sliders included. */
  private readonly previewWindows = {
    types: [WindowType.PreviewPopout],
    payloadMatch: [{ deviceId: this.device.deviceId }],
  };
  readonly camera = new CameraGuard(inject(IpcWrapperService), this.device.deviceId, inject(DestroyRef));
  protected readonly position = new PanTiltZoom(this.camera, () => this.toasts.alert('An error occured'));

  constructor() {
    void this.windows.hideWindows(this.previewWindows);
    // A window that closes destroys no component.
    const forget = this.windows.addCloseListener(async () => {
      // Awaited, so the listener answers only after the previews have been shown again.
      await this.showPreviewWindows();
      return true;
    });
    inject(DestroyRef).onDestroy(() => {
      // The listener goes with the component; left in place, it would show the previews again on a
      // later close.
      forget();
      void this.showPreviewWindows();
    });
  }

  async begin(): Promise<void> {
    const { camera, devices, position } = this;
    const { deviceId, isAndroidVideoBar } = this.device;
    await camera.whenFree();
    await position.load();
    // The state looks up the pan, tilt and zoom sliders and needs them to be there, so the first
    // load has to be done.
    await camera.keep(position.state());
    // A camera that frames the room by itself would not stay there.
    if (!isAndroidVideoBar) {
      // Kept before the next line changes it, otherwise full screen would be kept as the mode to
      // go back to.
      await camera.keep({ videoMode: await devices.getVideoModeAsync(deviceId) });
      await camera.change(() => devices.setVideoModeAsync(deviceId, enumVideoMode.FULL_SCREEN));
    }
    try {
      // Caught here rather than passed on, so that a failed preset doesn't end the editing.
      await position.applyPreset(this.preset.slot);
    } catch (error) {
      // The user goes on from where the camera looks.
      this.log.error('ptz-settings.component', 'The camera did not go to its preset', error);
      this.toasts.alert('An error occured');
    }
    // The first load showed the position before the preset. This one brings the sliders, and the
    // start to return to, to where the camera is now.
    await position.load();
  }

  async save(): Promise<void> {
    // The preset is stored from where the camera looks, so the last slider positions must arrive
    // first, even those a drag has not sent yet. If this fails, nothing is stored.
    await this.position.moveTo();
    await this.position.storePreset(this.preset.slot);
  }

  /** The last to be shown takes the focus from the page that the user is working on. */
  private async showPreviewWindows(): Promise<void> {
    // Asked before the previews are shown, because afterwards the focus may already be with one of
    // them.
    const isInUse = document.hasFocus();
    await this.windows.showWindows(this.previewWindows);
    // Takes the focus back only if this window had it; a user who works elsewhere is not
    // interrupted.
    if (isInUse) this.windows.showWindow();
  }
}
