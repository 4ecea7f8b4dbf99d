/*
 * Tests the guide's search on texts made up in the tests: how matches are counted, how pages are
 * ranked and how the preview is cut. The loader is replaced, so no article is read.
 */
import { expect, test, vi } from 'vitest';
import type { GuidePages } from './guideNodes.ts';
import { searchGuide } from './searchGuide.ts';

// A page's id is its text.
vi.mock('./loadGuideMarkdown.ts', () => ({
  // An id that starts with "broken" stands for an article that fails to load.
  loadGuideMarkdown: async (id: string) => (id.startsWith('broken') ? Promise.reject(new Error(id)) : id),
}));

const search = (query: string, ...texts: string[]) => {
  const pages: GuidePages = Object.fromEntries(
    texts.map((id) => [id, { type: 'page', id, locales: [], title: {} }]),
  );
  return searchGuide(query, pages);
};

// A score of 0 means that the page is missing from the results. Two spaces in the query become
// one, but two in the text don't match. "семя" has no character that \w knows, so nothing is left
// to search for.
test.each([
  ['seed', 'Seeds, a seed, no reseed', 2],
  ['Séed!!', 'a šeed', 1],
  ['op_return', '# OP\\_Return', 1],
  ['your  seed', 'your **seed**, [your](/a.md) seed, your  seed', 2],
  ['wiki', '[more](https://wiki.example)', 0],
  ['a.*(d', 'a seed', 0],
  ['se', 'seed', 0],
  ['семя', 'семя', 0],
  ['seed', 'broken seed', 0],
])('"%s" is in "%s" %i times', async (query, text, score) => {
  expect((await search(query, text)).map((result) => result.score)).toEqual(score ? [score] : []);
});

// "pin e" scores 1 like four others, but comes sixth.
test('the five best pages are given, equals in the order of the index', async () => {
  const texts = ['pin a', 'pin b', 'none', 'pin pin', 'pin c', 'pin d', 'pin e'];
  const ids = (await search('pin', ...texts)).map(({ page }) => page.id);
  expect(ids).toEqual(['pin pin', 'pin a', 'pin b', 'pin c', 'pin d']);
});

// In the second text the match is at 24, and 24 − 10 = 14 is where "four" begins.
test.each([
  ['# A seed', 'A seed', 2],
  ['one two three four five seed six seven eight nine ten eleven', 'four five seed six seven eight nine', 10],
])('the preview of "%s" is whole words around the match', async (text, content, from) => {
  const [result] = await search('seed', text);
  expect(result?.preview).toEqual({ content, from, length: 4 });
});
