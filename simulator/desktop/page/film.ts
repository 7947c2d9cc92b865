import type { Area, CameraView } from '../../kit/camera-view';
import { room } from '../../kit/camera-view';
import people from './people.svg';
import wall from './room.svg';

const PICTURES_PER_SECOND = 15;
const WIDTH = 1920;

/** Drawn once for all films of the page: a browser would draw a vector picture anew each time. */
let layers: ImageBitmap[] = [];

async function drawLayers(): Promise<void> {
  layers = await Promise.all(
    [wall, people].map(async (svg) => {
      const image = new Image(room.width, room.height);
      image.src = `data:image/svg+xml,${encodeURIComponent(svg)}`;
      await image.decode();
      return createImageBitmap(image);
    }),
  );
}

/** What a camera delivers: the room as it sees it, with people who never sit quite still. */
export class Film {
  readonly stream: MediaStream;
  private readonly canvas = document.createElement('canvas');
  private readonly track: MediaStreamTrack;
  private readonly timer: number;
  /** The shape that the page has asked for. */
  private wantedRatio?: number;

  /** @param onEnd called when the page wants no more of it */
  constructor(
    public view: CameraView,
    label: string,
    private readonly onEnd: () => void,
  ) {
    this.fit();
    this.stream = this.canvas.captureStream(PICTURES_PER_SECOND);
    [this.track] = this.stream.getVideoTracks();
    Object.defineProperty(this.track, 'label', { value: label });
    this.track.applyConstraints = async ({ aspectRatio } = {}) => {
      this.wantedRatio = typeof aspectRatio === 'object' ? aspectRatio.exact : aspectRatio;
    };
    if (!layers.length) void drawLayers();
    this.timer = window.setInterval(() => this.draw(), 1000 / PICTURES_PER_SECOND);
    this.draw();
  }

  /** The camera is gone. */
  tear(): void {
    clearInterval(this.timer);
    if (this.track.readyState === 'ended') return;
    this.track.stop();
    this.track.dispatchEvent(new Event('ended'));
  }

  /** What the camera shows can change its shape: it may cut out a whiteboard. */
  private fit(): void {
    const { width, height } = this.view.area;
    const size = { width: WIDTH, height: Math.round(WIDTH / (this.wantedRatio ?? width / height)) };
    if (this.canvas.height !== size.height) Object.assign(this.canvas, size);
  }

  private draw(): void {
    if (this.track.readyState === 'ended') return this.onEnd();
    this.fit();
    const { width, height } = this.canvas;
    const context = this.canvas.getContext('2d')!;
    const { filter, tint } = this.view;
    const area = this.seen();
    const scale = width / area.width;
    context.filter = filter;
    context.setTransform(scale, 0, 0, scale, -area.x * scale, -area.y * scale);
    layers.forEach((layer, depth) => {
      const sway = depth * 6 * Math.sin(performance.now() / 900);
      context.drawImage(layer, sway, 0);
    });
    context.filter = 'none';
    context.setTransform(1, 0, 0, 1, 0, 0);
    context.fillStyle = tint;
    context.fillRect(0, 0, width, height);
  }

  /** A page may want another shape than the camera's: it gets the middle. */
  private seen(): Area {
    const { x, y, width, height } = this.view.area;
    const ratio = this.canvas.width / this.canvas.height;
    const seenWidth = Math.min(width, height * ratio);
    const seenHeight = seenWidth / ratio;
    return {
      x: x + (width - seenWidth) / 2,
      y: y + (height - seenHeight) / 2,
      width: seenWidth,
      height: seenHeight,
    };
  }
}
