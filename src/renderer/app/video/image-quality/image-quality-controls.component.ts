/*
 * Draws the controls of the ImageQuality that it is given and keeps no values of its own. What is
 * shown comes from that object's signals, and each input goes back to it through setValue,
 * setAutomatic or switchHdr, which change the signals and so the page. A change replaces the
 * slider object, so the rows are tracked by control: the element under the user's finger stays the
 * same during a drag. The automatic switches are disabled by the HDR mode alone, the sliders also
 * by their own automatic.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { SliderComponent } from '../../controls/forms/slider.component';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';
import { labelOf } from '../control-label';
import { type ImageQuality } from './image-quality';

/** The sliders and switches for the image of a camera. */
@Component({
  selector: 'app-image-quality-controls',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [SliderComponent, TooltipDirective],
  template: `
    @let quality = this.quality();
    @for (slider of quality.sliders(); track slider.control) {
      @if (slider.hasLumaraHdrAttached && quality.hasHdr) {
        <label
          appTooltip="Lumara HDR automatically optimizes the video under any lighting conditions to improve the real-time video experience."
          tooltipPlacement="bottom-left"
        >
          Lumara HDR
          <input
            type="checkbox"
            role="switch"
            [checked]="quality.isHdrEnabled()"
            (change)="quality.switchHdr(!quality.isHdrEnabled())"
          />
        </label>
      }
      @if (slider.hasAutoControl) {
        <label [appTooltip]="slider.autoControlTooltip" tooltipPlacement="bottom-left">
          Automatic {{ slider.name.toLowerCase() }}
          <input
            type="checkbox"
            role="switch"
            [checked]="!!slider.autoEnabled"
            [disabled]="quality.isAutomaticLocked()"
            (change)="quality.setAutomatic(slider, !slider.autoEnabled)"
          />
        </label>
      }
      <app-slider
        [label]="labelOf(slider)"
        [tooltip]="slider.tooltip"
        [min]="slider.range.min"
        [max]="slider.range.max"
        [step]="slider.range.stepSize"
        [value]="slider.currentValue"
        [disabled]="quality.isLocked(slider)"
        (onInput)="quality.setValue(slider, +$event)"
      />
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--space-2);
    }

    label {
      display: flex;
      align-items: center;
      justify-content: space-between;
      min-height: 2rem;
    }
  `,
})
export class ImageQualityControlsComponent {
  /**
   * The template reads this object's signals, and under OnPush that is what redraws the rows
   * although the input itself stays the same object.
   */
  readonly quality = input.required<ImageQuality>();

  /**
   * A template reaches only members of its component, so the imported function needs a field.
   */
  protected readonly labelOf = labelOf;
}
