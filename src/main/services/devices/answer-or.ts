import { type Log } from './neighbours';

/** A question that fails costs the answer, not what it was asked for. */
export const answerOr =
  (log: Log) =>
  async <Answer, Default>(
    instead: Default,
    operation: string,
    question: () => Promise<Answer>,
  ): Promise<Answer | Default> => {
    try {
      return await question();
    } catch (error) {
      log.error('devices.service', `${operation} failed`, error);
      return instead;
    }
  };

export type AnswerOr = ReturnType<typeof answerOr>;
