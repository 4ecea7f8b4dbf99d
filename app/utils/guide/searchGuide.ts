import type { GuideIndexNode } from '../../state/GuideState.ts';
import type { GuidePages } from './guideNodes.ts';
import { loadGuideMarkdown } from './loadGuideMarkdown.ts';

export interface GuidePreview {
  /** Whole words around the match. */
  content: string;
  from: number;
  length: number;
}

export interface GuideSearchResult {
  page: GuideIndexNode;
  /** How often the page has the query. */
  score: number;
  preview: GuidePreview;
}

const MIN_QUERY_LENGTH = 3;
const MAX_RESULTS = 5;
const PREVIEW_BEFORE = 10;
const PREVIEW_AFTER = 20;

/** Without accents. */
export const normalizeText = (text: string): string => text.normalize('NFD').replace(/[\u0300-\u036f]/g, '');

const stripMarkdown = (markdown: string) =>
  normalizeText(markdown)
    .replace(/[\\#*]|(💡|⚠️) /gu, '')
    .replace(/\[([^[\]]*)\]\([^()]*\)/g, '$1')
    .trim();

export const extractPreview = (text: string, query: string, index: number): GuidePreview => {
  const start = text.slice(0, Math.max(index - PREVIEW_BEFORE, 0)).lastIndexOf(' ') + 1;
  const end = text.indexOf(' ', index + query.length + PREVIEW_AFTER);
  return { content: text.slice(start, end < 0 ? undefined : end), from: index - start, length: query.length };
};

/** The pages in which most words begin with the query. A page that can't be loaded has none. */
export const searchGuide = async (query: string, pages: GuidePages): Promise<GuideSearchResult[]> => {
  // This also leaves nothing that means something in a pattern.
  const words = normalizeText(query).replace(/\W+/g, ' ').trim();
  if (words.length < MIN_QUERY_LENGTH) return [];
  const pattern = new RegExp(`\\b${words}`, 'gi');

  const results = await Promise.all(
    Object.values(pages).map(async (page) => {
      const text = stripMarkdown(await loadGuideMarkdown(page.id).catch(() => ''));
      const matches = [...text.matchAll(pattern)];
      if (!matches[0]) return [];
      return { page, score: matches.length, preview: extractPreview(text, words, matches[0].index) };
    }),
  );
  return results
    .flat()
    .sort((one, other) => other.score - one.score)
    .slice(0, MAX_RESULTS);
};
