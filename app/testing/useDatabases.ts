import { createRequire } from 'node:module';
import { scheduler } from 'node:timers/promises';
import { vi } from 'vitest';

/** Gives Node the storage that pages have, and what reading it needs, for as long as the program runs. */
export const useDatabases = (): void => {
  createRequire(import.meta.url)('fake-indexeddb/auto');
  const items = new Map<string, string>();
  const localStorage = {
    getItem: (key: string) => items.get(key) ?? null,
    setItem: (key: string, value: string) => void items.set(key, value),
    removeItem: (key: string) => void items.delete(key),
  };
  // Newer releases of Node have some of them already, as getters.
  for (const [name, value] of Object.entries({ localStorage, scheduler, navigator: { userAgent: '' } }))
    vi.stubGlobal(name, value);
};
