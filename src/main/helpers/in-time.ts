import { type Clock, systemClock } from './clock';

/** The answer, or the substitute when it fails to come in time. A failure within the time is passed on. */
export async function inTime<Answer, Substitute>(
  milliseconds: number,
  answer: Promise<Answer>,
  substitute: Substitute,
  clock: Clock = systemClock,
): Promise<Answer | Substitute> {
  let callOff = () => {};
  const late = new Promise<Substitute>((resolve) => {
    callOff = clock.after(milliseconds, () => resolve(substitute));
  });
  try {
    return await Promise.race([answer, late]);
  } finally {
    callOff();
  }
}
