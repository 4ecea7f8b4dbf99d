/*
 * Keeps whether the guide is open, which view it shows and where the reader is in its index.
 * Closing goes back to the default view but keeps both nodes, so the article chosen last is still
 * set on reopening.
 */
import { guideIndex } from '@orvel/content';
import type { GuideIndexNode, GuideState } from '../state/GuideState.ts';
import { createReducer } from './createReducer.ts';

const initialState: GuideState = {
  open: false,
  view: 'GUIDE_DEFAULT',
  indexNode: guideIndex as GuideIndexNode,
  currentNode: null,
};

export const guide = createReducer<GuideState>(initialState, {
  '@guide/open': (state) => ({ ...state, open: true }),
  '@guide/close': (state) => ({ ...state, open: false, view: 'GUIDE_DEFAULT' }),
  '@guide/set-view': (state, { payload: view }) => ({ ...state, view }),
  '@guide/set-index-node': (state, { payload: indexNode }) => ({ ...state, indexNode }),
  '@guide/open-node': (state, { payload: currentNode }) => ({ ...state, currentNode }),
  '@guide/unset-node': (state) => ({ ...state, currentNode: null }),
});
