import type { GuideState } from '../state/GuideState.ts';
import { createReducer } from './createReducer.ts';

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
