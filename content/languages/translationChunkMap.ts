import type { MessageCatalogue } from '../messages/english.ts';

/**
 * The catalogues that load on demand, each in a file of its own: "./cs.json" is the Czech one. A file put
 * beside this one is found by its name.
 */
export const translationChunkMap: Record<string, (() => Promise<MessageCatalogue>) | undefined> = {
  ...import.meta.glob<MessageCatalogue>('./*.json', { import: 'default' }),
  './lol.json': async () => (await import('./pseudoLanguage.ts')).pseudoLanguage,
};
