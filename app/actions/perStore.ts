import type { AppState } from '../state/AppState.ts';

/** What thunks remember beside the state, such as queues and timers. Each store has its own, made at first use. */
export const perStore = <Memory>(create: () => Memory) => {
  const memories = new WeakMap<() => AppState, Memory>();
  return (getState: () => AppState): Memory => {
    const memory = memories.get(getState) ?? create();
    memories.set(getState, memory);
    return memory;
  };
};
