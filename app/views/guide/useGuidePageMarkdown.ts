/*
 * Loads the Markdown of the open article and returns it with an error flag. When the node or the
 * language changes, a load still under way is disregarded.
 */
import { useEffect, useState } from 'react';
import type { GuideIndexNode } from '../../state/GuideState.ts';
import { loadGuideMarkdown } from '../../utils/guide/loadGuideMarkdown.ts';

/** The article in the user's language, or else in English. The one before stays until it has come. */
export const useGuidePageMarkdown = (node: GuideIndexNode | null, language: string) => {
  const [page, setPage] = useState<{ markdown?: string; hasError: boolean }>({ hasError: false });
  const id = node?.id;
  useEffect(() => {
    if (!id) return;
    let isCurrent = true;
    loadGuideMarkdown(id, language)
      .catch(() => loadGuideMarkdown(id))
      .then(
        (markdown) => isCurrent && setPage({ markdown, hasError: false }),
        (error) => {
          console.error(`Loading of ${id} page failed: ${error}`);
          // The earlier text is kept beside the flag.
          if (isCurrent) setPage((shown) => ({ ...shown, hasError: true }));
        },
      );
    return () => {
      isCurrent = false;
    };
  }, [id, language]);
  return page;
};
