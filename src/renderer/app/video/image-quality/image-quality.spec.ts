/*
 * Runs ImageQuality with a real CameraSettings on top of a fake channel. Reads are answered at
 * once from a small store of levels, while each write waits in a queue until the test settles it
 * as taken or refused. This lets a test hold a write open while sliders move, values are read
 * again or everything is applied. Only a write that is taken reaches the levels, so a later read
 * shows what the camera really accepted.
 */
import { videoSettingsMethod as Method } from '@shared/events';
import { CameraControl, type ColorControlData, type ImageQualitySliderData } from '@shared/models';
import { CameraSettings } from '../camera-settings';
import { ImageQuality } from './image-quality';

const { BRIGHTNESS, CONTRAST, WHITEBALANCE } = CameraControl;

/** A camera that answers each write when the test lets it. */
async function start({ isHdrInCharge = true, isHdrOn = false } = {}) {
  // Named like the fields of a colour write, so that a taken write can be merged in as it is.
  const levels = { brightness: 1, contrast: 2 };
  const writes: (ColorControlData | boolean)[] = [];
  const answers: ((isTaken: boolean) => void)[] = [];
  // With the automatic at 0, a lock in these tests can come only from the HDR mode.
  const slider = (control: CameraControl, currentValue: number) =>
    ({ control, currentValue, autoEnabled: 0 }) as ImageQualitySliderData;
  const answer = (method: Method, argument: ColorControlData | boolean) => {
    if (method === Method.isVideoHDREnabledAsync) return [isHdrOn];
    if (method === Method.getImageSettingsDataAsync)
      return [
        true,
        [slider(BRIGHTNESS, levels.brightness), slider(CONTRAST, levels.contrast), slider(WHITEBALANCE, 5)],
      ];
    writes.push(argument);
    return new Promise((resolve) =>
      answers.push((isTaken) => {
        // A write of the HDR switch is a boolean, from which Object.assign copies nothing, so the
        // levels stay as they are.
        if (isTaken) Object.assign(levels, argument);
        resolve([isTaken]);
      }),
    );
  };
  const ask = async (_channel: string, _id: string, ...rest: Parameters<typeof answer>) => answer(...rest);
  const onRefused = vi.fn();
  const quality = new ImageQuality(new CameraSettings({ ask } as never, '1'), {
    hasHdr: true,
    isHdrInCharge,
    onRefused,
  });
  await quality.load();
  const settle = async (isTaken = true) => {
    // Answers the oldest open write; with none open it only waits.
    answers.shift()?.(isTaken);
    // A timer fires after the pending promise callbacks, so a follow-up write or a reload has
    // happened by the time the test goes on.
    await new Promise((resolve) => setTimeout(resolve));
  };
  const values = () => quality.sliders().map(({ currentValue }) => currentValue);
  return { quality, writes, settle, values, onRefused };
}

describe('ImageQuality', () => {
  it('sends what was moved, each control for itself, and moves back what was refused', async () => {
    const { quality, writes, settle, values, onRefused } = await start();
    const [brightness, contrast] = quality.sliders();
    for (const value of [10, 11, 12]) quality.setValue(brightness, value);
    quality.setValue(contrast, 20);
    // The first position of each control leaves at once; 11 and 12 wait for the answer to 10.
    expect(writes).toEqual([{ brightness: 10 }, { contrast: 20 }]);
    await settle();
    await settle(false);
    // 11 was overtaken while 10 was open, so only 12 follows.
    expect(writes.slice(2)).toEqual([{ brightness: 12 }]);
    expect(onRefused).toHaveBeenCalledOnce();
    // The refusal triggers a reload, which finds the contrast still at 2.
    expect(values()[1]).toBe(2);
  });

  it('leaves a slider to the user while everything is read anew', async () => {
    const { quality, settle, values } = await start();
    const [brightness, contrast] = quality.sliders();
    quality.setValue(brightness, 10);
    const reading = quality.load();
    // Moved after the reading began, so the answer with contrast 2 is already out of date for this
    // slider.
    quality.setValue(contrast, 20);
    await reading;
    expect(values().slice(0, 2)).toEqual([10, 20]);
    for (const isTaken of [true, false]) await settle(isTaken);
    await quality.load();
    // Brightness 10 was taken and contrast 20 refused, and nothing is moving any more, so the
    // levels of the camera count.
    expect(values().slice(0, 2)).toEqual([10, 2]);
  });

  it('never lets a late movement undo what is put back', async () => {
    const { quality, writes, settle } = await start();
    const before = quality.sliders();
    quality.setValue(before[0], 10);
    quality.setValue(before[0], 11);
    // The move to 11 is still waiting here. Its write reads the sliders only when it leaves, and
    // by then they are back at 1.
    void quality.apply(before, false);
    for (let answers = 0; answers < 4; answers++) await settle();
    // The HDR switch is a boolean among the writes and is filtered out before the last one is
    // looked at.
    expect(writes.filter((write) => typeof write === 'object').at(-1)).toMatchObject({ brightness: 1 });
    expect(writes).not.toContainEqual({ brightness: 11 });
  });

  it.each([
    ['chooses everything but the brightness', true, [false, true, true]],
    ['leaves everything to the user', false, [false, false, false]],
  ])('HDR %s', async (_what, isHdrInCharge, locked) => {
    const { quality } = await start({ isHdrInCharge, isHdrOn: true });
    expect(quality.sliders().map((slider) => quality.isLocked(slider))).toEqual(locked);
  });
});
