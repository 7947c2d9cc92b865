import { type Display, type Point, type Rectangle, type Size } from 'electron';
import { between, fitted } from './screen-room';

/**
 * Where a tray icon is on Linux, which doesn't tell. At a click the pointer is on it, but the shell may only know where
 * the pointer has left the program's own windows. Tray icons are on panels, so a place elsewhere is such an old one, and
 * the icon is taken to be at the panel's right end.
 */
export function guessTrayIcon(
  pointer: Point,
  { bounds, workArea }: Pick<Display, 'bounds' | 'workArea'>,
): Rectangle {
  const isOnPanel =
    pointer.x !== between(workArea.x, pointer.x, workArea.x + workArea.width - 1) ||
    pointer.y !== between(workArea.y, pointer.y, workArea.y + workArea.height - 1);
  const right = bounds.x + bounds.width - 1;
  const isPanelAbove = workArea.y > bounds.y;
  const corner = { x: right, y: isPanelAbove ? bounds.y : bounds.y + bounds.height - 1 };
  return { ...(isOnPanel ? pointer : corner), width: 1, height: 1 };
}

/**
 * Where a window goes that belongs to the tray icon: against the taskbar's edge of the work area, one icon's size
 * before the icon, and no larger than the work area. The taskbar is taken to be at the edge that the icon is nearest to
 * or beyond, which also holds when it hides itself.
 */
export function placeAtTrayIcon(icon: Rectangle, wanted: Size, workArea: Rectangle): Rectangle {
  const window = fitted(wanted, workArea);
  const left = workArea.x;
  const top = workArea.y;
  const right = workArea.x + workArea.width - window.width;
  const bottom = workArea.y + workArea.height - window.height;
  const beforeIcon = {
    x: between(left, icon.x - icon.width - window.width, right),
    y: between(top, icon.y - icon.height - window.height, bottom),
  };
  const places = [
    { room: workArea.y + workArea.height - (icon.y + icon.height), x: beforeIcon.x, y: bottom },
    { room: icon.y - workArea.y, x: beforeIcon.x, y: top },
    { room: icon.x - workArea.x, x: left, y: beforeIcon.y },
    { room: workArea.x + workArea.width - (icon.x + icon.width), x: right, y: beforeIcon.y },
  ];
  const { x, y } = places.reduce((nearest, place) => (place.room < nearest.room ? place : nearest));
  return { x: Math.round(x), y: Math.round(y), ...window };
}
