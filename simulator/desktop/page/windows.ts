/*
 * Draws each window of the scene as a section with a title, a frame for its page, buttons and
 * edges to pull. Scenes come in through draw, which opens elements for new windows and updates the
 * known ones; what the person does goes out through act as a command with the window's id. A drag
 * is the exception to this circle: hold moves the window at once, scenes leave its place alone
 * meanwhile, and release reports the final box.
 */
import type { Box, Scene, WindowView } from '../scene';
import type { Report } from './desktop';
import { element, Keyed } from './element';
import { pressed, type FramePress } from './frame-events';
import { type Edge, edges, moved, resized } from './window-moves';

interface Shown {
  readonly box: HTMLElement;
  readonly frame: HTMLIFrameElement;
  readonly title: HTMLElement;
  readonly buttons: HTMLElement;
  /**
   * Replaced at each update, so handlers that read it through Shown see the present state, not
   * that of the opening.
   */
  view: WindowView;
  /**
   * The number of the load that the frame shows or is fetching, compared with the view's.
   */
  load: number;
  /** While the person moves or resizes the window, the page knows better than the service process. */
  held?: Box;
}

/** The application's windows, each with its page in a frame. */
export class WindowFrames {
  readonly box = element('main');
  private readonly windows: Keyed<WindowView, Shown>;
  private focused?: number;

  constructor(private readonly report: Report) {
    this.windows = new Keyed(
      this.box,
      (view: WindowView) => this.open(view),
      (shown: Shown, view: WindowView, depth: number) => this.update(shown, view, depth),
    );
  }

  draw({ windows }: Scene): void {
    this.windows.draw(windows);
    // Set only after the windows are drawn: update compares with the window that had the focus in
    // the scene before.
    this.focused = windows.find(({ focused }) => focused)?.id;
  }

  private open(view: WindowView): Shown {
    const frame = element('iframe', {
      name: view.name,
      allow: 'autoplay; camera; clipboard-read; clipboard-write; display-capture; fullscreen; microphone',
    });
    const title = element('header');
    const buttons = element('nav', { className: 'buttons' });
    const box = element('section', {}, title, frame, buttons);
    const shown: Shown = { box, frame, title, buttons, view, load: 0 };
    const focus = () => this.act(shown, 'focusWindow');
    box.addEventListener('pointerdown', focus);
    this.listenToPage(shown, focus);
    title.addEventListener('pointerdown', (event) => this.follow(shown, event, title, moved));
    title.addEventListener('dblclick', () => view.maximizable && this.act(shown, 'maximizeWindow'));
    box.append(...edges.map((edge) => this.edge(shown, edge)));
    return shown;
  }

  private update(shown: Shown, view: WindowView, depth: number): void {
    const { box, frame } = shown;
    // On the first update the kept view is the very one the window was opened with, so a
    // comparison would find no change; the missing buttons tell that it was never dressed.
    const lookChanged = !shown.buttons.childElementCount || !isSameLook(shown.view, view);
    shown.view = view;
    // Must come before the classes below, since dress overwrites className and would wipe out
    // 'hidden' and 'focused'.
    if (lookChanged) this.dress(shown);
    box.classList.toggle('hidden', !view.visible);
    box.classList.toggle('focused', view.focused);
    box.style.zIndex = String(depth + 1);
    if (!shown.held) place(box, view.bounds);
    // The number decides, not the address, so a reload of the same address also reaches the frame.
    if (view.address && shown.load !== view.load) {
      shown.load = view.load;
      frame.src = view.address;
    }
    // Only when the focus has moved here; doing it at each scene would take the keyboard from an
    // open menu, for example.
    if (view.focused && this.focused !== view.id) frame.contentWindow?.focus();
  }

