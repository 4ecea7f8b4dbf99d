/*
 * Searches the guide's pages once the query has rested for 300 ms. A change of the query clears
 * the timer and outdates a running search, so a slow old one can't replace newer results.
 */
import { useEffect, useState } from 'react';
import type { GuideIndexNode } from '../../state/GuideState.ts';
import { collectGuidePages } from '../../utils/guide/guideNodes.ts';
import { type GuideSearchResult, searchGuide } from '../../utils/guide/searchGuide.ts';

const TYPING_PAUSE = 300;

/** Results stay until those of a newer query replace them. */
export const useGuideSearch = (query: string, root: GuideIndexNode) => {
  const [found, setFound] = useState({ query: '', results: [] as GuideSearchResult[] });
  useEffect(() => {
    let isCurrent = true;
    const timer = setTimeout(async () => {
      const results = await searchGuide(query, collectGuidePages(root));
      if (isCurrent) setFound({ query, results });
    }, TYPING_PAUSE);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [query, root]);
  // Loading includes the typing pause; an empty query never counts as loading.
  return { searchResult: found.results, loading: query !== '' && query !== found.query };
};
