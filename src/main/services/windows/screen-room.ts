/*
 * Plain arithmetic for placing rectangles on a screen: the results come from the arguments alone,
 * which stay unchanged.
 */
import { type Rectangle, type Size } from 'electron';

/**
 * If low is above high, low wins: between(0, 5, -3) is 0.
 */
export const between = (low: number, value: number, high: number): number =>
  Math.max(low, Math.min(value, high));

/** As much of the size as there is room for. */
export const fitted = ({ width, height }: Size, room: Size): Size => ({
  width: Math.min(width, room.width),
  height: Math.min(height, room.height),
});

export const centred = ({ width, height }: Size, area: Rectangle): Rectangle => ({
  x: Math.round(area.x + (area.width - width) / 2),
  y: Math.round(area.y + (area.height - height) / 2),
  width,
  height,
});

/** In square pixels. */
export function overlap(one: Rectangle, other: Rectangle): number {
  const width = Math.min(one.x + one.width, other.x + other.width) - Math.max(one.x, other.x);
  const height = Math.min(one.y + one.height, other.y + other.height) - Math.max(one.y, other.y);
  // Rectangles apart in both directions have two negative lengths, say -10 and -20, whose bare
  // product would pass for 200 shared pixels.
  return Math.max(0, width) * Math.max(0, height);
}
