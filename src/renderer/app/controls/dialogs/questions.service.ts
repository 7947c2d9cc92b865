import { Injectable, signal } from '@angular/core';
import { type ButtonLook } from '../button/button.component';
import { type IconName } from '../icon/icons';

export interface Answer<Value> {
  readonly text: string;
  readonly value: Value;
  readonly look?: ButtonLook;
}

export interface Question<Value = unknown> {
  readonly title: string;
  /** Stands before the title, to tell at a glance how something went. */
  readonly icon?: Extract<IconName, 'success' | 'exclamation' | 'info'>;
  readonly text?: readonly string[];
  /** Stands below the text. */
  readonly list?: readonly string[];
  /** Stands below the list. */
  readonly more?: string;
  /** The way back comes first: Escape chooses it. A notice without answers stays until it is withdrawn. */
  readonly answers: readonly Answer<Value>[];
}

export interface AskedQuestion {
  readonly question: Question;
  answer(value?: unknown): void;
}

/** A notice that the user only has to read. */
export const notice = (title: string, ...text: string[]): Question<void> => ({
  title,
  text,
  answers: [{ text: 'OK', value: undefined, look: 'primary' }],
});

/** Asks the user something in a dialog over whatever the window shows. */
@Injectable({ providedIn: 'root' })
export class QuestionsService {
  private readonly open = signal<readonly AskedQuestion[]>([]);
  readonly asked = this.open.asReadonly();

  /** The user's answer; `undefined` once the question has been withdrawn because it no longer matters. */
  ask<Value>(question: Question<Value>, withdrawn?: AbortSignal): Promise<Value | undefined> {
    return new Promise((resolve) => {
      const asked: AskedQuestion = {
        question,
        answer: (value) => {
          withdrawn?.removeEventListener('abort', withdraw);
          this.open.update((open) => open.filter((other) => other !== asked));
          resolve(value as Value | undefined);
        },
      };
      const withdraw = () => asked.answer();
      if (withdrawn?.aborted) return resolve(undefined);
      withdrawn?.addEventListener('abort', withdraw);
      this.open.update((open) => [...open, asked]);
    });
  }
}
