const FIRST = 8;
const GROWTH = 4;
/** In milliseconds. */
const USUAL_TIME = 1000;

/**
 * Asks for many things over one line, each with a time limit of its own: so many at a time as are answered
 * within about a second.
 */
export const askInBatches = async <Item, Answer>(
  items: readonly Item[],
  ask: (item: Item) => Promise<Answer>,
): Promise<Answer[]> => {
  const answers: Answer[] = [];
  for (let size = FIRST; answers.length < items.length; ) {
    const start = Date.now();
    const batch = items.slice(answers.length, answers.length + size);
    answers.push(...(await Promise.all(batch.map(ask))));
    const fitting = (batch.length * USUAL_TIME) / Math.max(Date.now() - start, 1);
    size = Math.ceil(Math.min(fitting, size * GROWTH));
  }
  return answers;
};
