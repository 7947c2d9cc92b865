import { Injectable, inject } from '@angular/core';
import { WindowService } from './window.service';

/** Whether the edits may be dropped. A promise stands for a question to the user. */
export type LeaveQuestion = () => boolean | Promise<boolean>;

/**
 * Edits that would be lost if the window closed or showed something else. Whoever holds some says how to ask for them;
 * whoever is about to take the window away asks first.
 */
@Injectable({ providedIn: 'root' })
export class UnsavedEditsService {
  private readonly windows = inject(WindowService);
  private readonly questions = new Set<LeaveQuestion>();
  private asked?: Promise<boolean>;

  constructor() {
    this.windows.addCloseListener(() => this.mayLeave(), { asksUser: true });
  }

  /** Returns the way to end it: then nothing is lost any more. */
  protect(question: LeaveQuestion): () => void {
    this.questions.add(question);
    return () => this.questions.delete(question);
  }

  /** Whoever asks while the user is being asked gets the same answer. */
  async mayLeave(): Promise<boolean> {
    if (!this.questions.size) return true;
    this.asked ??= this.ask();
    return this.asked;
  }

  /** What was opened last lies on top, and is asked for first. The first refusal decides. */
  private async ask(): Promise<boolean> {
    try {
      for (const question of [...this.questions].reverse()) {
        if (!this.questions.has(question)) continue;
        const answer = question();
        if (answer instanceof Promise) this.windows.showWindow(); // the taskbar closes minimised windows, too
        if (!(await answer)) return false;
      }
      return true;
    } finally {
      this.asked = undefined;
    }
  }
}
