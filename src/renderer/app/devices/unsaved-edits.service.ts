import { Injectable } from '@angular/core';

/** Asks the user whether the edits may be dropped. */
export type LeaveQuestion = () => Promise<boolean>;

/**
 * Edits that would be lost if the window showed something else. Whoever holds some says how to ask for them; whoever
 * is about to take the window away asks first.
 */
@Injectable({ providedIn: 'root' })
export class UnsavedEditsService {
  private question?: LeaveQuestion;
  private asked?: Promise<boolean>;

  /** Returns the way to end it: then nothing is lost any more. */
  protect(question: LeaveQuestion): () => void {
    this.question = question;
    return () => {
      if (this.question === question) this.question = undefined;
    };
  }

  /** Whoever asks while the user is being asked gets the same answer. */
  async mayLeave(): Promise<boolean> {
    if (!this.question) return true;
    this.asked ??= this.question().finally(() => (this.asked = undefined));
    return this.asked;
  }
}
