/** The icon for a battery level; a device that has told none yet gets the empty one. */
export function getbatteryIcon(level = -1): string {
  if (!(level > 5)) return 'icon-battery-level-0';
  if (level <= 25) return 'icon-battery-level-25';
  if (level <= 50) return 'icon-battery-level-50';
  if (level <= 90) return 'icon-battery-level-75';
  return 'icon-battery-level-100';
}
