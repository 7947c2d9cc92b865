/*
 * Drives a `CameraStream` by hand through refusals, take-overs, ended tracks and lending. `watch`
 * builds one on a fake streams service that leaves each request for a picture open until the test
 * answers it with `film` or `refuse`. The tests then compare the number of requests and the
 * current step, mostly after `settled` has let the promises run.
 */
import { enumStreamType } from '@shared/models';
import { type Preview } from './streams.service';
import { CameraError, enumCameraError } from './camera-errors';
import { CameraStream, type TakeOver } from './camera-stream';

const preview: Preview = { id: 'p', deviceId: '1', deviceName: 'Cam', streamType: enumStreamType.Main };

/** A camera whose picture comes, or doesn't, when the test says so. */
function watch(takeOver?: TakeOver) {
  // One entry for each request for a picture, so the length counts the attempts and the last entry
  // is the current one.
  const asked: { resolve(stream: MediaStream): void; reject(reason: Error): void }[] = [];
  const camera = new CameraStream(
    {
      follow: () => undefined,
      addStream: async () => undefined,
      endStream: () => undefined,
      getStreamByDeviceId: () =>
        new Promise((resolve, reject) => {
          asked.push({ resolve, reject });
        }),
    },
    preview,
    takeOver,
  );
  const refuse = () => asked.at(-1)!.reject(new CameraError(enumCameraError.DEVICE_OCCUPIED));
  const film = () => {
    // A real EventTarget, because `CameraStream` listens for `ended` and removes that listener
    // through an abort signal.
    const track = Object.assign(new EventTarget(), { stop: vi.fn() });
    const tracks = () => [track];
    asked.at(-1)!.resolve({ getTracks: tracks, getVideoTracks: tracks } as unknown as MediaStream);
    return track;
  };
  const step = () => camera.picture().step;
  return { camera, asked, refuse, film, step };
}

/**
 * The timeout fires after the pending promise callbacks, so an answered `load` has run to its end
 * by then.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

describe('CameraStream', () => {
  it('tries again when the camera became free while it was being refused', async () => {
    const { camera, asked, refuse, step } = watch();
    // The constructor's attempt is still open, so this is only remembered. The refusal then starts
    // a second attempt instead of stopping, which makes two requests.
    camera.onStreaming(false);
    refuse();
    await settled();
    expect([asked.length, step()]).toEqual([2, 'loading']);
    // Nothing was reported free during the second attempt, so this refusal stays. The next idle
    // report starts the third.
    refuse();
    await settled();
    expect([asked.length, step()]).toEqual([2, 'stopped']);
    camera.onStreaming(false);
    expect([asked.length, step()]).toEqual([3, 'loading']);
  });

  it('lets go of a picture that arrives after another preview has taken over', async () => {
    const { camera, film } = watch();
    // Gives up the open attempt. The stream that `film` delivers afterwards is stopped rather than
    // shown, and the reason set here remains.
    camera.onPaused(true);
    const track = film();
    await settled();
    expect(track.stop).toHaveBeenCalled();
    expect(camera.picture()).toEqual({ step: 'stopped', reason: enumCameraError.DEVICE_USED_IN_APP });
  });

  it('does not ask for the picture when it has ended while it was taking over', async () => {
    const { camera, asked } = watch('here');
    // With a take-over, `load` waits for `addStream` first. Ending it during that wait aborts the
    // attempt before it can ask for a picture.
    camera.end();
    await settled();
    expect(asked).toHaveLength(0);
  });

  it('asks for the picture again when the camera ends it, but not when it ended it itself', async () => {
    const { camera, asked, film } = watch();
    const track = film();
    await settled();
    track.dispatchEvent(new Event('ended'));
    // `load` asks for the picture synchronously when nothing is taken over, so there is no need to
    // settle first.
    expect(asked).toHaveLength(2);
    camera.end();
    track.dispatchEvent(new Event('ended'));
    expect(asked).toHaveLength(2);
  });

  it('lends the camera once it is idle, and has it back afterwards, unless another preview has it', async () => {
    const { camera, asked, film, step } = watch();
    const track = film();
    await settled();
    const isUsed = vi.fn();
    let giveBack = () => {};
    // `lend` stops the picture before its first await, so the track can be checked straight away.
    const lending = camera.lend(() => {
      isUsed();
      return new Promise((resolve) => (giveBack = resolve));
    });
    expect(track.stop).toHaveBeenCalled();
    // Still in use, so the borrower goes on waiting. Only the report of false, or the timeout of 3
    // s, lets it begin.
    camera.onStreaming(true);
    await settled();
    expect(isUsed).not.toHaveBeenCalled();
    camera.onStreaming(false);
    await settled();
    expect(isUsed).toHaveBeenCalled();
    // While the camera is lent, idle reports go to the borrower and don't start a new attempt.
    camera.onStreaming(false);
    expect([asked.length, step()]).toEqual([1, 'stopped']);
    giveBack();
    await lending;
    expect([asked.length, step()]).toEqual([2, 'loading']);

    // The pause during the loan aborts the attempt that `lend` checks at its end, so the picture
    // isn't asked for again until `onReady`.
    await camera.lend(async () => camera.onPaused(true));
    expect(asked).toHaveLength(2);
    camera.onReady();
    expect(asked).toHaveLength(3);
  });
});
