import { type Rectangle, type Size } from 'electron';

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
