/** The answer to a question that may fail without costing more than the answer. */
export async function answerOr<Answer, Instead>(
  instead: Instead,
  question: () => Promise<Answer>,
  onFailure?: (reason: unknown) => void,
): Promise<Answer | Instead> {
  try {
    return await question();
  } catch (reason) {
    onFailure?.(reason);
    return instead;
  }
}
