import { answerOr } from '../../helpers/answer-or';
import { inTimeOrFail } from '../../helpers/time';

/** A slow device may take its time; one that leaves a question open for good is shown without the answer. */
const DEVICE_MS = 30_000;

/** What a new device answers to a question about itself, or the substitute when it refuses or stays silent. */
export const askDevice = <Answer, Instead>(
  instead: Instead,
  question: () => Promise<Answer>,
  onFailure?: (reason: unknown) => void,
): Promise<Answer | Instead> =>
  answerOr(instead, () => inTimeOrFail(DEVICE_MS, question(), `No answer within ${DEVICE_MS} ms`), onFailure);
