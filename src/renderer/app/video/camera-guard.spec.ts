import { type DestroyRef } from '@angular/core';
import { videoSettingsMethod as Method } from '@shared/events';
import { enumVideoMode } from '@shared/models';
import { CameraGuard } from './camera-guard';

const { FRAMORA, FULL_SCREEN } = enumVideoMode;

function borrow() {
  const asked: unknown[][] = [];
  const invoke = async (...question: unknown[]) => {
    asked.push(question);
  };
  let destroy = () => {};
  const owner = { onDestroy: (listener: () => void) => (destroy = listener) } as unknown as DestroyRef;
  const guard = new CameraGuard({ invoke, ask: async () => [true] } as never, '1', owner);
  return { guard, asked, destroy: () => destroy() };
}

describe('CameraGuard', () => {
  it('hands over how the camera was at first, in the order of the reads, or as it was saved', async () => {
    const { guard, asked } = borrow();
    await guard.keep({ videoMode: FRAMORA });
    await guard.keep({ zoom: 2, videoMode: FULL_SCREEN });
    await guard.saved({ zoom: 3 });
    const states = asked.map(([, , state]) => JSON.stringify(state));
    expect(states.slice(1)).toEqual([
      JSON.stringify({ videoMode: FRAMORA, zoom: 2 }),
      JSON.stringify({ videoMode: FRAMORA, zoom: 3 }),
    ]);
  });

  it('lets nothing late reach the camera, or the page that has gone', async () => {
    const { guard, asked, destroy } = borrow();
    const change = vi.fn(async () => undefined);
    const heard = vi.fn();
    destroy();
    for (const late of [
      guard.change(change),
      guard.keep({ zoom: 1 }),
      guard.write(Method.applyPTZPresetAsync, 0),
    ])
      late.then(heard, heard);
    await guard.putBack();
    expect(asked).toEqual([['put-camera-back', '1']]);
    expect([change, heard].map(({ mock }) => mock.calls)).toEqual([[], []]);
  });
});
