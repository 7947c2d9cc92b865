/*
 * Checks that a guard whose owner is destroyed sends one request to put the camera back, and that
 * later changes are neither run nor answered.
 */
import { type DestroyRef } from '@angular/core';
import { videoSettingsMethod as Method } from '@shared/events';
import { CameraGuard } from './camera-guard';

function borrow() {
  const asked: unknown[][] = [];
  const invoke = async (...question: unknown[]) => {
    asked.push(question);
  };
  // Replaced when the guard's constructor registers its listener, so the returned `destroy` has to
  // look it up when it is called.
  let destroy = () => {};
  const owner = { onDestroy: (listener: () => void) => (destroy = listener) } as unknown as DestroyRef;
  const guard = new CameraGuard({ invoke, ask: async () => [true] } as never, '1', owner);
  return { guard, asked, destroy: () => destroy() };
}

describe('CameraGuard', () => {
  it('lets nothing late reach the camera, or the page that has gone', async () => {
    const { guard, asked, destroy } = borrow();
    const change = vi.fn(async () => undefined);
    const heard = vi.fn();
    destroy();
    // These promises stay pending for good, so awaiting one would hang the test. `heard` would
    // notice either outcome.
    for (const late of [
      guard.change(change),
      guard.keep({ zoom: 1 }),
      guard.write(Method.applyPTZPresetAsync, 0),
    ])
      late.then(heard, heard);
    // Gives back the promise that the destruction has begun, so no second request is sent.
    await guard.putBack();
    expect(asked).toEqual([['put-camera-back', '1']]);
    expect([change, heard].map(({ mock }) => mock.calls)).toEqual([[], []]);
  });
});
