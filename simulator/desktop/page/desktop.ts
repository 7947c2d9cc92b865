/*
 * Connects the browser's page to the service process by one WebSocket: scenes come in and are
 * passed to each part to draw, gestures go out as JSON arrays. The parts share nothing but the
 * `report` function and a few references given to them at the start. When the line closes, the
 * page shows a farewell, and unless the desktop has moved to another tab it waits for the service
 * to answer again and reloads.
 */
import type { Gesture, Scene, ToDesktop } from '../scene';
import { Bar } from './bar';
import './desktop.css';
import { Dialogs } from './dialogs';
import { Drawer } from './drawer';
import { element } from './element';
import { withKey } from './key';
import { PopupMenu } from './menu';
import { Notices } from './notices';
import { WindowFrames } from './windows';

export type Report = (...gesture: Gesture) => void;

/** Draws the desktop as the service process tells it, and reports what the person in front of it does. */
export function startDesktop(): void {
  const line = new WebSocket(withKey(`ws://${location.host}/desktop`));
  const report: Report = (...gesture) => {
    // Gestures made before the line opens or after it closes are dropped, not queued.
    if (line.readyState === WebSocket.OPEN) line.send(JSON.stringify(gesture));
  };

  const wallpaper = element('div', { className: 'wallpaper' }, element('i'), element('i'), element('i'));
  wallpaper.addEventListener('pointerdown', () => report('desktop', 'leaveWindows'));
  document.body.append(wallpaper);

  // Drawer and `size` need each other. The arrow looks `size` up when the drawer is toggled;
  // passing `size` itself would throw, as it isn't initialized yet.
  const drawer = new Drawer(report, () => size());
  const size = () => report('desktop', 'resize', innerWidth, innerHeight, drawer.box.offsetWidth);
  const notices = new Notices(report);
  const windows = new WindowFrames(report);
  const parts: { readonly box: HTMLElement; draw(scene: Scene): void }[] = [
    windows,
    notices,
    drawer,
    new Bar(report, drawer, notices),
    new Dialogs(report),
    new PopupMenu(report),
  ];
  document.body.append(...parts.map(({ box }) => box));

  // The service learns the first size here, since a report before the opening would be lost.
  line.onopen = size;
  window.addEventListener('resize', size);
  line.onmessage = ({ data }: MessageEvent<string>) => {
    const message = JSON.parse(data) as ToDesktop;
    // A message is told apart by its key: `open`, `copy`, or else a scene.
    if ('open' in message) window.open(message.open, '_blank', 'noopener');
    else if ('copy' in message) void copy(message.copy);
    else for (const part of parts) part.draw(message.scene);
  };
  line.onclose = ({ code }) => {
    window.removeEventListener('resize', size);
    // Takes the parts away with their stale state; the wallpaper stays as the background.
    document.body.replaceChildren(wallpaper, farewell(code === shownElsewhere));
    if (code !== shownElsewhere) void comeBack();
  };
}

/** The program's clipboard is the one of this browser, which takes text only from a page that has the focus. */
async function copy(text: string): Promise<void> {
  // `writeText` is rejected without the focus, so the text waits until the person returns to the
  // page.
  if (!document.hasFocus())
    await new Promise((resolve) => window.addEventListener('focus', resolve, { once: true }));
  await navigator.clipboard.writeText(text);
}

/**
 * WebSocket leaves the codes from 4000 to 4999 to applications.
 */
const shownElsewhere = 4001;

/** The program may be started anew at the same address, as `npm start -- --watch` does. */
async function comeBack(): Promise<void> {
  // A refused connection counts as not there yet, just like an error status.
  const isThere = () =>
    fetch(withKey('/icon')).then(
      ({ ok }) => ok,
      () => false,
    );
  while (!(await isThere())) await new Promise((resolve) => setTimeout(resolve, 500));
  location.reload();
}

function farewell(isElsewhere: boolean): HTMLElement {
  if (!isElsewhere) return element('p', { className: 'farewell' }, 'Morva Pallex has ended.');
  return element(
    'p',
    { className: 'farewell' },
    'The desktop is shown in another tab.',
    element('button', { onclick: () => location.reload() }, 'Show it here'),
  );
}
