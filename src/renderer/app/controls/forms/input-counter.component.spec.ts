/*
 * Drives the counter through its rendered field and buttons, and checks the metres it tells
 * against the text it shows. `open` builds a fresh counter for each case and gathers whatever is
 * emitted in `told`. Setting up can emit too, so the tests look at the end of that list and not at
 * its length.
 */
import { TestBed } from '@angular/core/testing';
import { InputCounterComponent } from './input-counter.component';

describe('InputCounterComponent', () => {
  function open(unit = 'm', initialValue?: number) {
    const counter = TestBed.createComponent(InputCounterComponent);
    const told: (number | null)[] = [];
    // Subscribed before the inputs are set, so that emissions from the component's effects are
    // caught as well.
    counter.componentInstance.toggleChange.subscribe((metres) => told.push(metres));
    const set = (inputs: Record<string, unknown>) => {
      for (const [name, value] of Object.entries(inputs)) counter.componentRef.setInput(name, value);
      counter.detectChanges();
    };
    // The component is disabled by default, so the tests have to enable it. Without an
    // `initialValue` it starts with no value.
    set({ minMeters: 0.9, maxMeters: 6, disabled: false, unit, initialValue });
    const root: HTMLElement = counter.nativeElement;
    const field = root.querySelector('input')!;
    const [less, more] = root.querySelectorAll('button');
    return {
      counter,
      set,
      more,
      less,
      told,
      field,
      note: () => root.querySelector('.note')?.textContent?.trim(),
      // Assigning `value` fires no event in the DOM, so the `input` event is sent by hand.
      type: (text: string) => {
        field.value = text;
        field.dispatchEvent(new Event('input'));
        counter.detectChanges();
      },
      leave: () => {
        field.dispatchEvent(new Event('blur'));
        counter.detectChanges();
        return [told.at(-1), field.value];
      },
    };
  }

  // Leaving the field clamps what was typed: 10 m becomes 6, and an empty text reads as 0 and
  // becomes 0.9. A lone point passes the pattern but is no number, so it gives null. 10 ft is
  // about 3.03 m, which is within the bounds.
  it.each([
    ['m', '10', 6, '6.0'],
    ['m', '', 0.9, '0.9'],
    ['m', '1,5', 1.5, '1.5'],
    ['m', '1.5', 1.5, '1.5'],
    ['m', '.', null, ''],
    ['m', 'wide', null, ''],
    ['ft', '10', 10 / 3.3, '10.0'],
  ])('in %s takes "%s" for %s metres', (unit, text, metres, shown) => {
    const { type, leave } = open(unit);
    type(text);
    expect(leave()).toEqual([metres, shown]);
  });

  it('tells a length while it is typed, but none that will be changed when the field is left', () => {
    const { type, told, leave } = open();
    // "3,5x" is no length and "30" is above 6, so both are told as null while typing. Only leaving
    // the field turns the 30 into 6.
    for (const text of ['3', '3,5', '3,5x', '3', '30']) type(text);
    expect(told.slice(-5)).toEqual([3, 3.5, null, 3, null]);
    expect(leave()).toEqual([6, '6.0']);
  });

  // The note rounds 0.9 m, or 2.97 ft, up to 3.0 ft. A bound counts as within when it looks the
  // same as the clamped length, and the metres told are capped at 6.
  it.each(['3', '19.8'])('takes the bound of %s feet that it names, within the metres', (bound) => {
    const { type, told, note } = open('ft');
    expect(note()).toBe('Min: 3.0ft Max: 19.8ft');
    type(bound);
    expect(told.at(-1)).toBe(Math.min(6, Number(bound) / 3.3));
  });

  it('flags a text that is no length, while it is typed', () => {
    const { type, note } = open();
    expect(note()).toBe('Min: 0.9m Max: 6.0m');
    type('1.2.3');
    expect(note()).toBe('Input error');
  });

  it('goes on while a button is held, up to the bound, and not after it is gone', () => {
    vi.useFakeTimers();
    const { counter, more, told } = open('m', 5.7);
    const press = () => more.dispatchEvent(new MouseEvent('mousedown'));
    press();
    // The press itself steps to 5.8, and the first repeat is due at 250 ms. After that come 5.9
    // and 6, and further steps are dropped because they would pass the bound.
    vi.advanceTimersByTime(249);
    expect(told.at(-1)).toBe(5.8);
    vi.advanceTimersByTime(1000);
    expect(told.at(-1)).toBe(6);

    press();
    counter.destroy();
    // The second press left a repeat timer pending, which destroying the component has to stop.
    expect(vi.getTimerCount()).toBe(0);
    vi.useRealTimers();
  });

  // The press takes over the typed text before it steps, so 5 leads to 5.1. Without a readable
  // length the step goes to the minimum, not back to the initial 3.
  it.each([
    ['5', 5.1],
    ['wide', 0.9],
    ['', 0.9],
  ])('goes on from "%s", which was typed and not left yet, to %s', (text, expected) => {
    const { type, more, told } = open('m', 3);
    type(text);
    more.dispatchEvent(new MouseEvent('mousedown'));
    more.dispatchEvent(new MouseEvent('mouseup'));
    expect(told.at(-1)).toBe(expected);
  });

  // 1.1 m is shown as 3.6 ft, and reading that back would give about 1.09 m.
  it('keeps a length that the field shows rounded, when it is left unchanged', () => {
    const { told, leave } = open('ft', 1.1);
    leave();
    expect(told.at(-1)).toBe(1.1);
  });

  it('keeps the metres when the unit changes', () => {
    const { set, told, field } = open('m', 1);
    set({ unit: 'ft' });
    expect([told.at(-1), field.value]).toEqual([1, '3.3']);
  });
});
