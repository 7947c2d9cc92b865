import { CameraSettings } from '../camera-settings';
import { standStill, turns } from './movements';
import { PanTiltZoom } from './pan-tilt-zoom';

it('stops the camera though it refuses at first, and gives up in the end', async () => {
  vi.useFakeTimers();
  const heard: unknown[] = [];
  let refusals = 0;
  const ask = async (_channel: string, _id: string, _method: number, action: unknown) => {
    heard.push(action);
    return [refusals-- <= 0];
  };
  const onRefused = vi.fn();
  const position = new PanTiltZoom(new CameraSettings({ ask } as never, '1'), onRefused);
  const [{ action }] = turns;
  position.turn(action);
  await vi.runAllTimersAsync();

  refusals = 3;
  position.turn(standStill);
  await vi.runAllTimersAsync();
  expect(heard).toEqual([action, ...Array(4).fill(standStill)]);
  expect(onRefused).not.toHaveBeenCalled();

  refusals = 1000;
  position.turn(standStill);
  await vi.runAllTimersAsync();
  expect(onRefused).toHaveBeenCalledOnce();
  vi.useRealTimers();
});
