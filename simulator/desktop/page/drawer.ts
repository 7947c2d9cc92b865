/*
 * Lists the controls of each simulated part and reports a pressed button as that part's command
 * with its arguments. The contents are rebuilt as a whole, but just when the controls differ from
 * those last drawn. Opening or closing the drawer is settled in the page itself; the service
 * merely hears of the new width.
 */
import type { PanelRow } from '../../controls';
import type { ControlsView, Scene } from '../scene';
import type { Report } from './desktop';
import { element } from './element';

/** The strings behind the stage: what can be done to the simulated devices, the cloud and the computer. */
export class Drawer {
  readonly button = element(
    'button',
    { className: 'drawer-button', onclick: () => this.toggle() },
    'Simulator',
  );
  readonly box = element('aside', { className: 'drawer', ariaLabel: 'Simulator', hidden: true });
  private shown = '';

  constructor(
    private readonly report: Report,
    private readonly resized: () => void,
  ) {
    this.button.ariaExpanded = 'false';
  }

  draw({ controls }: Scene): void {
    const text = JSON.stringify(controls);
    // Most of a rebuild's harm is avoided here: replacing a button between press and release would
    // swallow the click.
    if (text === this.shown) return;
    this.shown = text;
    // The focused button is about to be replaced, so its position is remembered: the third button
    // before is the third after. It is -1 if the focus is elsewhere, and if fewer buttons remain,
    // none gets it.
    const focused = this.buttons.indexOf(document.activeElement as HTMLButtonElement);
    this.box.replaceChildren(...controls.map((part) => this.part(part)));
    if (focused >= 0) this.buttons[focused]?.focus();
  }

  private get buttons(): HTMLButtonElement[] {
    return [...this.box.querySelectorAll('button')];
  }

  private toggle(): void {
    this.box.hidden = !this.box.hidden;
    this.button.ariaExpanded = String(!this.box.hidden);
    this.resized(); // the windows make room
  }

  private part({ part, rows }: ControlsView): HTMLElement {
    return element('section', {}, element('h2', {}, part), ...rows.map((row) => this.row(part, row)));
  }

  private row(part: string, { label, detail, buttons }: PanelRow): HTMLElement {
    const text = element('p', {}, label, !!detail && element('small', {}, detail));
    const group = element(
      'div',
      { className: 'answers' },
      ...buttons.map((button) =>
        element('button', { onclick: () => this.report(part, button.command, ...button.args) }, button.label),
      ),
    );
    const row = element('div', { className: 'control', ariaLabel: label }, text, group);
    row.setAttribute('role', 'group');
    return row;
  }
}
