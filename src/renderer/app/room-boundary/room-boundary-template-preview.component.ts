import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { UnitConversionPipe } from '../controls/forms/unit-conversion.pipe';
import { limits } from './lengths';
import { MeasurementUnitService } from './measurement-unit.service';
import { shortDate } from './short-date';

/** The smallest room is so large on the floor, in pixels, and each further metre adds so much. */
const minimumSize = 100;
const equivalentOfOneMeterInPixels = 15;

/** A drawing of a space: its floor, the camera at the front, somebody inside and somebody outside. */
@Component({
  selector: 'app-room-boundary-template-preview',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [UnitConversionPipe],
  template: `
    @if (width() && depth()) {
      <p class="date">Date: {{ day() }}</p>
      <img class="outside" src="assets/images/room-boundary/room_boundary_outside_image.svg" alt="" />
      <div class="room">
        <div class="floor" [style.width.px]="sizeOf(width())" [style.--depth.px]="sizeOf(depth())"></div>
        <img class="inside" src="assets/images/room-boundary/room_boundary_inside_image.svg" alt="" />
      </div>
      <span class="depth">{{ depth() | unitConversion: unit() : true }}</span>
      <span class="width">{{ width() | unitConversion: unit() : true }}</span>
      <img class="camera" src="assets/images/room-boundary/room_boundary_camera_image.svg" alt="" />
    } @else {
      <img class="none" src="assets/images/room-boundary/no-template.png" alt="" />
    }
  `,
  styleUrl: './room-boundary-template-preview.component.css',
  host: { 'data-tone': 'dark' },
})
export class RoomBoundaryTemplatePreviewComponent {
  readonly date = input<Date | string>();
  /** In metres. */
  readonly width = input<number | null>();
  readonly depth = input<number | null>();

  protected readonly unit = inject(MeasurementUnitService).short;
  /** A file may bring any text. */
  protected readonly day = computed(() => shortDate(new Date(this.date() ?? '')));

  protected sizeOf(metres = 0 as number | null | undefined): number {
    return Math.floor(((metres ?? 0) - limits.width.min) * equivalentOfOneMeterInPixels + minimumSize);
  }
}
