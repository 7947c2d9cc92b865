import type { Gesture, WindowView } from '../scene';

interface Shown {
  readonly box: HTMLElement;
  readonly frame: HTMLIFrameElement;
  load: number;
}

/** The application's windows, each with its page in a frame. */
export class WindowFrames {
  private readonly shown = new Map<number, Shown>();

  constructor(
    private readonly desktop: HTMLElement,
    private readonly report: (...gesture: Gesture) => void,
  ) {}

  draw(views: readonly WindowView[]): void {
    for (const [id, { box }] of this.shown) {
      if (views.some((view) => view.id === id)) continue;
      box.remove();
      this.shown.delete(id);
    }
    views.forEach((view, depth) => this.drawWindow(view, depth));
  }

  private drawWindow(view: WindowView, depth: number): void {
    const shown = this.shown.get(view.id) ?? this.open(view);
    const { box, frame } = shown;
    const { x, y, width, height } = view.bounds;
    box.className = `window ${view.focused ? 'focused' : ''}`;
    box.style.cssText = `left:${x}px;top:${y}px;width:${width}px;height:${height}px;z-index:${depth + 1}`;
    box.style.visibility = view.visible ? 'visible' : 'hidden'; // not `display`: hidden pages have a layout too
    box.ariaLabel = frame.title = view.title;
    if (view.address && shown.load !== view.load) {
      shown.load = view.load;
      frame.src = view.address;
    }
  }

  private open(view: WindowView): Shown {
    const box = document.createElement('section');
    const frame = document.createElement('iframe');
    frame.name = view.name;
    box.addEventListener('pointerdown', () => this.report('focusWindow', view.id));
    frame.allow = 'camera; microphone; fullscreen; clipboard-read; clipboard-write; autoplay';
    box.append(frame);
    this.desktop.append(box);
    const shown = { box, frame, load: 0 };
    this.shown.set(view.id, shown);
    return shown;
  }
}
