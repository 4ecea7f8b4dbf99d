/*
 * Renders the guide's current node, if it is a category, as groups under headings. Each group goes
 * through GuideCategories, which draws nothing for a page or an empty category, so all children
 * can be passed to it unfiltered.
 */
import { Translation } from '@orvel/content';
import { setView } from '../../actions/guide/guideActions.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import { GuideCategories } from './GuideCategories.tsx';
import { GuideHeader } from './GuideHeader.tsx';
import { NodeTitle } from './GuideNode.tsx';
import { Content, ViewWrapper } from './ViewWrapper.tsx';

/** A category's own articles first, then those of each category within it. */
export const GuideCategory = () => {
  const node = useSelector(({ guide }) => guide.currentNode);
  const actions = useActions({ setView });
  if (node?.type !== 'category') return null;
  // Placed in a copy of the node below, leaving the store's own untouched. With no pages the
  // articles heading disappears as well.
  const pages = node.children.filter(({ type }) => type === 'page');
  return (
    <ViewWrapper key={node.id}>
      <GuideHeader back={() => actions.setView('GUIDE_DEFAULT')} label={<NodeTitle node={node} />} />
      <Content>
        <GuideCategories node={{ ...node, children: pages }} label={<Translation id="TR_GUIDE_ARTICLES" />} />
        {node.children.map((child) => (
          <GuideCategories key={child.id} node={child} label={<NodeTitle node={child} />} />
        ))}
      </Content>
    </ViewWrapper>
  );
};