  /** What changes seldom: colours, title and buttons. */
  private dress(shown: Shown): void {
    const { box, frame, title, buttons, view } = shown;
    box.className = `window ${view.frame}`;
    box.ariaLabel = frame.title = title.textContent = view.title;
    box.style.background = view.background;
    box.dataset.crashed = view.crashed ? 'The page of this window has crashed.' : '';
    box.toggleAttribute('data-resizable', view.resizable);
    buttons.style.cssText =
      view.frame === 'buttons'
        ? `height:${view.buttons.height}px;background:${view.buttons.background};color:${view.buttons.symbols}`
        : '';
    // Gives false for a button the window may not have; the filter below drops it.
    const button = (name: string, symbol: string, command: string, can: boolean) =>
      can &&
      element('button', {
        className: symbol,
        ariaLabel: name,
        title: name,
        onclick: () => this.act(shown, command),
      });
    buttons.replaceChildren(
      ...[
        button('Minimize', 'minimize', 'minimizeWindow', view.minimizable),
        button('Maximize', 'maximize', 'maximizeWindow', view.maximizable),
        button('Close', 'close', 'closeWindow', view.closable),
      ].filter((made) => made !== false),
    );
  }

  /** Presses inside the page reach the desktop through its frame, as does the drag of its own title bar. */
  private listenToPage(shown: Shown, focus: () => void): void {
    // The box at the press, kept for the whole drag because dx and dy are added to it anew at each
    // step. Undefined means that the press drags nothing.
    let start: Box | undefined;
    shown.frame.addEventListener(pressed, (event) => {
      const { step, drags, dx, dy } = (event as CustomEvent<FramePress>).detail;
      if (step === 'down') {
        focus();
        start = drags && shown.view.movable ? shown.view.bounds : undefined;
        return;
      }
      if (!start) return;
      this.hold(shown, moved(start, dx, dy));
      if (step === 'up') {
        start = undefined;
        this.release(shown);
      }
    });
  }

  private edge(shown: Shown, edge: Edge): HTMLElement {
    const strip = element('div', { className: `edge ${edge}` });
    // Reads the view at each step, so a minimum or ratio that changes during the pull counts at
    // once.
    const change = (start: Box, dx: number, dy: number) => resized(start, dx, dy, edge, shown.view);
    strip.addEventListener('pointerdown', (event) => this.follow(shown, event, strip, change));
    return strip;
  }

  private follow(
    shown: Shown,
    down: PointerEvent,
    handle: HTMLElement,
    change: (start: Box, dx: number, dy: number) => Box,
  ): void {
    const start = shown.view.bounds;
    // The controller itself serves as the listeners' options, because it has a signal property;
    // one abort removes both.
    const stop = new AbortController();
    // Without the capture, the moves would go to a page as soon as the pointer is over a frame,
    // and the drag would stall.
    handle.setPointerCapture(down.pointerId);
    const move = (event: PointerEvent) =>
      this.hold(shown, change(start, event.screenX - down.screenX, event.screenY - down.screenY));
    const end = () => {
      stop.abort();
      this.release(shown);
    };
    handle.addEventListener('pointermove', move, stop);
    // The capture ends on release and also when the browser cancels the pointer, so this one event
    // covers both.
    handle.addEventListener('lostpointercapture', end, stop);
  }

  private hold(shown: Shown, bounds: Box): void {
    shown.held = bounds;
    place(shown.box, bounds);
  }

  private release(shown: Shown): void {
    const { held } = shown;
    shown.held = undefined;
    // A press without a move has held nothing, so a plain click on the title places no window.
    if (!held) return;
    shown.view = { ...shown.view, bounds: held }; // the next move may begin before the answer
    this.act(shown, 'placeWindow', held);
  }

  private act({ view }: Shown, command: string, ...args: unknown[]): void {
    this.report('desktop', command, view.id, ...args);
  }
}

function place({ style }: HTMLElement, { x, y, width, height }: Box): void {
  style.transform = `translate(${x}px, ${y}px)`;
  style.width = `${width}px`;
  style.height = `${height}px`;
}

const isSameLook = (one: WindowView, other: WindowView): boolean => lookOf(one) === lookOf(other);

/**
 * Holds whatever dress reads from the view; a field used there but absent here would not be
 * redrawn when it changes. Bounds, focus and visibility are left out, as update sets them itself.
 */
const lookOf = (view: WindowView): string =>
  JSON.stringify([
    view.title,
    view.background,
    view.crashed,
    view.frame,
    view.buttons,
    view.minimizable,
    view.maximizable,
    view.closable,
    view.resizable,
  ]);
