import { openGuide, openNode } from '../actions/guide/guideActions.ts';
import { findNodeById } from '../utils/guide/findNodeById.ts';
import { useActions } from './useActions.ts';
import { useSelector } from './useSelector.ts';

/** Opens the guide at an article or a category. */
export const useGuideOpenNode = () => {
  const { indexNode, open } = useSelector(({ guide }) => ({ indexNode: guide.indexNode, open: guide.open }));
  const actions = useActions({ openGuide, openNode });

  const openNodeById = (id: string) => {
    const node = findNodeById(id, indexNode);
    if (!node) {
      console.error(`Guide node with id: ${id} was not found.`);
      return;
    }
    actions.openNode(node);
    if (!open) actions.openGuide();
  };
  return { openNodeById };
};
