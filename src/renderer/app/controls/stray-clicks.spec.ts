/*
 * Drives the document-wide listeners with synthetic events, whose `detail` stands for the click
 * count a browser would give. A stopped press never gets past the capture phase, so a listener on
 * the body records just the clicks that were let through.
 */
import { ignoreStrayClicks } from './stray-clicks';

it('lets a double click press only what the first click has pressed', () => {
  ignoreStrayClicks(document);
  document.body.innerHTML = '<button id="open">Open</button><button id="reset">Reset</button>';
  const reset = document.querySelector<HTMLButtonElement>('#reset')!;
  const pressed: string[] = [];
  document.body.addEventListener('click', ({ target }) => pressed.push((target as Element).id));
  /** As browsers do it: a disabled button hears of the pointer only. */
  const press = (id: string, detail: number) => {
    const button = document.querySelector<HTMLButtonElement>(`#${id}`)!;
    for (const type of button.disabled ? ['pointerdown'] : ['pointerdown', 'mousedown', 'click'])
      button.dispatchEvent(new MouseEvent(type, { bubbles: true, detail }));
  };

  press('open', 1);
  press('reset', 2);
  press('open', 2);
  press('reset', 1);
  reset.click(); // by keyboard
  // The first press on reset is missing: its count of 2 was compared with open, where the first
  // click fell. A click by keyboard counts 0 and passes.
  expect(pressed.splice(0)).toEqual(['open', 'open', 'reset', 'reset']);

  press('open', 1);
  reset.disabled = true;
  // Only the pointerdown is sent here. It makes reset the remembered button, so that the next
  // press, with a count of 2, is not stray.
  press('reset', 1);
  reset.disabled = false;
  press('reset', 2);
  expect(pressed).toEqual(['open', 'reset']);

  const besideButtons = new MouseEvent('mousedown', { bubbles: true, cancelable: true, detail: 2 });
  document.body.dispatchEvent(besideButtons);
  expect(besideButtons.defaultPrevented, 'the focus stays').toBe(true);
});

it('lets Enter press once, however long it is held', () => {
  ignoreStrayClicks(document);
  document.body.innerHTML = '<button>Open</button><textarea></textarea>';
  const isPrevented = (selector: string, repeat: boolean) => {
    const event = new KeyboardEvent('keydown', { key: 'Enter', repeat, bubbles: true, cancelable: true });
    // `dispatchEvent` returns false once the default is prevented, hence the negation.
    return !document.querySelector(selector)!.dispatchEvent(event);
  };
  expect([isPrevented('button', false), isPrevented('button', true)]).toEqual([false, true]);
  expect(isPrevented('textarea', true), 'empty lines').toBe(false);
});
