/*
 * Builds the program's menus and keeps track of the one popup that is open. Templates become trees
 * of `Menu` and `MenuItem`, which `view` turns into plain data for drawing. A choice comes back as
 * a command number, is looked up in the open menu, and runs the item's click after the menu has
 * closed. Opening and closing a popup both ask for a redraw.
 */
import type * as Electron from 'electron';
import { EventEmitter } from 'node:events';
import type { MenuItemView, MenuView } from '../scene';
import { app } from './app';
import { ShellEvent } from './events';
import { record } from './record';
import { redraw } from './redraw';

type Template = Parameters<typeof Electron.Menu.buildFromTemplate>[0];

let lastCommand = 0;

export class MenuItem implements Pick<Electron.MenuItem, 'enabled' | 'id' | 'label' | 'type' | 'visible'> {
  /**
   * Counted across all menus, so a number names one item even among nested submenus.
   */
  readonly commandId = ++lastCommand;
  readonly id: string;
  readonly type: Electron.MenuItem['type'];
  readonly role?: Electron.MenuItemConstructorOptions['role'];
  readonly submenu?: Menu;
  label: string;
  enabled: boolean;
  visible: boolean;
  checked: boolean;

  constructor(private readonly options: Electron.MenuItemConstructorOptions) {
    const { submenu, role } = options;
    // A submenu may come as a template or as a finished menu, which is used as it is.
    this.submenu = Array.isArray(submenu) ? Menu.buildFromTemplate(submenu) : (submenu as Menu | undefined);
    this.type = options.type ?? (submenu ? 'submenu' : 'normal');
    this.role = role;
    this.id = options.id ?? '';
    // An item with only a role shows the role's name, such as `quit`.
    this.label = options.label ?? role ?? '';
    this.enabled = options.enabled ?? true;
    this.visible = options.visible ?? true;
    this.checked = options.checked ?? false;
  }

  click(window?: Electron.BaseWindow): void {
    // The state flips before the click function runs, so that it sees the new value.
    if (this.type === 'checkbox') this.checked = !this.checked;
    if (this.role === 'quit') app.quit();
    else if (this.role) record('menu role', this.role);
    const event = { triggeredByAccelerator: false } as Electron.KeyboardEvent;
    this.options.click?.(this as unknown as Electron.MenuItem, window, event);
  }

  view(): MenuItemView {
    const { commandId: id, type, label, enabled, checked } = this;
    return { id, type, label, enabled, checked, items: this.submenu?.view() };
  }
}

/** The menu that is open on the desktop. */
let open: { menu: Menu; options: Electron.PopupOptions } | undefined;
let applicationMenu: Menu | null = null;

export class Menu extends EventEmitter implements Pick<Electron.Menu, 'append' | 'closePopup' | 'popup'> {
  readonly items: Electron.MenuItem[] = [];

  static buildFromTemplate(template: Template): Menu {
    const menu = new Menu();
    for (const item of template) {
      const made =
        item instanceof MenuItem ? item : new MenuItem(item as Electron.MenuItemConstructorOptions);
      menu.append(made as unknown as Electron.MenuItem);
    }
    return menu;
  }

  static getApplicationMenu = (): Menu | null => applicationMenu;

  static setApplicationMenu(menu: Menu | null): void {
    applicationMenu = menu;
    record('Menu.setApplicationMenu', menu?.view() ?? null);
  }

  append(item: Electron.MenuItem): void {
    this.items.push(item);
  }

  popup(options: Electron.PopupOptions = {}): void {
    // At most one popup is open, so the former one closes first, with its event and callback.
    open?.menu.closePopup();
    this.emit('menu-will-show', new ShellEvent());
    open = { menu: this, options };
    redraw();
  }

  closePopup(): void {
    // Closing a menu that isn't the open one must not close another's popup, nor run its callback.
    if (open?.menu !== this) return;
    const { callback } = open.options;
    // Cleared before the listeners and the callback run, so that one of them can open another
    // popup without this one closing twice.
    open = undefined;
    this.emit('menu-will-close', new ShellEvent());
    callback?.();
    redraw();
  }

  /** The rows to show: no hidden ones. */
  view(): MenuItemView[] {
    return (this.items as unknown as MenuItem[]).filter((item) => item.visible).map((item) => item.view());
  }

  find(command: number): MenuItem | undefined {
    for (const item of this.items as unknown as MenuItem[]) {
      // Searches depth first; a submenu's own item matches by its number before its contents are
      // searched.
      const found = item.commandId === command ? item : item.submenu?.find(command);
      if (found) return found;
    }
    return undefined;
  }
}

export function openMenu(): MenuView | undefined {
  if (!open) return undefined;
  const { x, y } = open.options;
  // A position needs both coordinates; with one missing, none is given.
  return { items: open.menu.view(), at: x === undefined || y === undefined ? undefined : { x, y } };
}

export const closeMenu = (): void => open?.menu.closePopup();

export function chooseMenuItem(command: number): void {
  // The item and the window must be read before closing, which forgets the open menu.
  const item = open?.menu.find(command);
  const window = open?.options.window;
  closeMenu();
  // The menu closes even when the number is unknown or the item disabled; then nothing is clicked.
  if (item?.enabled) item.click(window);
}
