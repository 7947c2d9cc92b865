import { DestroyRef, inject } from '@angular/core';
import { QuestionsService } from '../controls/dialogs/questions.service';
import { DevicesService } from './devices.service';
import { leaveSettings } from './settings/settings-questions';
import { UnsavedEditsService } from '../window/unsaved-edits.service';

/**
 * For a constructor: the user is asked before something else takes the place of edits that would be lost. Those of a
 * device that has gone are lost already.
 */
export function protectEdits(deviceId: () => string, hasEdits: () => boolean): void {
  const devices = inject(DevicesService);
  const questions = inject(QuestionsService);
  /** What a closed editor has asked no longer matters. */
  const gone = new AbortController();
  const ask = async () => (await questions.ask(leaveSettings(true, []), gone.signal)) ?? true;
  const unprotect = inject(UnsavedEditsService).protect(
    () => !devices.getDevice(deviceId()) || !hasEdits() || ask(),
  );
  inject(DestroyRef).onDestroy(() => {
    unprotect();
    gone.abort();
  });
}
