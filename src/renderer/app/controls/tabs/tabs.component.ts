import {
  ChangeDetectionStrategy,
  Component,
  type ElementRef,
  afterRenderEffect,
  booleanAttribute,
  computed,
  contentChildren,
  effect,
  input,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { IconComponent } from '../icon/icon.component';
import { type Overflow, overflowOf, scrollToShow } from './strip-scroll';
import { TabItemComponent } from './tab-item.component';

const PAGE_PX = 200;
const MARGIN_PX = 80;

/** Moves from tab to tab, as a key says. */
const steps: Record<string, (index: number, last: number) => number> = {
  ArrowRight: (index, last) => (index === last ? 0 : index + 1),
  ArrowLeft: (index, last) => (index === 0 ? last : index - 1),
  Home: () => 0,
  End: (_index, last) => last,
};

/** A strip of tabs with the content of one of them below it. */
@Component({
  selector: 'tabs',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IconComponent],
  templateUrl: './tabs.component.html',
  styleUrl: './tabs.component.css',
  host: { '(window:resize)': 'checkOverflow()' },
})
export class TabsComponent {
  /** The heads share the width of the strip. */
  readonly stretch = input(false, { transform: booleanAttribute });
  /** Counts when the tabs are first shown. */
  readonly defaultTabIndex = input(0);

  protected readonly tabItems = contentChildren(TabItemComponent);
  protected readonly overflow = signal<Overflow>({ left: false, right: false });
  private readonly strip = viewChild.required<ElementRef<HTMLElement>>('strip');

  /** The position stays when tabs come and go; where no tab is left, the first one takes over. */
  private readonly chosenIndex = linkedSignal<number, number>({
    source: this.defaultTabIndex,
    computation: (index, previous) => previous?.value ?? index,
  });
  protected readonly currentIndex = computed(() => {
    const index = this.chosenIndex();
    return index in this.tabItems() ? index : 0;
  });

  constructor() {
    effect(() => this.tabItems().forEach((item, index) => item.isActive.set(index === this.currentIndex())));
    afterRenderEffect(() => {
      this.tabItems();
      this.checkOverflow();
    });
  }

  scrollForwards(): void {
    this.scrollBy(PAGE_PX);
  }

  scrollBackwards(): void {
    this.scrollBy(-PAGE_PX);
  }

  protected select(index: number): void {
    this.chosenIndex.set(index);
    this.tabItems()[index].onSelect.emit();
    this.bringIntoView(index);
  }

  protected onKey(event: KeyboardEvent): void {
    const step = steps[event.key];
    if (!step) return;
    event.preventDefault();
    const index = step(this.currentIndex(), this.tabItems().length - 1);
    this.headAt(index).focus({ preventScroll: true });
    this.select(index);
  }

  /** A wheel that turns up and down moves the strip, not the page. */
  protected onWheel(event: WheelEvent): void {
    if (event.deltaY === 0) return;
    event.preventDefault();
    this.strip().nativeElement.scrollLeft += event.deltaY + event.deltaX;
  }

  protected checkOverflow(): void {
    this.overflow.set(overflowOf(this.strip().nativeElement));
  }

  private bringIntoView(index: number): void {
    const { scrollLeft, clientWidth } = this.strip().nativeElement;
    const { offsetLeft, offsetWidth } = this.headAt(index);
    const distance = scrollToShow(
      { start: offsetLeft, end: offsetLeft + offsetWidth },
      { start: scrollLeft, end: scrollLeft + clientWidth },
      MARGIN_PX,
    );
    if (distance !== 0) this.scrollBy(distance);
  }

  private headAt(index: number): HTMLElement {
    return this.strip().nativeElement.children[index] as HTMLElement;
  }

  private scrollBy(left: number): void {
    this.strip().nativeElement.scrollBy({ left, behavior: 'smooth' });
  }
}
