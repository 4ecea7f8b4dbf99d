/*
 * Searches the guide below a given root as the user types and lists the pages found, each with its
 * match highlighted. The query lives here, useGuideSearch turns it into results, and the parent
 * learns only whether a search is active.
 */
import { Icon, Input, Loader } from '@orvel/components';
import { Translation, useTranslation } from '@orvel/content';
import { useLayoutEffect, useState } from 'react';
import type { GuideIndexNode } from '../../state/GuideState.ts';
import type { GuidePreview } from '../../utils/guide/searchGuide.ts';
import { GuideNode } from './GuideNode.tsx';
import styles from './GuideSearch.module.css';
import { useGuideSearch } from './useGuideSearch.ts';

/**
 * Cuts the text in three around the match: 'open the wallet' with from 9 and length 6 marks
 * 'wallet' and leaves nothing after it.
 */
const HighlightedPreview = ({ content, from, length }: GuidePreview) => (
  <span className={styles.preview}>
    {content.slice(0, from)}
    <mark>{content.slice(from, from + length)}</mark>
    {content.slice(from + length)}
  </span>
);

interface GuideSearchProps {
  pageRoot: GuideIndexNode;
  setSearchActive(isActive: boolean): void;
}

export const GuideSearch = ({ pageRoot, setSearchActive }: GuideSearchProps) => {
  const [query, setQuery] = useState('');
  const { searchResult, loading } = useGuideSearch(query, pageRoot);
  const name = useTranslation().translationString('TR_SEARCH');
  const hasResults = searchResult.length > 0;
  // Results alone keep the search active, so the categories stay hidden as long as any are listed,
  // even with an empty query.
  const isActive = hasResults || query !== '';
  // A layout effect runs before the browser paints, so the categories do not flash up beside the
  // results.
  useLayoutEffect(() => setSearchActive(isActive), [isActive, setSearchActive]);

  return (
    <search className={styles.search}>
      <Input
        noTopLabel
        noError
        autoFocus
        variant="medium"
        placeholder={name}
        aria-label={name}
        value={query}
        onChange={({ target }) => setQuery(target.value)}
        clearButton
        onClear={() => setQuery('')}
        addonAlign="left"
        textIndent={[18, 12]}
        innerAddon={
          loading ? <Loader size={16} /> : <Icon icon="SEARCH" size={16} color="var(--TEXT_MUTED)" />
        }
        dataTest="@guide/search"
      />
      <div className={styles.results} aria-live="polite">
        {searchResult.map(({ page, preview }) => (
          <GuideNode key={page.id} node={page} description={<HighlightedPreview {...preview} />} />
        ))}
        {!hasResults && query !== '' && !loading && (
          <p className={styles.nothing}>
            <Translation id="TR_ACCOUNT_SEARCH_NO_RESULTS" />
          </p>
        )}
      </div>
    </search>
  );
};
