/*
 * Opens a list at a button and reports the position of the chosen row; the marks on the choices
 * are left to the parent. Nothing here moves the focus into the list: keys arrive in `onKey`, and
 * `highlighted` tells which row they have reached. Arrows, Home and End go through the key manager
 * and letters through `TypedWord`, but both end in the manager's `change`, the one place that sets
 * `highlighted`. Opening takes two steps, because the rows can be reached only after they have
 * been rendered.
 */
import { ListKeyManager } from '@angular/cdk/a11y';
import { CdkConnectedOverlay, CdkOverlayOrigin, type ConnectedPosition } from '@angular/cdk/overlay';
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  type ElementRef,
  Injector,
  afterNextRender,
  computed,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IconComponent } from '../icon/icon.component';
import { type IconName } from '../icon/icons';
import { TypedWord } from './typed-word';
import { TooltipDirective, type TooltipPlacement } from '../tooltip/tooltip.directive';

export interface Choice {
  readonly label: string;
  readonly isActive: boolean;
  readonly isDisabled?: boolean;
  /** Stands before the label. */
  readonly icon?: IconName;
  /** A word on its state, at the end of the row. */
  readonly note?: string;
}

let count = 0;

/**
 * In order of preference: 4 pixels below the button, or as far above it where the list doesn't fit
 * below.
 */
const positions: ConnectedPosition[] = [
  { originX: 'start', originY: 'bottom', overlayX: 'start', overlayY: 'top', offsetY: 4 },
  { originX: 'start', originY: 'top', overlayX: 'start', overlayY: 'bottom', offsetY: -4 },
];

/**
 * A button that opens a list to choose from, by pointer and by keyboard: what the form select and the dropdown
 * control have in common.
 */
@Component({
  selector: 'app-choice',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CdkConnectedOverlay, CdkOverlayOrigin, IconComponent, TooltipDirective],
  templateUrl: './choice.component.html',
  styleUrl: './choice.component.css',
})
export class ChoiceComponent {
  readonly choices = input<readonly Choice[]>([]);
  readonly text = input.required<string>();
  readonly disabled = input(false);
  readonly invalid = input(false);
  readonly labelledBy = input<string>();
  /** A press on the button of an open list closes it; otherwise the list stays open. */
  readonly toggles = input(true);
  readonly tooltipPlacement = input<TooltipPlacement>('left');
  readonly hasTooltip = input(true);

  /** The position of the chosen row. */
  readonly choose = output<number>();

  protected readonly id = `choice-${++count}`;
  protected readonly positions = positions;
  protected readonly isOpen = signal(false);
  protected readonly width = signal(0);
  protected readonly isCut = signal(false);
  /** The row that the keyboard has reached. */
  protected readonly highlighted = signal(-1);
  protected readonly active = computed(() => this.choices().find(({ isActive }) => isActive));
  protected readonly tooltip = computed(() =>
    this.hasTooltip() && this.isCut() && !this.disabled() && !this.isOpen() ? this.text() : '',
  );

  private readonly injector = inject(Injector);
  private readonly button = viewChild.required<ElementRef<HTMLElement>>('button');
  private readonly label = viewChild.required<ElementRef<HTMLElement>>('label');
  private readonly list = viewChild<ElementRef<HTMLElement>>('list');
  /**
   * The key manager passes over items whose `disabled` is true, so that is all it is given of a
   * choice.
   */
  private readonly rows = computed(() => this.choices().map(({ isDisabled }) => ({ disabled: isDisabled })));
  private readonly keys = new ListKeyManager(this.rows, this.injector).withHomeAndEnd();
  private readonly word = new TypedWord();

  constructor() {
    this.keys.change.pipe(takeUntilDestroyed()).subscribe((index) => {
      this.highlighted.set(index);
      this.rowAt(index)?.scrollIntoView?.({ block: 'nearest' });
    });
    inject(DestroyRef).onDestroy(() => this.keys.destroy());
  }

  protected onPress(): void {
    if (this.isOpen() && this.toggles()) this.close();
    else this.open();
  }

  /**
   * While the list is closed only the vertical arrows count. Enter and space are left to the
   * button, whose click opens the list.
   */
  protected onKey(event: KeyboardEvent): void {
    if (!this.isOpen()) {
      if (!['ArrowDown', 'ArrowUp'].includes(event.key)) return;
      event.preventDefault();
      return this.open();
    }
    if (event.key === 'Tab') return this.close();
    if (event.key === 'Escape') {
      event.preventDefault(); // the dialog around it stays open
      return this.close();
    }
    // A space within a word that is being typed belongs to that word; otherwise it chooses like
    // Enter. Without `preventDefault`, Enter would also click the button and open the list again
    // that `take` has just closed.
    if (event.key === 'Enter' || (event.key === ' ' && !this.word.isGoingOn(event))) {
      event.preventDefault();
      return this.take(this.highlighted());
    }
    // Named keys such as `ArrowDown` are longer than one character. Shortcuts are no typing
    // either.
    if (event.key.length > 1 || event.ctrlKey || event.altKey || event.metaKey)
      return this.keys.onKeydown(event);
    event.preventDefault();
    // At once: Enter may follow. A row that can't be chosen begins with nothing.
    const labels = this.choices().map(({ label, isDisabled }) => (isDisabled ? '' : label));
    this.keys.setActiveItem(this.word.add(event, labels, this.highlighted()));
  }

  /**
   * A disabled row, or a position without a choice such as -1, changes nothing and leaves the list
   * open.
   */
  protected take(index: number): void {
    if (!this.choices()[index] || this.choices()[index].isDisabled) return;
    this.close();
    this.choose.emit(index);
  }

  protected close(): void {
    this.isOpen.set(false);
  }

  /**
   * The button lies outside the overlay too, but its click belongs to `onPress`. Closed here
   * first, the list would be opened again there.
   */
  protected onPressOutside(event: MouseEvent): void {
    if (!this.button().nativeElement.contains(event.target as Node)) this.close();
  }

  protected measure(): void {
    const { scrollWidth, clientWidth } = this.label().nativeElement;
    this.isCut.set(scrollWidth > clientWidth);
  }

  /**
   * The list gets the width that the button has at this moment. The injector is passed along
   * because this runs in event handlers, outside an injection context.
   */
  private open(): void {
    this.width.set(this.button().nativeElement.offsetWidth);
    this.isOpen.set(true);
    const active = this.choices().findIndex(({ isActive }) => isActive);
    afterNextRender({ write: () => this.showFrom(active) }, { injector: this.injector });
  }

  /**
   * Without a chosen row `active` is -1: the first row is highlighted and the list starts at its
   * top. Otherwise the chosen row is brought to the upper edge, 5 pixels further than its own
   * offset: 120 gives 125. This comes after `setActiveItem`, whose handler scrolls as well.
   */
  private showFrom(active: number): void {
    this.keys.setActiveItem(Math.max(active, 0));
    const list = this.list()?.nativeElement;
    if (list) list.scrollTop = active < 0 ? 0 : (this.rowAt(active)?.offsetTop ?? 0) + 5;
  }

  private rowAt(index: number): HTMLElement | undefined {
    return this.list()?.nativeElement.children[index] as HTMLElement | undefined;
  }
}
