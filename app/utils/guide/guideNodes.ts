import type { GuideIndexNode } from '../../state/GuideState.ts';

export type GuidePages = Record<string, GuideIndexNode>;

export const getNodeTitle = ({ title }: GuideIndexNode, language: string): string =>
  title[language] || title.en!;

/** The pages by id, in the order of the tree. */
export const collectGuidePages = (node: GuideIndexNode): GuidePages =>
  node.type === 'page' ? { [node.id]: node } : Object.assign({}, ...node.children.map(collectGuidePages));

/** The categories between the root and a node, the outermost first. */
export const getAncestors = (id: string, root: GuideIndexNode): GuideIndexNode[] => {
  const next = root.type === 'category' && root.children.find((child) => id.startsWith(`${child.id}/`));
  return next ? [next, ...getAncestors(id, next)] : [];
};
