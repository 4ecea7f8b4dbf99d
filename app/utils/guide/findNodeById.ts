/*
 * Searches the guide's tree depth first; a category can match as well as a page.
 */
import type { GuideIndexNode } from '../../state/GuideState.ts';

export const findNodeById = (id: string, node: GuideIndexNode): GuideIndexNode | undefined => {
  if (node.id === id) return node;
  if (node.type !== 'category') return undefined;
  return node.children.map((child) => findNodeById(id, child)).find(Boolean);
};
