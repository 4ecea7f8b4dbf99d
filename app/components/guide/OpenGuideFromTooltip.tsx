/*
 * Renders a small link button that opens one guide article by its id.
 */
import { Icon } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useGuideOpenNode } from '../../hooks/useGuideOpenNode.ts';
import { useLayoutSize } from '../../hooks/useLayoutSize.ts';
import styles from './OpenGuideFromTooltip.module.css';

/** For a tooltip's `openGuide` slot: opens the article with this id. */
export const OpenGuideFromTooltip = ({ id, dataTest }: { id: string; dataTest?: string }) => {
  const { openNodeById } = useGuideOpenNode();
  const { isMobileLayout } = useLayoutSize();
  return (
    <button
      type="button"
      className={styles.link}
      data-test={dataTest}
      onClick={(event) => {
        // Keeps the click from the elements around the tooltip, which may react to clicks
        // themselves. This happens on a mobile layout too, where the click then opens nothing.
        event.stopPropagation();
        if (!isMobileLayout) openNodeById(id);
      }}
    >
      <span className={styles.text}>
        <Translation id="TR_LEARN" />
      </span>
      <span className={styles.badge}>
        <Icon icon="LIGHTBULB" size={12} color="currentColor" />
      </span>
    </button>
  );
};
