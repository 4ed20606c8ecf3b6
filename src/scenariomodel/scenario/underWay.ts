/** Questions to the server that are under way, by what they ask: whether somebody has wanted to know it again since. */
const underWay = new Map<string, boolean>();

/** One question at a time: nothing when it is under way. Without a network one waits, not one every few seconds. */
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

/** After a sign-in: the answers may have gone with the session. */
export const forgetQuestions = (): void => underWay.clear();
