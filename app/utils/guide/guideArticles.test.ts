import { guideArticleMap, guideIndex } from '@orvel/content';
import { Marked, type MarkedToken } from 'marked';
import { expect, test } from 'vitest';
import type { GuideIndexNode } from '../../state/GuideState.ts';
import { findNodeById } from './findNodeById.ts';
import { collectGuidePages } from './guideNodes.ts';
import { loadGuideMarkdown } from './loadGuideMarkdown.ts';

const root = guideIndex as GuideIndexNode;
const pages = Object.values(collectGuidePages(root));
const DRAWN = 'heading paragraph list list_item strong em codespan link text escape space'.split(' ');

test('the index names every article and no other', () => {
  expect(pages.map(({ id }) => `./en${id}`).sort()).toEqual(Object.keys(guideArticleMap).sort());
});

test.each(pages)(
  '$id has its title, only marks that are drawn, and links that lead somewhere',
  async (page) => {
    const marked = new Marked();
    const tokens: MarkedToken[] = [];
    void marked.walkTokens(marked.lexer((await loadGuideMarkdown(page.id)).trim()), (token) => {
      tokens.push(token as MarkedToken);
    });
    const titles = tokens.filter((token) => token.type === 'heading' && token.depth === 1);
    expect(titles).toEqual([tokens[0]]);
    expect(titles[0]?.raw.replaceAll('\\', '').trim()).toBe(`# ${page.title.en}`);
    expect(tokens.filter(({ type }) => !DRAWN.includes(type))).toEqual([]);
    const targets = tokens.flatMap((token) => (token.type === 'link' ? token.href : []));
    expect(targets.filter((target) => !target.startsWith('https://') && !findNodeById(target, root))).toEqual(
      [],
    );
  },
);
