/** The answer, or the substitute when it fails to come in time. A failure within the time is passed on. */
export async function inTime<Answer, Substitute>(
  milliseconds: number,
  answer: Promise<Answer>,
  substitute: Substitute,
): Promise<Answer | Substitute> {
  let timer: NodeJS.Timeout | undefined;
  const late = new Promise<Substitute>((resolve) => {
    timer = setTimeout(() => resolve(substitute), milliseconds);
  });
  try {
    return await Promise.race([answer, late]);
  } finally {
    clearTimeout(timer);
  }
}
