/*
 * Draws the two links above an open article, the farther ancestor before the nearer one.
 * HeaderBreadcrumb looks the ancestors up in the guide's index by the id of the current node and
 * hands each to a Crumb. A click on a Crumb changes the view through the store's actions and then
 * reports the step to analytics.
 */
import { Link } from '@orvel/components';
import { Translation } from '@orvel/content';
import { openNode, setView } from '../../actions/guide/guideActions.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useAnalytics } from '../../hooks/useAnalytics.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { GuideIndexNode } from '../../state/GuideState.ts';
import { getAncestors } from '../../utils/guide/guideNodes.ts';
import { NodeTitle } from './GuideNode.tsx';
import styles from './HeaderBreadcrumb.module.css';

/** Without a category it leads to the guide's start. */
const Crumb = ({ category, name }: { category?: GuideIndexNode; name: string }) => {
  const actions = useActions({ openNode, setView });
  const { report } = useAnalytics();
  const open = () => {
    if (category) actions.openNode(category);
    else actions.setView('GUIDE_DEFAULT');
    // The start has no node, so it's reported with the id '/'.
    report({ type: 'guide/header/navigation', payload: { type: 'category', id: category?.id ?? '/' } });
  };
  return (
    <Link data-test={`@guide/headerBreadcrumb/${name}`} onClick={open}>
      {category ? <NodeTitle node={category} /> : <Translation id="TR_GUIDE_DASHBOARD" />}
    </Link>
  );
};

/** The last two steps of the way to the open article. */
export const HeaderBreadcrumb = () => {
  const { currentNode, indexNode } = useSelector(({ guide }) => guide);
  // Reversed, the list begins with the nearest ancestor. With just one, as for /privacy/tor.md,
  // grandparent is undefined and the first crumb leads to the start; with none, that crumb stands
  // alone.
  const [parent, grandparent] = currentNode ? getAncestors(currentNode.id, indexNode).reverse() : [];
  return (
    <div className={styles.breadcrumb}>
      <Crumb category={grandparent} name="previousCategoryLink" />
      {parent && (
        <>
          <span aria-hidden>/</span>
          <Crumb category={parent} name="categoryLink" />
        </>
      )}
    </div>
  );
};
