/*
 * Holds the guide's articles against its index, the marks that can be drawn and the texts of the
 * screens. The pages are collected once from the index and then loaded and parsed one by one, or
 * joined for the search for bold words. Just the English articles are read.
 */
import { guideArticleMap, guideIndex, messageDescriptors } from '@orvel/content';
import { Marked, type MarkedToken } from 'marked';
import { expect, test } from 'vitest';
import type { GuideIndexNode } from '../../state/GuideState.ts';
import { findNodeById } from './findNodeById.ts';
import { collectGuidePages } from './guideNodes.ts';
import { loadGuideMarkdown } from './loadGuideMarkdown.ts';

const root = guideIndex as GuideIndexNode;
const pages = Object.values(collectGuidePages(root));
/**
 * The names that marked gives to its tokens. A table or an image in an article fails the test.
 */
const DRAWN = 'heading paragraph list list_item strong em codespan link text escape space'.split(' ');

test('the index names every article and no other', () => {
  expect(pages.map(({ id }) => `./en${id}`).sort()).toEqual(Object.keys(guideArticleMap).sort());
});

test.each(pages)(
  '$id has its title, only marks that are drawn, and links that lead somewhere',
  async (page) => {
    const marked = new Marked();
    const tokens: MarkedToken[] = [];
    // The walk goes into nested tokens too, parents first, so a link within a list is found.
    // Untrimmed, a blank first line could become the first token in place of the title.
    void marked.walkTokens(marked.lexer((await loadGuideMarkdown(page.id)).trim()), (token) => {
      tokens.push(token as MarkedToken);
    });
    const titles = tokens.filter((token) => token.type === 'heading' && token.depth === 1);
    // One comparison for two rules: there is a single top heading, and it comes first.
    expect(titles).toEqual([tokens[0]]);
    // The raw text still has the backslashes of Markdown escapes, which the index doesn't.
    expect(titles[0]?.raw.replaceAll('\\', '').trim()).toBe(`# ${page.title.en}`);
    expect(tokens.filter(({ type }) => !DRAWN.includes(type))).toEqual([]);
    const targets = tokens.flatMap((token) => (token.type === 'link' ? token.href : []));
    // A link within the guide is the id of a node, be it a page or a category.
    expect(targets.filter((target) => !target.startsWith('https://') && !findNodeById(target, root))).toEqual(
      [],
    );
  },
);

/** Bold for emphasis, like the warnings, which are whole sentences. */
const EMPHASISED = [
  ...['F1', 'Privacy', 'Inheritance', 'block height', 'Unix timestamp', 'shares', 'threshold'],
  ...['Schnorr signatures', 'pay-to-taproot', 'key path', 'script path', 'Tapscript'],
  ...['only once', "don't wipe the device"],
];

test("whatever else is bold quotes the screens' words", async () => {
  const texts = Object.values(messageDescriptors).map(({ defaultMessage }) => defaultMessage.trim());
  const known = new Set([...texts, ...EMPHASISED]);
  const articles = await Promise.all(pages.map(({ id }) => loadGuideMarkdown(id)));
  const bold = [...articles.join('\n').matchAll(/\*\*(.+?)\*\*/g)].map(([, words]) =>
    words!.replaceAll('\\', ''),
  );
  // Guards the next check, which would pass on an empty list if the pattern found nothing.
  expect(bold).toContain('Review & send');
  // Bold text that ends in a full stop counts as a warning and needs no match.
  expect(bold.filter((words) => !words.endsWith('.') && !known.has(words))).toEqual([]);
});
