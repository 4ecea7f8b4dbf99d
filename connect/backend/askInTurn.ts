/** So many are asked for at once at first: a slow line has to answer all of them in time. */
const FIRST = 4;
/** In milliseconds: answers that take longer are waiting for each other. */
const USUAL_TIME = 1000;

/**
 * Asks for many things over one line, each with a time limit of its own. As long as the answers come quickly,
 * each makes room for two more.
 */
export const askInTurn = async <Item, Answer>(
  items: readonly Item[],
  ask: (item: Item) => Promise<Answer>,
): Promise<Answer[]> => {
  const answers: Answer[] = [];
  let next = 0;
  const askNext = async (): Promise<void> => {
    const index = next++;
    if (index >= items.length) return;
    const start = Date.now();
    try {
      answers[index] = await ask(items[index]!);
    } catch (error) {
      next = items.length;
      throw error;
    }
    const isQuick = Date.now() - start < USUAL_TIME;
    await Promise.all(isQuick ? [askNext(), askNext(), askNext()] : [askNext()]);
  };
  await Promise.all(Array.from({ length: FIRST }, askNext));
  return answers;
};
