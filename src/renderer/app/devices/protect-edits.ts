import { DestroyRef, inject } from '@angular/core';
import { QuestionsService } from '../dialogs/questions.service';
import { leaveSettings } from './settings/settings-questions';
import { UnsavedEditsService } from './unsaved-edits.service';

/** For a constructor: the user is asked before something else takes the place of edits that would be lost. */
export function protectEdits(hasEdits: () => boolean): void {
  const questions = inject(QuestionsService);
  /** What a closed editor has asked no longer matters. */
  const gone = new AbortController();
  const unprotect = inject(UnsavedEditsService).protect(
    async () => !hasEdits() || ((await questions.ask(leaveSettings(true, []), gone.signal)) ?? true),
  );
  inject(DestroyRef).onDestroy(() => {
    unprotect();
    gone.abort();
  });
}
