/*
 * Runs the form select and the dropdown control side by side in one page, since both offer their
 * options through the same kind of list. `open()` hands out their buttons, `press` sends keys to
 * one of them and waits for the page to settle, and `rows` reads the list from the whole document,
 * because an overlay is not rendered inside the page's element.
 */
import { Component, viewChild } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { DropdownControlComponent, type DropdownControlOption } from './dropdown-control.component';
import { FormSelectComponent } from './form-select.component';

@Component({
  imports: [DropdownControlComponent, FormSelectComponent, ReactiveFormsModule],
  template: `
    <form-select [options]="regions" [formControl]="region" />
    <app-dropdown-control [dropdownOptions]="languages" (selectedOption)="told.push($event.label)" />
  `,
})
class Page {
  readonly regions = [
    { id: '1', name: 'Europe' },
    { id: '2', name: 'Asia' },
  ];
  /**
   * A number against the ids, which are strings: the select has to find Asia for 2 all the same,
   * and gives the form the id '1' once Europe is chosen.
   */
  readonly region = new FormControl<unknown>(2);
  readonly languages: DropdownControlOption[] = [
    { id: 1, label: 'English', active: false },
    { id: 2, label: 'Dansk', active: false, disabled: true },
    { id: 3, label: 'Deutsch', active: false },
  ];
  readonly told: string[] = [];
  readonly dropdown = viewChild.required(DropdownControlComponent);
}

describe('Lists to choose from', () => {
  async function open() {
    const page = TestBed.createComponent(Page);
    await page.whenStable();
    const [select, dropdown] = (page.nativeElement as HTMLElement).querySelectorAll('button');
    const press = async (button: HTMLElement, ...keys: string[]) => {
      for (const key of keys) {
        const keyCode = { ArrowDown: 40, ArrowUp: 38, End: 35 }[key] ?? 0;
        // eslint-disable-next-line @typescript-eslint/no-deprecated -- Angular's key managers still go by it
        const event = new KeyboardEvent('keydown', { key, keyCode, bubbles: true, cancelable: true });
        // A created key event causes no click, so the browser's part is played here.
        // `dispatchEvent` returns false after `preventDefault`: Enter clicks while the list is
        // closed, but not where the open list has already used the key.
        if (button.dispatchEvent(event) && key === 'Enter') button.click();
        await page.whenStable();
      }
    };
    const rows = () => [...document.querySelectorAll<HTMLElement>('[role=option]')];
    return { ...page.componentInstance, page, select, dropdown, press, rows };
  }

  it('match a value and its text, and tell the form what was chosen', async () => {
    const { select, region, press, rows } = await open();
    expect(select.textContent).toContain('Asia');

    await press(select, 'Enter');
    expect(rows().map((row) => row.ariaSelected ?? row.getAttribute('aria-selected'))).toEqual([
      'false',
      'true',
    ]);
    // The list starts at the chosen row, Asia at 1. ArrowUp goes to 0, and Enter takes Europe.
    await press(select, 'ArrowUp', 'Enter');

    expect([region.value, region.touched, rows().length]).toEqual(['1', true, 0]);
    expect(select.textContent).toContain('Europe');
  });

  it('skip what cannot be chosen', async () => {
    const { dropdown, told, languages, press, rows, page } = await open();
    expect(dropdown.textContent).toContain('Select');

    await press(dropdown, 'ArrowDown');
    rows()[1].click();
    expect(told).toEqual([]);
    // The list is still open at row 0 after the click on Dansk. ArrowDown passes the disabled row
    // 1 and reaches 2, Deutsch.
    await press(dropdown, 'ArrowDown', 'Enter');

    expect(told).toEqual(['Deutsch']);
    expect(languages.map(({ active }) => active)).toEqual([false, false, true]);
    page.componentInstance.dropdown().resetDropdownValue();
    await page.whenStable();
    expect(dropdown.textContent).toContain('Select');
  });

  it('follow a letter at once, so that Enter can take the row', async () => {
    const { dropdown, told, press } = await open();
    await press(dropdown, 'ArrowDown');
    // Nothing is awaited between the two keys, so the letter has to move the highlight
    // synchronously. Dansk begins with the same letter but is disabled.
    for (const key of ['d', 'Enter']) dropdown.dispatchEvent(new KeyboardEvent('keydown', { key }));
    expect(told).toEqual(['Deutsch']);
  });

  it('close on Escape without taking the dialog around them along', async () => {
    const { select, press, rows, page } = await open();
    await press(select, 'Enter');
    // Without `cancelable`, `defaultPrevented` would stay false whatever the list does.
    const escape = new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true });
    select.dispatchEvent(escape);
    await page.whenStable();

    expect([rows().length, escape.defaultPrevented]).toEqual([0, true]);
  });
});
