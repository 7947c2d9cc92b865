/*
 * Lays the corners, the outline and the lens overlaps of a marked whiteboard over the camera's
 * picture, and lets the pointer or the arrow keys move a corner. Both ways end in `move` of the
 * selection, with an index into its `points()` and a place in picture pixels. A drag runs through
 * `grasp`, `drag` and `release`, which share `grip`; the computed values turn the selection back
 * into what is drawn.
 */
import { ChangeDetectionStrategy, Component, ElementRef, computed, inject, input } from '@angular/core';
import { type Point } from '@shared/models';
import { type BoardSelection, picture } from './board-selection';

/** How far an arrow key moves a corner, in pixels of the camera's picture. */
const STEP = 10;
const steps: Record<string, Point> = {
  ArrowLeft: { x: -STEP, y: 0 },
  ArrowRight: { x: STEP, y: 0 },
  ArrowUp: { x: 0, y: -STEP },
  ArrowDown: { x: 0, y: STEP },
};

const names = {
  topLeft: 'Top left corner',
  topRight: 'Top right corner',
  bottomRight: 'Bottom right corner',
  bottomLeft: 'Bottom left corner',
};

/** Lies over a camera's picture, and marks the whiteboard in it. */
@Component({
  selector: 'app-whiteboard-selector',
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './whiteboard-selector.component.html',
  styleUrl: './whiteboard-selector.component.css',
  host: { '[class.invalid]': '!selection().isShapeValid() || !selection().isLensValid()' },
})
export class WhiteboardSelectorComponent {
  readonly selection = input.required<BoardSelection>();

  private readonly area = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /** From the pointer to the middle of the corner that it holds. */
  private grip?: Point;

  protected readonly picture = picture;
  protected readonly corners = computed(() => {
    const { points, position } = this.selection();
    // Corners are matched by identity, so `points()` must hold the very objects that `position()`
    // holds; equal copies would find no name.
    const named = Object.entries(position()) as [keyof typeof names, Point][];
    // Percentages of the picture fit any displayed size: a point at half the picture's width gets
    // 50.
    return points().map((point) => ({
      name: names[named.find(([, corner]) => corner === point)![0]],
      left: (100 * point.x) / picture.width,
      top: (100 * point.y) / picture.height,
    }));
  });
  protected readonly outline = computed(() => {
    const { topLeft, topRight, bottomRight, bottomLeft } = this.selection().position();
    return `M${[topLeft, topRight, bottomRight, bottomLeft].map(({ x, y }) => `${x} ${y}`).join('L')}Z`;
  });
  protected readonly overlaps = computed(() => {
    const { lenses } = this.selection();
    // `index` counts from the second lens, so `lenses[index]` is the one before it. Lenses from 0
    // to 100 and from 80 to 200 give a strip at 80 that is 20 wide.
    return lenses.slice(1).map(({ start }, index) => ({ start, width: lenses[index].end - start }));
  });

  protected grasp(event: PointerEvent, index: number): void {
    const pointer = this.placeOf(event);
    const { x, y } = this.selection().points()[index];
    // Without this offset the corner would jump to the pointer. Grasped at 195, a corner at 200
    // keeps 5, so a pointer at 215 puts it at 220.
    this.grip = { x: x - pointer.x, y: y - pointer.y };
    // The corner goes on getting the pointer's events when a quick drag leaves it behind.
    (event.target as HTMLElement).setPointerCapture(event.pointerId);
  }

  protected drag(event: PointerEvent, index: number): void {
    if (!this.grip) return;
    const { x, y } = this.placeOf(event);
    this.selection().move(index, { x: x + this.grip.x, y: y + this.grip.y });
  }

  protected release(): void {
    this.grip = undefined;
  }

  protected nudge(event: KeyboardEvent, index: number): void {
    const step = steps[event.key];
    // Other keys leave before `preventDefault`, so that Tab, for one, still works.
    if (!step) return;
    event.preventDefault(); // the page would scroll
    const { x, y } = this.selection().points()[index];
    this.selection().move(index, { x: x + step.x, y: y + step.y });
  }

  private placeOf({ clientX, clientY }: PointerEvent): Point {
    // Measured at each event, as the area can move or change size. In an area half as wide as the
    // picture, 50 px from the left edge become 100.
    const { height, left, top, width } = this.area.getBoundingClientRect();
    return {
      x: ((clientX - left) * picture.width) / width,
      y: ((clientY - top) * picture.height) / height,
    };
  }
}
