/**
 * Loading the scripts has held the page long enough. The task isn't posted from a script's top level either: a stack
 * trace that reaches there has the whole script parsed again.
 */
export const startInOwnTask = (start: () => unknown): void =>
  queueMicrotask(() => void scheduler.postTask(start, { priority: 'user-blocking' }));
