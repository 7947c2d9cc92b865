/*
 * Covers notices from the service to the screen, the rules of the snack's state, and how the card
 * treats pointer and focus. The first part sends through the real service and reads the DOM; the
 * last puts a card into the document, because focus works only there.
 */
import { Component, inject } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { SnackCardComponent } from './snack-card.component';
import { type SnackRefAdapter, SnackInjectionToken } from './snack-ref-adapter';
import { SnackStore } from './snack-store';
import { ToastComponent } from './toast.component';
import { ToastService } from './toast.service';

@Component({ template: 'snack {{ ref.id }}' })
class Content {
  protected readonly ref = inject(SnackInjectionToken);
}

describe('ToastComponent', () => {
  let host: ComponentFixture<ToastComponent>;
  let toasts: ToastService;

  beforeEach(() => {
    // The component creates an observer as soon as a snack is shown. This one never reports, so no
    // height is written to the page.
    vi.stubGlobal(
      'ResizeObserver',
      class {
        observe(): void {}
        disconnect(): void {}
      },
    );
    // Must exist before anything is sent: the service keeps no past notices for a late subscriber.
    host = TestBed.createComponent(ToastComponent);
    toasts = TestBed.inject(ToastService);
  });

  const shown = (selector: string): string[] => {
    host.detectChanges();
    return [...host.nativeElement.querySelectorAll(selector)].map(({ textContent }) => textContent);
  };

  it('gives every toast its own time', () => {
    vi.useFakeTimers();
    toasts.alert('first');
    vi.advanceTimersByTime(3000);
    // Sent at 3000 for 4000 ms, it ends at 7000. The first text would have ended at 5000, but its
    // timer is dropped when it is replaced, so at 6900 the second still stands.
    toasts.confirmBottom('second', { duration: 4000 });

    vi.advanceTimersByTime(3900);
    expect(shown('.toast.confirm-bottom')).toEqual(['second']);
    vi.advanceTimersByTime(100);
    expect(shown('.toast')).toEqual([]);
    vi.useRealTimers();
  });

  it('stacks snacks by age, and removes only the one that is dismissed', () => {
    const snacks: SnackRefAdapter[] = [1, 2, 3].map(() => toasts.toastComponent(Content));
    // Set before the card is rendered; the handle replays it once the card subscribes.
    snacks[0].variant = 'danger';
    expect(shown('app-snack')).toEqual(['snack 0', 'snack 1', 'snack 2']);

    snacks[1].dismiss();
    // The second call finds the subject completed, so nothing is removed twice.
    snacks[1].dismiss();

    expect(shown('app-snack')).toEqual(['snack 0', 'snack 2']);
    expect(shown('.kvu-snack.kvu-snack-danger')).toEqual(['snack 0']);
  });
});

describe('SnackStore', () => {
  it('counts as hovered only while it is not minified', () => {
    const store = new SnackStore();
    const look = () => [store.minified(), store.hovered()];

    store.minify();
    store.hover(true);
    expect(look()).toEqual([true, false]);
    // Enlarging alone doesn't bring the hover back; `expand` sets both.
    store.enlarge();
    expect(look()).toEqual([false, false]);
    store.expand();
    expect(look()).toEqual([false, true]);
  });
});

describe('The card of a snack', () => {
  @Component({
    imports: [SnackCardComponent],
    providers: [SnackStore],
    template: `<app-snack-card>
      <button slot="buttons" (click)="snack.minify()">Minimize</button>
    </app-snack-card>`,
  })
  class Snack {
    readonly snack = inject(SnackStore);
  }

  async function open() {
    const content = TestBed.createComponent(Snack);
    const root: HTMLElement = content.nativeElement;
    document.body.append(root);
    await content.whenStable();
    // The card's own icon button comes before the projected one in the DOM.
    const [icon, minimize] = root.querySelectorAll('button');
    return { root, icon, minimize, snack: content.componentInstance.snack };
  }

  it('keeps its buttons while the focus is on them, wherever the pointer goes', async () => {
    const { root, icon, snack } = await open();
    vi.useFakeTimers();
    const isUsed = async () => {
      // Longer than the 100 ms for which the card waits before it passes a change on.
      await vi.advanceTimersByTimeAsync(200);
      return snack.hovered();
    };

    icon.focus();
    expect(await isUsed()).toBe(true);
    // The pointer is gone, but the card still finds the focus on its icon and reports itself as
    // used.
    root.querySelector('.card')!.dispatchEvent(new MouseEvent('mouseleave'));
    expect(await isUsed()).toBe(true);
    icon.blur();
    expect(await isUsed()).toBe(false);
    vi.useRealTimers();
  });

  it('keeps the focus when it is made small by keyboard', async () => {
    const { icon, minimize } = await open();
    minimize.focus();
    minimize.click();
    // The focus moves only after the next render, so it has to be waited for.
    await vi.waitFor(() => expect(document.activeElement).toBe(icon));
  });
});
