/*
 * Draws the bottom bar from each scene and turns presses on it into reports. Open windows and tray
 * icons are kept by id in two `Keyed` lists, so an element lives on while its contents are
 * rewritten. Places of tray icons are measured after a draw and whenever the corner or the browser
 * window changes size, since either can shift them.
 */
import type { Scene, TrayView, WindowView } from '../scene';
import type { Report } from './desktop';
import type { Drawer } from './drawer';
import { element, Keyed } from './element';
import type { Notices } from './notices';

interface TrayIcon {
  readonly box: HTMLButtonElement;
  readonly picture: HTMLImageElement;
}

/** The slim bar at the bottom: open windows, tray icons and the clock. */
export class Bar {
  readonly box: HTMLElement;
  private readonly windows: Keyed<WindowView, { box: HTMLButtonElement }>;
  private readonly trays: Keyed<TrayView, TrayIcon>;
  private readonly clock: HTMLButtonElement;
  private readonly corner = element('div', { className: 'corner' });

  constructor(
    private readonly report: Report,
    drawer: Drawer,
    notices: Notices,
  ) {
    const list = element('div', { className: 'open-windows' });
    this.clock = element('button', { className: 'clock', onclick: () => notices.toggle() });
    const icons = element('div', { className: 'trays' });
    this.corner.append(icons, this.clock);
    this.box = element('footer', { className: 'bar' }, drawer.button, list, this.corner);
    // The update functions are arrow fields, which are set before this body runs, so they can be
    // passed on without losing `this`.
    this.windows = new Keyed(list, () => ({ box: element('button') }), this.updateWindow);
    this.trays = new Keyed(icons, (view) => this.makeTray(view), this.updateTray);
    this.showTime();
    new ResizeObserver(() => this.measure()).observe(this.corner);
    window.addEventListener('resize', () => this.measure());
  }

  draw({ windows, trays, notices }: Scene): void {
    // A minimized window keeps its button, or it could not be brought back from here; one that is
    // hidden without being minimized has none.
    this.windows.draw(windows.filter((view) => view.onTaskbar && (view.visible || view.minimized)));
    this.trays.draw(trays);
    this.clock.title = notices.length ? `${notices.length} notifications` : 'No notifications';
    this.clock.classList.toggle('news', notices.length > 0);
    this.measure();
  }

  private readonly updateWindow = ({ box }: { box: HTMLButtonElement }, view: WindowView): void => {
    box.textContent = view.title;
    box.ariaPressed = String(view.focused);
    // `Keyed` appends new buttons and doesn't move old ones. In a flex or grid container this
    // order puts window 2 before window 5, however the scene lists them.
    box.style.order = String(view.id);
    // Set anew at each draw, so that a press acts on the latest state: the focused window is
    // minimized, another one comes to the front.
    box.onclick = () => this.report('desktop', view.focused ? 'minimizeWindow' : 'focusWindow', view.id);
  };

  private makeTray({ id }: TrayView): TrayIcon {
    const press = (event: MouseEvent, kind: string) => {
      event.preventDefault();
      const { altKey, clientX, clientY, ctrlKey, metaKey, shiftKey } = event;
      // Goes ahead of the press, which carries no coordinates of its own.
      this.report('desktop', 'pointAt', clientX, clientY);
      this.report('desktop', 'pressTray', id, kind, { altKey, ctrlKey, metaKey, shiftKey });
    };
    const picture = element('img', { alt: '', width: 20, height: 20, draggable: false });
    const box = element('button', {
      className: 'tray',
      // `detail` counts the clicks in a row: a double click reports 'click' for the first and
      // 'double-click' for the second.
      onclick: (event) => press(event, event.detail === 2 ? 'double-click' : 'click'),
      oncontextmenu: (event) => press(event, 'right-click'),
    });
    box.append(picture);
    return { box, picture };
  }

  private readonly updateTray = ({ box, picture }: TrayIcon, view: TrayView): void => {
    // `measure` reads the id from here, so it has to be set before the first measuring.
    box.dataset.id = String(view.id);
    box.ariaLabel = box.title = view.label || 'Tray icon';
    picture.src = view.image;
  };

  /** The program places its dashboard beside the icon, so it must know where that is. */
  private measure(): void {
    for (const icon of this.box.querySelectorAll<HTMLElement>('.tray')) {
      const { x, y, width, height } = icon.getBoundingClientRect();
      const place = JSON.stringify({ x, y, width, height });
      // The last reported place is kept on the element itself. Without this check, each draw would
      // report places that haven't changed.
      if (icon.dataset.place === place) continue;
      icon.dataset.place = place;
      this.report('desktop', 'measureTray', Number(icon.dataset.id), JSON.parse(place));
    }
  }

  private showTime(): void {
    const now = new Date();
    this.clock.textContent = now.toLocaleTimeString([], { hour: '2-digit', minute: '2-digit' });
    // Waits for the next full minute: at 45 seconds past, that is 15,000 ms. Reckoned anew each
    // time, so delays of the timer don't add up.
    setTimeout(() => this.showTime(), 60_000 - (now.getTime() % 60_000));
  }
}
