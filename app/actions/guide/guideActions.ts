/*
 * Opens and closes the guide and switches its views, keeping the opened node in step with the
 * view.
 */
import type { GuideIndexNode, GuideView } from '../../state/GuideState.ts';
import type { ActionOf } from '../AppAction.ts';
import type { Thunk } from '../Thunk.ts';

export const openGuide = (): ActionOf<'@guide/open'> => ({ type: '@guide/open' });

export const closeGuide = (): ActionOf<'@guide/close'> => ({ type: '@guide/close' });

export const setView =
  (view: GuideView): Thunk =>
  (dispatch) => {
    // Only a page or a category belongs to a node; for other views the old one is dropped first.
    if (view !== 'GUIDE_PAGE' && view !== 'GUIDE_CATEGORY') dispatch({ type: '@guide/unset-node' });
    dispatch({ type: '@guide/set-view', payload: view });
  };

export const openNode =
  (node: GuideIndexNode): Thunk =>
  (dispatch) => {
    dispatch(setView(node.type === 'page' ? 'GUIDE_PAGE' : 'GUIDE_CATEGORY'));
    dispatch({ type: '@guide/open-node', payload: node });
  };
