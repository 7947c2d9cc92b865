import { Component, inject, signal } from '@angular/core';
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
    vi.stubGlobal(
      'ResizeObserver',
      class {
        observe(): void {}
        disconnect(): void {}
      },
    );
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
    toasts.confirmBottom('second', { duration: 4000 });

    vi.advanceTimersByTime(3900);
    expect(shown('.toast.confirm-bottom')).toEqual(['second']);
    vi.advanceTimersByTime(100);
    expect(shown('.toast')).toEqual([]);
    vi.useRealTimers();
  });

  it('stacks snacks by age, and removes only the one that is dismissed', () => {
    const snacks: SnackRefAdapter[] = [1, 2, 3].map(() => toasts.toastComponent(Content));
    snacks[0].variant = 'danger';
    expect(shown('app-snack')).toEqual(['snack 0', 'snack 1', 'snack 2']);

    snacks[1].dismiss();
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
    store.enlarge();
    expect(look()).toEqual([false, false]);
    store.expand();
    expect(look()).toEqual([false, true]);
  });
});

it('keeps the buttons of a snack while the focus is on them, wherever the pointer goes', () => {
  const card = TestBed.createComponent(SnackCardComponent);
  const told: boolean[] = [];
  card.componentInstance.hoverChange.subscribe((isUsed) => told.push(isUsed));
  card.detectChanges();
  const root: HTMLElement = card.nativeElement;
  document.body.append(root);

  root.querySelector('button')!.focus();
  root.querySelector('.card')!.dispatchEvent(new MouseEvent('mouseleave'));
  root.querySelector('button')!.blur();

  expect(told).toEqual([true, true, false]);
});

it('keeps the focus in a snack that is made small by keyboard', async () => {
  @Component({
    imports: [SnackCardComponent],
    template: `<app-snack-card [minified]="isSmall()">
      <button slot="buttons" (click)="isSmall.set(true)">Minimize</button>
    </app-snack-card>`,
  })
  class Snack {
    readonly isSmall = signal(false);
  }
  const snack = TestBed.createComponent(Snack);
  const root: HTMLElement = snack.nativeElement;
  document.body.append(root);
  await snack.whenStable();
  const [icon, minimize] = root.querySelectorAll('button');

  minimize.focus();
  minimize.click();
  await snack.whenStable();

  expect(document.activeElement).toBe(icon);
});
