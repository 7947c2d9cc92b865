/** The room that every simulated camera films, in pixels of its picture: as wide as the widest camera sees it. */
export const room: Area = { x: 0, y: 0, width: 3840, height: 1080 };

/** What a camera with an ordinary lens sees of it. */
export const middleOfRoom: Area = { x: 960, y: 0, width: 1920, height: 1080 };

export interface Area {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/** A camera's picture as a page draws it. */
export interface CameraView {
  readonly area: Area;
  /** In the words of CSS. */
  readonly filter: string;
  /** Laid over the picture: the colour of light that is taken for white. */
  readonly tint: string;
}

export interface Direction {
  /** 1 shows all that the lens sees. */
  readonly zoom: number;
  /** From -1 at one end to 1 at the other, right and up. */
  readonly pan: number;
  readonly tilt: number;
}

/** How far each level is from the factory's, by the length of its slider. */
export interface Levels {
  readonly brightness?: number;
  readonly contrast?: number;
  readonly saturation?: number;
  readonly warmth?: number;
}

export function viewOf(lens: Area, { zoom, pan, tilt }: Direction, levels: Levels): CameraView {
  const { brightness = 0, contrast = 0, saturation = 0, warmth = 0 } = levels;
  const width = lens.width / zoom;
  const height = lens.height / zoom;
  const opacity = Math.min(0.5, Math.abs(warmth));
  return {
    area: {
      x: lens.x + ((lens.width - width) * (1 + pan)) / 2,
      y: lens.y + ((lens.height - height) * (1 - tilt)) / 2,
      width,
      height,
    },
    filter: filterOf({ brightness, contrast, saturate: 2 * saturation }),
    tint: `rgb(${warmth > 0 ? '255 170 80' : '80 150 255'} / ${opacity})`,
  };
}

/** Levels as the factory left them cost no work. */
const filterOf = (changes: Record<string, number>): string =>
  Object.entries(changes)
    .filter(([, change]) => change !== 0)
    .map(([name, change]) => `${name}(${1 + change})`)
    .join(' ') || 'none';

interface Range {
  readonly min: number;
  readonly max: number;
}

/** Where a value lies between the ends: from -1 to 1. */
export const position = ({ min, max }: Range, value: number): number =>
  max === min ? 0 : (2 * (value - min)) / (max - min) - 1;

export const difference = ({ min, max }: Range, value: number, factory: number): number =>
  (value - factory) / (max - min || 1);

const hex = (id: number) => id.toString(16).padStart(4, '0');

/** Browsers add what tells one product from another. */
export const inputLabel = (name: string, vendorId: number, productId: number): string =>
  `${name} (${hex(vendorId)}:${hex(productId)})`;
