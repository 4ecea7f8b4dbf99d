import { createReducer } from './createReducer.ts';

export type GuideView =
  | 'GUIDE_DEFAULT'
  | 'GUIDE_CATEGORY'
  | 'GUIDE_PAGE'
  | 'FEEDBACK_TYPE_SELECTION'
  | 'FEEDBACK_BUG'
  | 'FEEDBACK_SUGGESTION';

interface GuideNode {
  /** Begins with the id of the category above it. */
  id: string;
  locales: string[];
  /** By language; English is always there. */
  title: Record<string, string>;
}

export type GuideIndexNode = GuideNode &
  ({ type: 'page' } | { type: 'category'; children: GuideIndexNode[] });

export interface GuideState {
  open: boolean;
  view: GuideView;
  indexNode: GuideIndexNode;
  currentNode: GuideIndexNode | null;
}

const initialState: GuideState = {
  open: false,
  view: 'GUIDE_DEFAULT',
  indexNode: { type: 'category', id: '/', locales: ['en'], title: { en: 'Orvel Guide' }, children: [] },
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
