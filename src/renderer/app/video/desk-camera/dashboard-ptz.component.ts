/*
 * Shows pan, tilt and zoom for the camera, in a fixed order and with labels of its own. The table
 * above the component is matched with the records that the service holds, and moving a slider goes
 * back to that service, whose change recomputes the list.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { CameraControl } from '@shared/models';
import { SliderComponent } from '../../controls/forms/slider.component';
import { CameraPaneComponent } from './camera-pane.component';
import { CameraSlidersService } from './camera-sliders.service';

/** A filled track tells how much there is of something; pan and tilt go to either side. */
const sliders = [
  { control: CameraControl.PAN, label: 'Pan', isAmount: false },
  { control: CameraControl.TILT, label: 'Tilt', isAmount: false },
  { control: CameraControl.ZOOM, label: 'Zoom', isAmount: true },
];

/** Where the camera looks. */
@Component({
  selector: 'dashboard-ptz',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CameraPaneComponent, SliderComponent],
  template: `
    <app-camera-pane [restore]="restore" [save]="save">
      @for (slider of sliders(); track slider.control) {
        <app-slider
          [label]="slider.label"
          [min]="slider.range.min"
          [max]="slider.range.max"
          [value]="slider.currentValue"
          [fill]="slider.isAmount"
          (onInput)="camera.setSliderValue(slider.control, +$event)"
        />
      }
    </app-camera-pane>
  `,
})
export class DashboardPtzComponent {
  protected readonly camera = inject(CameraSlidersService);
  /**
   * Arrow functions keep `this` when the pane calls them.
   */
  protected readonly restore = () => this.camera.restorePTZControls();
  protected readonly save = () => this.camera.savePTZControls();

  /** Not every camera has all three. */
  protected readonly sliders = computed(() =>
    sliders.flatMap((slider) => {
      // The table leads, so the order on screen doesn't depend on the camera's.
      const record = this.camera.ptzControls().find(({ control }) => control === slider.control);
      // An empty array makes flatMap leave the control out: a camera with zoom alone gets one
      // slider. The table's fields are spread last, so they win over equal names in the record.
      return record ? [{ ...record, ...slider }] : [];
    }),
  );
}
