/*
 * Lists the image controls that the camera reports, each as a slider and, where it has one, with a
 * switch for automatic control. Moving a slider or a switch goes straight to the shared service,
 * whose updated records then redraw the list. A slider is locked while the pane saves or restores,
 * while it is unavailable and while the camera controls it automatically.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { type SliderData } from '@shared/models';
import { SliderComponent } from '../../controls/forms/slider.component';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';
import { CameraPaneComponent } from './camera-pane.component';
import { CameraSlidersService } from './camera-sliders.service';

/** How the camera's picture looks, by the controls that the camera has. */
@Component({
  selector: 'dashboard-image',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CameraPaneComponent, SliderComponent, TooltipDirective],
  template: `
    <app-camera-pane #pane [restore]="restore" [save]="save">
      @for (slider of camera.cameraControls(); track slider.control) {
        <app-slider
          [label]="slider.name"
          [tooltip]="slider.tooltip"
          [min]="slider.range.min"
          [max]="slider.range.max"
          [value]="slider.currentValue"
          [disabled]="pane.isBusy() || !slider.isAvailable || slider.autoEnabled"
          (onInput)="camera.setSliderValue(slider.control, +$event)"
        />
        @if (slider.hasAutoControl) {
          <label [appTooltip]="slider.autoControlTooltip" tooltipPlacement="bottom-left">
            Automatic {{ slider.name }}
            <input
              type="checkbox"
              role="switch"
              [name]="slider.control + '_auto'"
              [checked]="slider.autoEnabled"
              (change)="toggleAutomatic(slider)"
            />
          </label>
        }
      }
    </app-camera-pane>
  `,
  styles: `
    label {
      display: flex;
      align-items: center;
      justify-content: space-between;
    }
  `,
})
export class DashboardImageComponent {
  protected readonly camera = inject(CameraSlidersService);
  /**
   * An arrow function, because the pane receives it as a value and calls it later without this
   * component as `this`.
   */
  protected readonly restore = () => this.camera.restoreCameraControls();
  protected readonly save = () => this.camera.saveCameraControls();

  /**
   * The record still holds the state before the press, so its opposite is the wish: autoEnabled
   * false asks for true. The result needn't be awaited, as the service logs a failed request and
   * reads the sliders again.
   */
  protected toggleAutomatic(slider: SliderData): void {
    void this.camera.setSliderAutoValue(slider, !slider.autoEnabled);
  }
}
