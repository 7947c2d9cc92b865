/** Fails when the answer takes longer than the limit, in milliseconds. */
export function failAfter<Result>(limit: number, what: string, answer: Promise<Result>): Promise<Result> {
  if (limit === Infinity) return answer;
  let timer: ReturnType<typeof setTimeout>;
  const tooLate = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(`No answer to "${what}" within ${limit} ms`)), limit);
  });
  return Promise.race([answer, tooLate]).finally(() => clearTimeout(timer));
}
