/** Part of a strip, in pixels from its start. */
export interface Stretch {
  readonly start: number;
  readonly end: number;
}

export interface Overflow {
  readonly left: boolean;
  readonly right: boolean;
}

/** On which sides something of the strip is hidden. */
export function overflowOf(strip: Pick<Element, 'scrollLeft' | 'scrollWidth' | 'clientWidth'>): Overflow {
  return {
    left: strip.scrollLeft > 0,
    right: Math.round(strip.scrollWidth - strip.scrollLeft) > strip.clientWidth,
  };
}

/** How far to scroll so that the head stands within the visible part, with a margin to its neighbours. */
export function scrollToShow(head: Stretch, visible: Stretch, margin: number): number {
  const missing = { left: visible.start + margin - head.start, right: head.end - (visible.end - margin) };
  if (missing.left > 0) return -missing.left;
  return Math.max(0, missing.right);
}
