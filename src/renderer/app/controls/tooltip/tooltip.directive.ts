/*
 * Shows a text in an overlay beside its element and describes the element with the same text for
 * screen readers. The description follows the input whether or not the tooltip is open; the
 * overlay exists only between `show` and `hide`. `overlayRef` tells which of the two holds, and
 * every way of closing ends in `hide`.
 */
import { AriaDescriber } from '@angular/cdk/a11y';
import { type ConnectedPosition, Overlay, type OverlayRef } from '@angular/cdk/overlay';
import { ComponentPortal } from '@angular/cdk/portal';
import { DestroyRef, Directive, ElementRef, effect, inject, input } from '@angular/core';
import { TooltipComponent } from './tooltip.component';

export type TooltipPlacement = 'top' | 'bottom' | 'left' | 'right' | 'bottom-left';

/**
 * In pixels, between element and tooltip, and also kept free at the edge of the viewport.
 */
const GAP = 8;

/**
 * The middle of the tooltip's lower edge is laid on the middle of the element's upper edge, then
 * moved up by 8.
 */
const above: ConnectedPosition = {
  originX: 'center',
  originY: 'top',
  overlayX: 'center',
  overlayY: 'bottom',
  offsetY: -GAP,
};
const below: ConnectedPosition = {
  originX: 'center',
  originY: 'bottom',
  overlayX: 'center',
  overlayY: 'top',
  offsetY: GAP,
};
const before: ConnectedPosition = {
  originX: 'start',
  originY: 'center',
  overlayX: 'end',
  overlayY: 'center',
  offsetX: -GAP,
};
const after: ConnectedPosition = {
  originX: 'end',
  originY: 'center',
  overlayX: 'start',
  overlayY: 'center',
  offsetX: GAP,
};
/**
 * Left edges aligned in left-to-right text; the distance downwards is taken over from `below`.
 */
const belowFromStart: ConnectedPosition = { ...below, originX: 'start', overlayX: 'start' };

/** The wished place first, then where there is room. */
const positions: Record<TooltipPlacement, ConnectedPosition[]> = {
  top: [above, below],
  bottom: [below, above],
  left: [before, after, above, below],
  right: [after, before, above, below],
  'bottom-left': [belowFromStart, above],
};

/** A short explanation, shown while the pointer or the keyboard focus is on the element. Empty: none. */
@Directive({
  selector: '[appTooltip]',
  exportAs: 'appTooltip',
  host: {
    '(mouseenter)': 'show()',
    '(mouseleave)': 'hide()',
    '(focusin)': 'showForKeyboard($event)',
    '(focusout)': 'hide()',
    '(keydown.escape)': 'hide()',
  },
})
export class TooltipDirective {
  readonly appTooltip = input<string | null | undefined>('');
  readonly tooltipPlacement = input<TooltipPlacement>('top');

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef);
  private readonly overlay = inject(Overlay);
  private readonly describer = inject(AriaDescriber);
  private overlayRef?: OverlayRef;

  constructor() {
    effect((onCleanup) => {
      const text = this.appTooltip();
      if (!text) return this.hide();
      const host = this.element.nativeElement;
      this.describer.describe(host, text);
      // Removes the very text that was added, before the next one is described and when the
      // directive goes.
      onCleanup(() => this.describer.removeDescription(host, text));
    });
    // The overlay isn't a child of the element and wouldn't go with it.
    inject(DestroyRef).onDestroy(() => this.hide());
  }

  show(): void {
    const text = this.appTooltip();
    // Pointer and focus may both ask. A second overlay would replace the reference to the first,
    // which nothing could then close.
    if (!text || this.overlayRef) return;
    this.overlayRef = this.overlay.create({
      positionStrategy: this.overlay
        .position()
        .flexibleConnectedTo(this.element)
        .withPositions(positions[this.tooltipPlacement()])
        .withViewportMargin(GAP),
      scrollStrategy: this.overlay.scrollStrategies.close(),
    });
    const tooltip = this.overlayRef.attach(new ComponentPortal(TooltipComponent));
    tooltip.setInput('text', text);
    // Until it has found its place it may lie on the element, and would take a quick press from it.
    this.overlayRef.overlayElement.style.pointerEvents = 'none';
    // Scrolling detaches the overlay without asking here. Unless the reference is cleared then,
    // `show` would take the tooltip for open and do nothing.
    this.overlayRef.detachments().subscribe(() => this.hide());
  }

  /** A click leaves the focus behind, and a dialog brings it back: then nobody asks for an explanation. */
  protected showForKeyboard({ target }: FocusEvent): void {
    if ((target as Element).matches(':focus-visible')) this.show();
  }

  hide(): void {
    const overlayRef = this.overlayRef;
    // Cleared before disposing, because that reports a detachment and calls `hide` again; the
    // second call then finds nothing to do.
    this.overlayRef = undefined;
    overlayRef?.dispose();
  }
}
