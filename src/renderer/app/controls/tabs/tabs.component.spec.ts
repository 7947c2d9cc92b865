/*
 * Tests the tabs through a small page that feeds them titles and reads back the chosen head with
 * the visible panels, then the scroll arithmetic of the strip with plain numbers. Changes made to
 * the page's signals show up only when `chosen` runs change detection.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { overflowOf, scrollToShow } from './strip-scroll';
import { TabItemComponent } from './tab-item.component';
import { TabsComponent } from './tabs.component';

@Component({
  imports: [TabsComponent, TabItemComponent],
  template: `
    <tabs [defaultTabIndex]="first()">
      @for (title of titles(); track title) {
        <tab-item [tabTitle]="title">{{ title }} panel</tab-item>
      }
    </tabs>
  `,
})
class Page {
  readonly first = signal(0);
  readonly titles = signal(['A', 'B', 'C']);
}

function open(first = 0) {
  const page = TestBed.createComponent(Page);
  // Set before the first change detection, since the default index counts only until a position is
  // held.
  page.componentInstance.first.set(first);
  page.detectChanges();
  const root: HTMLElement = page.nativeElement;
  const heads = () => [...root.querySelectorAll<HTMLElement>('[role=tab]')];
  // Without layout all measures are 0, and the margin alone asks for a scroll of -80, so choosing
  // a tab does call this.
  for (const head of heads()) head.parentElement!.scrollBy = () => undefined; // no layout here
  return {
    heads,
    show: (titles: string[]) => page.componentInstance.titles.set(titles),
    /** The chosen head, and the panels that are shown. */
    chosen: () => {
      page.detectChanges();
      const head = heads().find((one) => one.ariaSelected === 'true' || one.matches('[aria-selected=true]'));
      const panels = [...root.querySelectorAll('tab-item:not([hidden])')].map((panel) => panel.textContent);
      return [head?.textContent?.trim(), ...panels];
    },
  };
}

describe('TabsComponent', () => {
  // With three tabs the indexes run from 0 to 2; 3 and -1 lie outside and fall back to 0.
  it.each([
    [1, 'B'],
    [3, 'A'],
    [-1, 'A'],
  ])('opened at %i shows %s', (first, expected) => {
    expect(open(first).chosen()).toEqual([expected, `${expected} panel`]);
  });

  it('keeps the position when tabs come and go, and falls back to the first', () => {
    const tabs = open();
    tabs.heads()[2].click();
    // Index 2 stays chosen while its tab changes from C to D. With two tabs left there is no index
    // 2, and 0 takes over.
    tabs.show(['A', 'C', 'D']);
    expect(tabs.chosen()).toEqual(['D', 'D panel']);
    tabs.show(['A', 'C']);
    expect(tabs.chosen()).toEqual(['A', 'A panel']);
  });

  it('moves by the arrow keys, round the ends', () => {
    const tabs = open();
    const press = (key: string) => {
      // Looked up anew for each key, because the head that can take the focus moves with the
      // choice.
      const head = tabs.heads().find(({ tabIndex }) => tabIndex === 0);
      head?.dispatchEvent(new KeyboardEvent('keydown', { key }));
      return tabs.chosen()[0];
    };
    expect([press('ArrowLeft'), press('ArrowRight'), press('ArrowRight'), press('End')]).toEqual([
      'C',
      'A',
      'B',
      'C',
    ]);
  });
});

describe('The strip', () => {
  // The margin of 80 narrows the visible part to 80 up to 220: 400 - 220 = 180 to the right, 10 -
  // 80 = -70 to the left, and 90 to 200 already fits.
  it.each([
    [{ start: 320, end: 400 }, 180],
    [{ start: 10, end: 60 }, -70],
    [{ start: 90, end: 200 }, 0],
  ])('brings the head at %j into view by %i pixels', (head, distance) => {
    expect(scrollToShow(head, { start: 0, end: 300 }, 80)).toBe(distance);
  });

  // At 99.7 there are 300.3 pixels left, rounded to 300, which is no more than the visible width:
  // a fraction doesn't count as hidden.
  it.each([
    [0, { left: false, right: true }],
    [50, { left: true, right: true }],
    [99.7, { left: true, right: false }],
  ])('scrolled by %d tells %j', (scrollLeft, overflow) => {
    expect(overflowOf({ scrollLeft, scrollWidth: 400, clientWidth: 300 })).toEqual(overflow);
  });
});
