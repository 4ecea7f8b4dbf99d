/*
 * Draws the guide's opening view and switches it between browsing and searching. The index node
 * from the store is both the root of the search and the source of the categories. GuideSearch
 * keeps the query to itself and tells this component only whether a search is active, which hides
 * the categories to make room for results.
 */
import { Icon } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useState } from 'react';
import { setView } from '../../actions/guide/guideActions.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useAnalytics } from '../../hooks/useAnalytics.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import { GuideCategories } from './GuideCategories.tsx';
import styles from './GuideDefault.module.css';
import { GuideHeader } from './GuideHeader.tsx';
import { GuideSearch } from './GuideSearch.tsx';
import { Content, ViewWrapper } from './ViewWrapper.tsx';

/** The guide's start: search, categories and the way to the feedback. */
export const GuideDefault = () => {
  const indexNode = useSelector(({ guide }) => guide.indexNode);
  const actions = useActions({ setView });
  const { report } = useAnalytics();
  // Written only by GuideSearch. The setter keeps its identity between renders, so the effect
  // there that depends on it runs just when the activity changes.
  const [isSearchActive, setSearchActive] = useState(false);
  return (
    <ViewWrapper>
      <GuideHeader label={<Translation id="TR_GUIDE_VIEW_HEADLINE_LEARN_AND_DISCOVER" />} />
      <Content>
        <GuideSearch pageRoot={indexNode} setSearchActive={setSearchActive} />
        {!isSearchActive && (
          <GuideCategories node={indexNode} label={<Translation id="TR_GUIDE_CATEGORIES" />} />
        )}
      </Content>
      <div className={styles.footer}>
        <button
          type="button"
          className={styles.feedback}
          data-test="@guide/button-feedback"
          onClick={() => {
            // The type 'overview' tells this step apart from the later choice of 'bug' or
            // 'suggestion', which is reported under the same event.
            actions.setView('FEEDBACK_TYPE_SELECTION');
            report({ type: 'guide/feedback/navigation', payload: { type: 'overview' } });
          }}
        >
          <Icon icon="FEEDBACK" size={18} color="var(--TEXT_MUTED)" />
          <span className={styles.text}>
            <Translation id="TR_GUIDE_FEEDACK_OR_SUGGESTION" />
          </span>
          <Icon icon="ARROW_RIGHT" size={18} color="var(--TEXT_MUTED)" />
        </button>
      </div>
    </ViewWrapper>
  );
};
