/*
 * Draws the menu of the scene as a column of buttons and reports what the person does with it. The
 * menu's state lives in the service process: a choice or a press elsewhere is only reported, and
 * the box changes when draw gets the next scene. The last pointer position is kept all the time,
 * from the desktop and from inside the frames, because a menu without a place of its own opens
 * there.
 */
import type { MenuItemView, Scene } from '../scene';
import type { Report } from './desktop';
import { element } from './element';
import { type FramePress, pressed } from './frame-events';

/** The menu that is open, if any. */
export class PopupMenu {
  readonly box = element('div', { className: 'menu', hidden: true });
  private shown = '';
  private pointer = { x: 0, y: 0 };
  private focusedBefore?: Element | null;

  constructor(private readonly report: Report) {
    this.box.setAttribute('role', 'menu');
    this.box.addEventListener('keydown', (event) => this.key(event));
    // Capturing, so that the position is noted before any handler below the window can stop the
    // event.
    window.addEventListener('pointerdown', (event) => this.pointedAt(event), true);
    window.addEventListener(pressed, (event) => this.pressedInPage(event as CustomEvent<FramePress>), true);
  }

  draw({ menu }: Scene): void {
    const text = JSON.stringify(menu ?? '');
    // Scenes also come for other reasons; rebuilding the same menu would throw the keyboard focus
    // back to its first item.
    if (text === this.shown) return;
    this.shown = text;
    // Only when the box was hidden: if one menu replaces another, the focus must still return to
    // where it was before the first.
    if (this.box.hidden) this.focusedBefore = document.activeElement;
    this.box.hidden = !menu;
    if (!menu) {
      (this.focusedBefore as HTMLElement | undefined)?.focus();
      return;
    }
    this.box.replaceChildren(...menu.items.flatMap((item) => this.rows(item)));
    // Only after the box is shown and filled, as a hidden box measures 0 by 0.
    this.placeAt(menu.at ?? this.pointer);
    this.items[0]?.focus();
  }

  private get items(): HTMLButtonElement[] {
    return [...this.box.querySelectorAll<HTMLButtonElement>('button:enabled')];
  }

  /** Rows of a submenu stand below their heading. */
  private rows(item: MenuItemView): HTMLElement[] {
    if (item.type === 'separator') return [element('hr')];
    const row = element('button', {
      textContent: item.label,
      disabled: !item.enabled || item.type === 'submenu',
      role: item.type === 'checkbox' ? 'menuitemcheckbox' : 'menuitem',
      onclick: () => this.report('desktop', 'chooseMenuItem', item.id),
    });
    if (item.type === 'checkbox') row.ariaChecked = String(item.checked);
    return [row, ...(item.items ?? []).flatMap((inner) => this.rows(inner))];
  }

  /** Beside the point, on the side where there is room. */
  private placeAt({ x, y }: { x: number; y: number }): void {
    const { offsetWidth, offsetHeight, style } = this.box;
    // With a room of 1000 and a size of 200, a point at 100 stays the start. At 950 the box would
    // end at 1150, beyond 992, so it starts at 750 and ends at the point. The outer maximum keeps
    // 8 pixels free at the near side.
    const fit = (at: number, size: number, room: number) =>
      Math.max(8, at + size > room - 8 ? Math.min(at, room - 8) - size : at);
    style.left = `${fit(x, offsetWidth, innerWidth)}px`;
    style.top = `${fit(y, offsetHeight, innerHeight)}px`;
  }

  private pointedAt({ target, clientX: x, clientY: y }: PointerEvent): void {
    this.pointer = { x, y };
    if (!this.box.contains(target as Node)) this.close();
  }

  private pressedInPage({ target, detail }: CustomEvent<FramePress>): void {
    // The press is measured inside the frame, so the frame's corner is added to get a place on the
    // desktop.
    const { x, y } = (target as HTMLElement).getBoundingClientRect();
    this.pointer = { x: x + detail.x, y: y + detail.y };
    if (detail.step === 'down') this.close();
  }

  private key(event: KeyboardEvent): void {
    const { items } = this;
    const now = items.indexOf(document.activeElement as HTMLButtonElement);
    // The arrows wrap around: of three items, down from 2 gives 0 and up from 0 gives 2. Disabled
    // rows aren't in the list and are skipped.
    const next: Record<string, number> = {
      ArrowDown: (now + 1) % items.length,
      ArrowUp: (now - 1 + items.length) % items.length,
      Home: 0,
      End: items.length - 1,
    };
    if (event.key === 'Escape') this.close();
    if (!(event.key in next)) return;
    event.preventDefault();
    items[next[event.key]].focus();
  }

  private close(): void {
    if (!this.box.hidden) this.report('desktop', 'closeMenu');
  }
}
