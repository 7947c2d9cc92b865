import { DestroyRef, effect, inject } from '@angular/core';
import { QuestionsService } from '../controls/dialogs/questions.service';
import { DevicesService } from './devices.service';
import { leaveSettings } from './settings/settings-questions';
import { UnsavedEditsService } from '../window/unsaved-edits.service';

/**
 * For a constructor: ends with the view, and already when its device goes. What was asked then no longer matters; the
 * view can't go before that, since the next page waits for the answer.
 */
export function untilGone(deviceId: () => string): AbortController {
  const gone = new AbortController();
  const { devices } = inject(DevicesService);
  effect(() => {
    if (!devices().some((device) => device.deviceId === deviceId())) gone.abort();
  });
  inject(DestroyRef).onDestroy(() => gone.abort());
  return gone;
}

/**
 * For a constructor: the user is asked before something else takes the place of edits that would be lost. Those of a
 * device that has gone are lost already.
 */
export function protectEdits(deviceId: () => string, hasEdits: () => boolean): void {
  const devices = inject(DevicesService);
  const questions = inject(QuestionsService);
  const { signal } = untilGone(deviceId);
  const ask = async () => (await questions.ask(leaveSettings(true, []), signal)) ?? true;
  const unprotect = inject(UnsavedEditsService).protect(
    () => !devices.getDevice(deviceId()) || !hasEdits() || ask(),
  );
  inject(DestroyRef).onDestroy(unprotect);
}
