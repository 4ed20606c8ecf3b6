/** Questions that the server is being asked. The value says whether somebody has asked the same again since. */
const underWay = new Map<string, boolean>();

/**
 * Asks only if the same question isn't waiting for an answer already; otherwise gives undefined. Without a network, one
 * question waits instead of a new one every few seconds.
 */
export async function askedOnce<Answer>(
  question: string,
  ask: (isWantedAgain: () => boolean) => Promise<Answer>,
): Promise<Answer | undefined> {
  if (underWay.has(question)) return void underWay.set(question, true);
  underWay.set(question, false);
  try {
    return await ask(() => {
      const isWanted = underWay.get(question) === true;
      underWay.set(question, false);
      return isWanted;
    });
  } finally {
    underWay.delete(question);
  }
}

/** Runs when another user has signed in: the answers are for the one before. */
export const forgetQuestions = (): void => underWay.clear();
