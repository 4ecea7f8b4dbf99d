/*
 * Looks up a guide node by its id in the loaded index, opens it and reports the navigation. An
 * unknown id is logged to the console and changes nothing: no node is opened and nothing is
 * reported.
 */
import { openGuide, openNode } from '../actions/guide/guideActions.ts';
import { findNodeById } from '../utils/guide/findNodeById.ts';
import { useActions } from './useActions.ts';
import { useAnalytics } from './useAnalytics.ts';
import { useSelector } from './useSelector.ts';

/** Opens the guide at an article or a category. */
export const useGuideOpenNode = () => {
  const { indexNode, open } = useSelector(({ guide }) => ({ indexNode: guide.indexNode, open: guide.open }));
  const actions = useActions({ openGuide, openNode });
  const { report } = useAnalytics();

  const openNodeById = (id: string) => {
    const node = findNodeById(id, indexNode);
    if (!node) {
      console.error(`Guide node with id: ${id} was not found.`);
      return;
    }
    actions.openNode(node);
    // The node is chosen first, so the guide opens with it already set.
    if (!open) actions.openGuide();
    report({ type: 'guide/tooltip-link/navigation', payload: { id } });
  };
  return { openNodeById };
};
