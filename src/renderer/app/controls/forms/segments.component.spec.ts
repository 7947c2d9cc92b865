/*
 * Checks the two components built on the shared row of segments by clicking its radio inputs. The
 * segmented control tells a choice after a delay, the two-label toggle at once.
 */
import { TestBed } from '@angular/core/testing';
import { SegmentedControlComponent } from './segmented-control.component';
import { ToggleButtonTextComponent } from './toggle-button-text.component';

describe('SegmentedControlComponent', () => {
  it('tells every click in turn once the highlight has arrived, and the first text when it goes', () => {
    vi.useFakeTimers();
    const control = TestBed.createComponent(SegmentedControlComponent);
    control.componentRef.setInput('segmentedControlOptions', ['Step 1', 'Step 2', 'Step 3']);
    control.detectChanges();
    const told: (number | string)[] = [];
    control.componentInstance.selectedIndex.subscribe((index) => told.push(index));
    // Both outputs share one list, so their order is checked too: the index, then its text.
    control.componentInstance.selectedValue.subscribe((value) => told.push(value));
    const texts: HTMLInputElement[] = [...control.nativeElement.querySelectorAll('input')];

    texts[2].click();
    vi.advanceTimersByTime(200);
    // The clicks at 0 and 200 ms are due at 300 and 500 ms. The later one doesn't cancel the
    // earlier.
    texts[1].click();
    expect(told).toEqual([]);
    vi.advanceTimersByTime(300);
    expect(told).toEqual([2, 'Step 3', 1, 'Step 2']);

    texts[2].click();
    // The pending click on "Step 3" is dropped, and only the first option is told.
    control.destroy();
    vi.advanceTimersByTime(300);
    expect(told.slice(4)).toEqual([0, 'Step 1']);
    vi.useRealTimers();
  });
});

describe('ToggleButtonTextComponent', () => {
  it.each([
    ['Meters', 'Meters'],
    [undefined, 'Feet'],
    ['Miles', 'Feet'],
  ])('started with %s tells "%s", and then each click', (startWith, first) => {
    const toggle = TestBed.createComponent(ToggleButtonTextComponent);
    const told: string[] = [];
    // The starting text is emitted during the first change detection, so the subscription and the
    // inputs have to come before it.
    toggle.componentInstance.onToggleChange.subscribe((text) => told.push(text));
    for (const [name, value] of Object.entries({ dataLeft: 'Feet', dataRight: 'Meters', startWith }))
      toggle.componentRef.setInput(name, value);
    toggle.detectChanges();

    const [, right]: HTMLInputElement[] = toggle.nativeElement.querySelectorAll('input');
    right.click();
    // A radio that is already checked still fires `click`, so the same text is told again.
    right.click();

    expect(told).toEqual([first, 'Meters', 'Meters']);
  });
});
