/*
 * Tests the detection loop with a worker that answers on demand, and with fake timers. `start`
 * loads a model by answering its first request; after that each `answer` settles one picture and
 * moves time on, so that the loop can ask for the next. The counter `asked` shows whether it did.
 */
import { TestBed } from '@angular/core/testing';
import { installBridge } from '../../../testing/fake-bridge';
import { DetectionService } from './detection.service';
import { type HeadModelAnswer } from './head-model';

/** Answers when the test wants it to. */
class FakeWorker {
  /**
   * Not emptied between tests, so `start` takes the last one, which `initModel` has just created.
   */
  static all: FakeWorker[] = [];
  onmessage?: (event: { data: HeadModelAnswer }) => void;
  asked = 0;
  isEnded = false;

  constructor() {
    FakeWorker.all.push(this);
  }

  postMessage(): void {
    this.asked++;
  }

  terminate(): void {
    this.isEnded = true;
  }

  async answer(data: HeadModelAnswer): Promise<void> {
    this.onmessage!({ data });
    // Long enough for the next animation frame, in which the loop sends another picture.
    await vi.advanceTimersByTimeAsync(50);
  }
}

describe('DetectionService', () => {
  const video = { paused: false, ended: false } as HTMLVideoElement;
  const head = { coords: [0, 0, 0.1, 0.1], confidence: '0.50', time: 1 } as const;
  const nothing: HeadModelAnswer = { faces: [] };

  async function start(detection: DetectionService) {
    // Awaiting this at once would never end: the model has loaded only when the worker answers,
    // one line further on.
    const loading = detection.initModel('model.json');
    const worker = FakeWorker.all.at(-1)!;
    await worker.answer(nothing);
    await loading;
    return worker;
  }

  beforeEach(() => {
    installBridge();
    vi.useFakeTimers();
    vi.stubGlobal('Worker', FakeWorker);
    vi.stubGlobal('VideoFrame', class {});
    TestBed.configureTestingModule({ providers: [DetectionService] });
  });

  afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });

  it('takes the next picture when the last one is done, and leaves a former video to itself', async () => {
    const detection = TestBed.inject(DetectionService);
    const first = await start(detection);
    void detection.detectVideo(video);
    // Many frames pass, but the loop waits for its answer and sends no second picture.
    await vi.advanceTimersByTimeAsync(1000);
    expect(first.asked).toBe(2); // for the model, and for one picture
    await first.answer({ faces: [head] });
    expect(detection.detectedFaces()).toEqual([head]);
    expect(first.asked).toBe(3);

    await start(detection);
    expect(first.isEnded).toBe(true);
    // This answer comes from a replaced model, so its empty list must not displace the head found
    // before.
    await first.answer(nothing);
    expect(detection.detectedFaces()).toEqual([head]);
  });

  it('goes on after a failure, and gives up a model that only fails', async () => {
    const detection = TestBed.inject(DetectionService);
    const worker = await start(detection);
    // The handler is attached at once, so the later failure is never an unhandled rejection.
    const running = detection.detectVideo(video).catch((error: Error) => error.message);
    const broken: HeadModelAnswer = { failure: 'out of memory' };
    // The success in the middle resets the count, so neither pair of failures reaches three. One
    // request for the model, one for the first picture and one after each of these five answers
    // make seven.
    for (const answer of [broken, broken, nothing, broken, broken]) {
      await vi.advanceTimersByTimeAsync(50);
      await worker.answer(answer);
    }
    expect(worker.asked).toBe(7);
    await worker.answer(broken);
    expect(await running).toBe('out of memory');
    expect(worker.asked).toBe(7);
  });
});
