import { cx } from '@orvel/components';
import { useTranslation } from '@orvel/content';
import { type KeyboardEvent, Suspense, useEffect, useState } from 'react';
import { lazyScreen } from '../../../components/Screens.ts';
import styles from './GuideColumn.module.css';

const GuidePanel = lazyScreen(() => import('../../guide/GuidePanel.tsx'), 'GuidePanel');

/** Dialogs listen on the window: what is typed into the guide mustn't become a PIN, nor submit one. */
const keepKeys = (event: KeyboardEvent) => {
  if (event.key !== 'F1' && event.key !== 'Escape') event.stopPropagation();
};

/** The open guide's place, at the right of the page or of a dialog. */
export const GuideColumn = ({ isBesideModal }: { isBesideModal: boolean }) => {
  const { translationString } = useTranslation();
  const [opener] = useState(document.activeElement);
  useEffect(
    () => () => {
      if (document.activeElement === document.body && opener instanceof HTMLElement)
        opener.focus({ preventScroll: true });
    },
    [opener],
  );

  return (
    <div className={styles.column}>
      <aside
        className={cx(styles.panel, isBesideModal && styles.besideModal)}
        aria-label={translationString('TR_GUIDE_VIEW_HEADLINE_LEARN_AND_DISCOVER')}
        data-test="@guide/panel"
        onKeyDown={keepKeys}
      >
        <Suspense>
          <GuidePanel />
        </Suspense>
      </aside>
    </div>
  );
};
