import { answerOr } from '../../helpers/answer-or';
import { inTime } from '../../helpers/time';

/** A slow device may take its time; one that leaves a question open for good is shown without the answer. */
const DEVICE_MS = 30_000;

const NOTHING = Symbol('nothing');

/** What a new device answers to a question about itself, or the substitute when it refuses or stays silent. */
export const askDevice = <Answer, Instead>(
  instead: Instead,
  question: () => Promise<Answer>,
  onFailure?: (reason: unknown) => void,
): Promise<Answer | Instead> =>
  answerOr(
    instead,
    async () => {
      const answer = await inTime<Answer, typeof NOTHING>(DEVICE_MS, question(), NOTHING);
      if (answer === NOTHING) throw new Error(`No answer within ${DEVICE_MS} ms`);
      return answer;
    },
    onFailure,
  );
