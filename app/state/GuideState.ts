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
