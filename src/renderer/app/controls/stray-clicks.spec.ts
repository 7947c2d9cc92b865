import { ignoreStrayClicks } from './stray-clicks';

it('lets a double click press only what the first click has pressed', () => {
  ignoreStrayClicks(document);
  document.body.innerHTML = '<button id="open">Open</button><button id="reset">Reset</button>';
  const pressed: string[] = [];
  document.body.addEventListener('click', ({ target }) => pressed.push((target as Element).id));
  const press = (id: string, detail: number) => {
    for (const type of ['mousedown', 'click'])
      document.getElementById(id)!.dispatchEvent(new MouseEvent(type, { bubbles: true, detail }));
  };

  press('open', 1);
  press('reset', 2);
  press('open', 2);
  press('reset', 1);
  document.getElementById('reset')!.click(); // by keyboard

  expect(pressed).toEqual(['open', 'open', 'reset', 'reset']);
});
