/** A head that was found in one picture. */
export interface IDetectedFace {
  /** Left, top, right and bottom, as parts of the picture's width and height. */
  readonly coords: readonly [number, number, number, number];
  readonly confidence: string;
  /** How long the model took, in milliseconds. */
  readonly time: number;
}

/** First the addresses of the model and of what runs it, then one picture after another. */
export type HeadModelRequest = { readonly model: string; readonly runtime: string } | VideoFrame;
export type HeadModelAnswer = { readonly faces: readonly IDetectedFace[] } | { readonly failure: string };

/** The model that finds heads. It works in a worker: without a graphics card one picture takes a second or two. */
export class HeadModel {
  private readonly worker = new Worker(new URL('./detection.worker', import.meta.url), { type: 'module' });

  /** @param path relative to the page */
  async load(path: string): Promise<void> {
    const absolute = (address: string) => new URL(address, document.baseURI).href;
    await this.ask({ model: absolute(path), runtime: absolute('assets/tensorflow/') });
  }

  detect(picture: VideoFrame): Promise<readonly IDetectedFace[]> {
    return this.ask(picture, [picture]);
  }

  /** What it is still working on gets no answer. */
  end(): void {
    this.worker.terminate();
  }

  private ask(request: HeadModelRequest, handedOver: Transferable[] = []): Promise<readonly IDetectedFace[]> {
    return new Promise((resolve, reject) => {
      const { worker } = this;
      worker.onmessage = ({ data }: MessageEvent<HeadModelAnswer>) =>
        'faces' in data ? resolve(data.faces) : reject(new Error(data.failure));
      worker.onerror = ({ message }) => reject(new Error(message || 'The worker could not be started'));
      worker.postMessage(request, handedOver);
    });
  }
}
