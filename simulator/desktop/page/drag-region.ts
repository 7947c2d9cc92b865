/*
 * Watches the pointer inside a window's page and raises its steps as events on the frame element
 * outside, where the desktop can hear them. Each press is told; moves and releases follow just for
 * a drag, which `start` marks as running.
 */
import { type FramePress, pressed } from './frame-events';

/** Tells the desktop when the page is pressed, and lets a page without a native frame be moved by its title bar. */
export function reportPresses(frame: Element): void {
  let start: PointerEvent | undefined;
  const tell = (step: FramePress['step'], event: PointerEvent, drags: boolean) => {
    // Distances are taken on the screen, since the page moves along with its window: pressed at
    // 100 and now at 130 gives a `dx` of 30. A press that starts no drag gives 0.
    const { screenX = event.screenX, screenY = event.screenY } = start ?? {};
    const detail: FramePress = {
      step,
      drags,
      x: event.clientX,
      y: event.clientY,
      dx: event.screenX - screenX,
      dy: event.screenY - screenY,
    };
    frame.dispatchEvent(new CustomEvent(pressed, { detail }));
  };
  // Capturing on the window hears the pointer even where the page stops the event further down.
  const passive = { capture: true, passive: true };
  window.addEventListener(
    'pointerdown',
    (event) => {
      const drags = event.button === 0 && isDragRegion(event.target);
      start = drags ? event : undefined;
      tell('down', event, drags);
    },
    passive,
  );
  window.addEventListener('pointermove', (event) => start && tell('move', event, true), passive);
  for (const end of ['pointerup', 'pointercancel'] as const) {
    window.addEventListener(
      end,
      (event) => {
        if (start) tell('up', event, true);
        start = undefined;
      },
      passive,
    );
  }
}

/** The nearest element that says something about dragging decides. */
function isDragRegion(target: EventTarget | null): boolean {
  // A button marked `no-drag` in a `drag` title bar yields false, while an unmarked label beside
  // it climbs up to the bar and yields true.
  for (let element = target as Element | null; element instanceof Element; element = element.parentElement) {
    const region = getComputedStyle(element).getPropertyValue('-webkit-app-region');
    if (region === 'drag') return true;
    if (region === 'no-drag') return false;
  }
  return false;
}
