/*
 * Shows the view that the store names, so setView elsewhere is enough to change the panel.
 */
import type { ReactNode } from 'react';
import { useSelector } from '../../hooks/useSelector.ts';
import type { GuideView } from '../../state/GuideState.ts';
import { Feedback } from './Feedback.tsx';
import { FeedbackTypeSelection } from './FeedbackTypeSelection.tsx';
import { GuideCategory } from './GuideCategory.tsx';
import { GuideDefault } from './GuideDefault.tsx';
import { GuidePage } from './GuidePage.tsx';

/**
 * The Record type demands an entry for each GuideView. The differing keys make React mount a fresh
 * form instead of carrying text from one to the other.
 */
const VIEWS: Record<GuideView, ReactNode> = {
  GUIDE_DEFAULT: <GuideDefault />,
  GUIDE_CATEGORY: <GuideCategory />,
  GUIDE_PAGE: <GuidePage />,
  FEEDBACK_TYPE_SELECTION: <FeedbackTypeSelection />,
  FEEDBACK_BUG: <Feedback key="bug" type="BUG" />,
  FEEDBACK_SUGGESTION: <Feedback key="suggestion" type="SUGGESTION" />,
};

export const GuidePanel = () => VIEWS[useSelector(({ guide }) => guide.view)];
