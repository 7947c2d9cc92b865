/*
 * Puts the modal into a small page and drives it with fake timers, to check which control Escape
 * presses and when the frame leaves the document. `open()` only sets the signal. The first
 * `after(...)` runs the effect that attaches the overlay, so each test awaits it before it goes
 * on.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { BootstrapModalComponent } from './bootstrap-modal.component';

@Component({
  imports: [BootstrapModalComponent],
  template: `
    <button id="opener">Open</button>
    <bootstrap-modal [isOpen]="isOpen()">
      <button slot="footer" data-closes [disabled]="isBusy()" (click)="isOpen.set(false)">Cancel</button>
    </bootstrap-modal>
  `,
})
class Page {
  readonly isOpen = signal(false);
  readonly isBusy = signal(false);
}

describe('BootstrapModalComponent', () => {
  const dialog = () => document.querySelector('[role=dialog]');
  const escape = () =>
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));

  function open() {
    vi.useFakeTimers();
    const page = TestBed.createComponent(Page);
    // The first tick runs the effects that start the timeouts, the second renders what those
    // timeouts have set.
    const after = async (milliseconds: number) => {
      TestBed.tick();
      await vi.advanceTimersByTimeAsync(milliseconds);
      TestBed.tick();
    };
    page.componentInstance.isOpen.set(true);
    return { ...page.componentInstance, after, page };
  }

  afterEach(() => {
    TestBed.resetTestingModule();
    vi.useRealTimers();
  });

  it('closes on Escape only where an enabled control would close it', async () => {
    const { isOpen, isBusy, after } = open();
    isBusy.set(true);
    await after(0);
    escape();
    expect(isOpen()).toBe(true);

    isBusy.set(false);
    await after(0);
    escape();
    expect(isOpen()).toBe(false);
    // The default transition is 300 ms: at 299 the frame is still attached, and one more
    // millisecond removes it.
    await after(299);
    expect(dialog()).not.toBeNull();
    await after(1);
    expect(dialog()).toBeNull();
  });

  it('stays when it is opened again while it fades, and goes at once with its page', async () => {
    const { isOpen, after, page } = open();
    await after(0);
    isOpen.set(false);
    // Only 100 of the 300 ms are over, so the removal is still pending and opening again cancels
    // it.
    await after(100);
    isOpen.set(true);
    await after(1000);
    expect(dialog()?.closest('.popup-visible')).toBeTruthy();

    page.destroy();
    expect(dialog()).toBeNull();
  });
});
