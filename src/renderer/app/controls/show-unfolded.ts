/** What unfolds at the lower edge of a window would open out of sight. */
export const showUnfolded = (element: Element): void =>
  element.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
