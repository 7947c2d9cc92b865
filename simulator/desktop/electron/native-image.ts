/*
 * Holds images as the bytes of a PNG file plus a size, without decoding any pixels. The size is
 * read from the file's header, and resizing makes a new image with the same bytes and another
 * size. Whatever doesn't start as a PNG gets the size 0 by 0.
 */
import type * as Electron from 'electron';
import { readFileSync } from 'node:fs';

type Simulated = 'getSize' | 'isEmpty' | 'resize' | 'toDataURL';

/**
 * The eight bytes that each PNG file begins with.
 */
const pngMark = Buffer.from('89504e470d0a1a0a', 'hex');

/** A PNG file as it is; a new size is noted and left to whoever draws it. */
export class NativeImage implements Pick<Electron.NativeImage, Simulated> {
  constructor(
    private readonly file: Buffer,
    private readonly size: Electron.Size = sizeOf(file),
  ) {}

  isEmpty = (): boolean => this.file.length === 0;
  /**
   * A copy, so that callers can't change the image's own size.
   */
  getSize = (): Electron.Size => ({ ...this.size });
  /**
   * Gives the original bytes, even after a resize.
   */
  toDataURL = (): string => `data:image/png;base64,${this.file.toString('base64')}`;

  resize({ width, height }: Electron.ResizeOptions): Electron.NativeImage {
    // Keeps the proportions when one side is missing: 200 by 100 has the ratio 2, so a width of 50
    // gives a height of 25. An empty image yields 0 / 0, which is NaN, and so takes 1.
    const ratio = this.size.width / this.size.height || 1;
    const size = {
      width: width ?? Math.round((height ?? this.size.height) * ratio),
      height: height ?? Math.round((width ?? this.size.width) / ratio),
    };
    return new NativeImage(this.file, size) as unknown as Electron.NativeImage;
  }
}

function sizeOf(file: Buffer): Electron.Size {
  if (!file.subarray(0, 8).equals(pngMark)) return { width: 0, height: 0 };
  // A PNG's header chunk comes first and holds width and height as big-endian numbers at these
  // offsets.
  return { width: file.readUInt32BE(16), height: file.readUInt32BE(20) };
}

const fromFile = (file: Buffer): Electron.NativeImage =>
  new NativeImage(file) as unknown as Electron.NativeImage;

export const nativeImage = {
  createEmpty: () => fromFile(Buffer.alloc(0)),
  // The data follows the first comma; without one, the index -1 becomes 0 and the whole text is
  // decoded.
  createFromDataURL: (url) => fromFile(Buffer.from(url.slice(url.indexOf(',') + 1), 'base64')),
  createFromPath(path) {
    try {
      return fromFile(readFileSync(path));
    } catch {
      return fromFile(Buffer.alloc(0)); // as Electron does for a missing file
    }
  },
} satisfies Partial<typeof Electron.nativeImage>;

export const imageOf = (image: Electron.NativeImage | string): Electron.NativeImage =>
  typeof image === 'string' ? nativeImage.createFromPath(image) : image;
