/*
 * Shows the scene's dialogs as forms and reports how they are answered. A form is built once for
 * each dialog id; later scenes change just its problem text, so a path being typed survives a
 * complaint about it. Answering doesn't remove the form: it goes when a scene arrives without that
 * dialog.
 */
import type { DialogView, Scene } from '../scene';
import type { Report } from './desktop';
import { element, Keyed } from './element';

interface Shown {
  readonly box: HTMLElement;
  readonly problem: HTMLElement;
}

/** File dialogs and message boxes of the program. */
export class Dialogs {
  readonly box = element('div', { className: 'dialogs' });
  private readonly dialogs: Keyed<DialogView, Shown>;
  private focusedBefore?: Element | null;

  constructor(private readonly report: Report) {
    this.dialogs = new Keyed(
      this.box,
      (view: DialogView) => this.make(view),
      ({ problem }: Shown, view: DialogView) => (problem.textContent = view.problem ?? ''),
    );
  }

  /** The window that was in front has the keyboard again when the last one is answered. */
  draw({ dialogs }: Scene): void {
    // Read before drawing, which changes the count. A second dialog opened over the first
    // therefore doesn't replace the remembered element.
    const wasOpen = this.box.childElementCount > 0;
    if (!wasOpen) this.focusedBefore = document.activeElement;
    this.dialogs.draw(dialogs);
    if (wasOpen && dialogs.length === 0) (this.focusedBefore as HTMLElement | undefined)?.focus();
  }

  private make(view: DialogView): Shown {
    const isFile = view.kind !== 'message';
    const path = element('input', { value: view.path ?? '', spellcheck: false, autocomplete: 'off' });
    const checkbox = element('input', { type: 'checkbox' });
    const problem = element('p', { className: 'problem', role: 'alert' });
    // Without a button the answer means cancelled: JSON leaves out the undefined `button`, so just
    // `path` and `checked` arrive.
    const answer = (button?: number) =>
      this.report('desktop', 'answerDialog', view.id, {
        button,
        path: path.value,
        checked: checkbox.checked,
      });
    // The first button is the submit button, so Enter in the path field clicks it and answers 0.
    // The form's own submission is prevented, or the browser would leave the page.
    const buttons = view.buttons.map((label, index) =>
      element('button', { type: index ? 'button' : 'submit', onclick: () => answer(index) }, label),
    );
    // Added after the numbering, so Cancel has no index that could be taken for one of the view's
    // buttons.
    if (isFile) buttons.push(element('button', { type: 'button', onclick: () => answer() }, 'Cancel'));
    const form = element(
      'form',
      { className: 'dialog', ariaLabel: view.title, onsubmit: (event) => event.preventDefault() },
      element('h2', {}, view.title),
      !!view.message && element('p', {}, view.message),
      !!view.detail && element('p', { className: 'detail' }, view.detail),
      isFile && element('label', {}, 'Path', path),
      !!view.filters?.length && element('p', { className: 'detail' }, view.filters.join(', ')),
      !!view.checkbox && element('label', { className: 'check' }, checkbox, view.checkbox),
      problem,
      element('div', { className: 'answers' }, ...buttons),
    );
    form.setAttribute('role', isFile ? 'dialog' : 'alertdialog');
    form.addEventListener('keydown', (event) => event.key === 'Escape' && answer());
    // The form isn't in the document until `Keyed` has appended it, and an element outside the
    // document can't take the focus. By the next frame it is there.
    requestAnimationFrame(() => {
      (isFile ? path : buttons[0]).focus();
      path.select();
    });
    return { box: form, problem };
  }
}
