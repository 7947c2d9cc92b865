import { type Point, type Rectangle, type Size } from 'electron';

const between = (low: number, value: number, high: number): number => Math.max(low, Math.min(value, high));

/**
 * Where a window goes that belongs to the tray icon: against the taskbar's edge of the work area, one icon's size
 * before the icon. The taskbar is taken to be at the edge that the icon is nearest to or beyond, which also holds
 * when it hides itself.
 */
export function placeAtTrayIcon(icon: Rectangle, window: Size, workArea: Rectangle): Point {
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
  return { x: Math.round(x), y: Math.round(y) };
}
