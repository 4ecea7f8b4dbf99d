/** The desktop's shell waits for this lock before it closes the page. */
const WRITE_LOCK = 'unsaved-changes';

/** Keeps the page from being closed while something of it isn't stored. */
export const holdOpen = (work: Promise<unknown>): void => {
  globalThis.navigator?.locks?.request(WRITE_LOCK, { mode: 'shared' }, () => work).catch(() => {});
};
