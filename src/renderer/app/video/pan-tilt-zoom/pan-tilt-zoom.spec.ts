/*
 * Drives PanTiltZoom through a real CameraGuard on a fake channel that records each pan and tilt
 * it is sent and can refuse a number of times. Fake timers let the pauses between tries and the
 * shortest step pass at once.
 */
import { enumPanDirection, enumTiltDirection, type PanTiltRelativeAction } from '@shared/models';
import { CameraGuard } from '../camera-guard';
import { turns } from './movements';
import { PanTiltZoom } from './pan-tilt-zoom';

/**
 * Relies on the order of the list, which begins with Up and Right.
 */
const [up, right] = turns;
const { stop: still, clockwise } = enumPanDirection;
const { stop: level, up: upwards } = enumTiltDirection;

/** A camera that can be made to refuse. */
function start() {
  const camera = { refusals: 0, heard: [] as number[][], onRefused: vi.fn() };
  const ask = async (_channel: string, _id: string, _method: number, action: PanTiltRelativeAction) => {
    camera.heard.push([action.panDirection, action.tiltDirection]);
    // Counts down with each request: 3 gives three refusals and then consent, and below zero it
    // goes on consenting.
    return [camera.refusals-- <= 0];
  };
  const invoke = async () => undefined;
  const owner = { onDestroy: () => undefined };
  const guard = new CameraGuard({ ask, invoke } as never, '1', owner as never);
  const position = new PanTiltZoom(guard, camera.onRefused);
  const tap = (turn: (typeof turns)[number]) => {
    position.move(turn.start);
    position.move(turn.end);
  };
  const move = async (movement: Parameters<typeof position.move>[0]) => {
    position.move(movement);
    // Runs the pauses out, so the movement has been taken or given up when this returns.
    await vi.runAllTimersAsync();
  };
  return { camera, move, tap };
}

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

it('stops the camera though it refuses at first, and gives up in the end', async () => {
  const { camera, move } = start();
  await move(up.start);
  camera.refusals = 3;
  await move(up.end);
  // One start, then three refused stops and the fourth that is taken.
  expect(camera.heard).toEqual([[still, upwards], ...Array(4).fill([still, level])]);
  expect(camera.onRefused).not.toHaveBeenCalled();

  await move(up.start);
  camera.refusals = 1000;
  await move(up.end);
  // All five tries fail, yet the user hears of it once.
  expect(camera.onRefused).toHaveBeenCalledOnce();
});

it('ends one direction while the camera goes on in the other, and then that', async () => {
  const { camera, move } = start();
  for (const movement of [up.start, right.start, up.end, right.end]) await move(movement);
  expect(camera.heard).toEqual([
    [still, upwards],
    [clockwise, upwards],
    [clockwise, level],
    [still, level],
  ]);
});

it('moves for a moment, however short the tap', async () => {
  const { camera, tap } = start();
  tap(right);
  // A step lasts 120 ms: at 100 ms the stop is still waiting, at 200 ms it has gone out.
  await vi.advanceTimersByTimeAsync(100);
  expect(camera.heard).toEqual([[clockwise, level]]);
  await vi.advanceTimersByTimeAsync(100);
  expect(camera.heard).toEqual([
    [clockwise, level],
    [still, level],
  ]);
});
