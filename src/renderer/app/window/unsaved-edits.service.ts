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
    this.windows.addCloseListener(() => this.mayLeave({ isClosing: true }), { asksUser: true });
  }

  /** Returns the way to end it: then nothing is lost any more. */
  protect(question: LeaveQuestion): () => void {
    this.questions.add(question);
    return () => this.questions.delete(question);
  }

  /**
   * Whoever asks while the user is being asked gets the same answer. The taskbar closes minimised windows, too, so a
   * window that is to close shows its question; an update that begins by itself calls nobody to it.
   */
  async mayLeave({ isClosing = false } = {}): Promise<boolean> {
    if (!this.questions.size) return true;
    if (this.asked && isClosing) this.windows.showWindow();
    this.asked ??= this.ask(isClosing);
    return this.asked;
  }

  /** What was opened last lies on top, and is asked for first. The first refusal decides. */
  private async ask(isClosing: boolean): Promise<boolean> {
    try {
      for (const question of [...this.questions].reverse()) {
        if (!this.questions.has(question)) continue;
        const answer = question();
        if (isClosing && answer instanceof Promise) this.windows.showWindow();
        if (!(await answer)) return false;
      }
      return true;
    } finally {
      this.asked = undefined;
    }
  }
}
