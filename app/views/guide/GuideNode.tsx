/*
 * Draws a guide entry as a button that opens it and reports the click. The same button serves
 * category lists and search results, where the description carries the preview of the match.
 */
import { cx, Icon } from '@orvel/components';
import type { ReactNode } from 'react';
import { openNode } from '../../actions/guide/guideActions.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useAnalytics } from '../../hooks/useAnalytics.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { GuideIndexNode } from '../../state/GuideState.ts';
import { getNodeTitle } from '../../utils/guide/guideNodes.ts';
import styles from './GuideNode.module.css';

/**
 * A component rather than a plain function, because it reads the language through a hook. Titles
 * already on screen therefore change with the language setting.
 */
export const NodeTitle = ({ node }: { node: GuideIndexNode }) =>
  useSelector(({ orvel }) => getNodeTitle(node, orvel.settings.language));

/** Opens an article or a category. */
export const GuideNode = ({ node, description }: { node: GuideIndexNode; description?: ReactNode }) => {
  const actions = useActions({ openNode });
  const { report } = useAnalytics();
  // The type picks the CSS class, and only a page gets the article icon.
  const { type, id } = node;
  return (
    <button
      type="button"
      className={cx(styles.node, styles[type])}
      data-test={`@guide/${type === 'page' ? 'node' : 'category'}${id}`}
      onClick={() => {
        actions.openNode(node);
        report({ type: 'guide/node/navigation', payload: { type, id } });
      }}
    >
      {type === 'page' && <Icon icon="ARTICLE" size={20} color="var(--TEXT_MUTED)" />}
      <span className={cx(styles.label, !description && styles.alone)}>
        <NodeTitle node={node} />
        {description}
      </span>
    </button>
  );
};
