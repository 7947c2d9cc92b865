import { setWasmPaths } from '@tensorflow/tfjs-backend-wasm';
import '@tensorflow/tfjs-backend-webgl';
import { type GraphModel, loadGraphModel } from '@tensorflow/tfjs-converter';
import { type Tensor, type Tensor4D, dispose, setBackend, tensor4d } from '@tensorflow/tfjs-core';
import type { HeadModelAnswer, HeadModelRequest, IDetectedFace } from './head-model';

const HEAD = 0;
const LOWEST_SCORE = 0.2;

let model: GraphModel;
/** As large as the pictures that the model takes. */
let canvas: OffscreenCanvasRenderingContext2D;
/** Those of the picture that is looked at. Room for them is made once: that takes longer than to fill it. */
let colors: Float32Array;

/** Its answers come in the order of the requests; whoever asks waits for each. */
addEventListener('message', ({ data }: MessageEvent<HeadModelRequest>) => {
  void answer(data).then((told) => postMessage(told));
});

async function answer(request: HeadModelRequest): Promise<HeadModelAnswer> {
  try {
    if (request instanceof VideoFrame) return { faces: await detect(request) };
    setWasmPaths(request.runtime);
    await setBackend(hasGraphicsCard() ? 'webgl' : 'wasm');
    model = await loadGraphModel(request.model);
    const [, height, width] = model.inputs[0].shape!;
    canvas = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true })!;
    colors = new Float32Array(height * width * 3);
    return { faces: [] };
  } catch (error) {
    return { failure: String(error) };
  }
}

/** Where the browser only emulates one, the processor is several times as fast. */
function hasGraphicsCard(): boolean {
  const gl = new OffscreenCanvas(1, 1).getContext('webgl2');
  const renderer = String(
    gl?.getParameter(gl.getExtension('WEBGL_debug_renderer_info')?.UNMASKED_RENDERER_WEBGL ?? gl.RENDERER),
  );
  return !!gl && !/swiftshader|llvmpipe|software|basic render/i.test(renderer);
}

async function detect(picture: VideoFrame): Promise<IDetectedFace[]> {
  const input = inputOf(squeezed(picture));
  const started = performance.now();
  const outputs = (await model.executeAsync(input)) as Tensor[];
  const [boxes, scores, classes] = await Promise.all(outputs.slice(0, 3).map((output) => output.data()));
  const time = performance.now() - started;
  dispose([input, ...outputs]);
  return Array.from(classes, (kind, row) => ({ kind, row, score: scores[row] }))
    .filter(({ kind, score }) => kind === HEAD && score > LOWEST_SCORE)
    .map(({ row, score }) => ({
      coords: Array.from(boxes.slice(4 * row, 4 * row + 4)) as [number, number, number, number],
      confidence: score.toFixed(2),
      time,
    }));
}

function squeezed(picture: VideoFrame): ImageData {
  const { height, width } = canvas.canvas;
  canvas.drawImage(picture, 0, 0, width, height);
  picture.close();
  return canvas.getImageData(0, 0, width, height);
}

/** One picture, without its transparency, and with colours from 0 to 1. */
function inputOf({ data, height, width }: ImageData): Tensor4D {
  for (let from = 0, to = 0; from < data.length; from += 4, to += 3) {
    colors[to] = data[from] / 255;
    colors[to + 1] = data[from + 1] / 255;
    colors[to + 2] = data[from + 2] / 255;
  }
  return tensor4d(colors, [1, height, width, 3]);
}
