/*
 * Draws the bar at the top of the guide's views, with a close button and, where asked for, a way
 * back, a label or a breadcrumb. It takes the scroll state from ScrollContext, so it has to be
 * rendered inside the provider to follow the scrolling.
 */
import { cx, Icon, type IconName } from '@orvel/components';
import { type MessageId, useTranslation } from '@orvel/content';
import { type ReactNode, useContext } from 'react';
import { closeGuide } from '../../actions/guide/guideActions.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useAnalytics } from '../../hooks/useAnalytics.ts';
import styles from './GuideHeader.module.css';
import { HeaderBreadcrumb } from './HeaderBreadcrumb.tsx';
import { ScrollContext } from './ViewWrapper.tsx';

/**
 * A key here is also the CSS class, the end of the test id and the type in the analytics, so
 * renaming one changes all of these.
 */
const BUTTONS = {
  back: { icon: 'ARROW_LEFT_LONG', name: 'TR_BACK' },
  close: { icon: 'CROSS', name: 'TR_CLOSE' },
} satisfies Record<string, { icon: IconName; name: MessageId }>;

const HeaderButton = ({ type, onClick }: { type: keyof typeof BUTTONS; onClick(): void }) => {
  const { report } = useAnalytics();
  const { translationString } = useTranslation();
  return (
    <button
      type="button"
      className={cx(styles.button, styles[type])}
      aria-label={translationString(BUTTONS[type].name)}
      data-test={`@guide/button-${type}`}
      onClick={() => {
        onClick();
        report({ type: 'guide/header/navigation', payload: { type } });
      }}
    >
      <Icon icon={BUTTONS[type].icon} size={20} color="currentColor" />
    </button>
  );
};

interface GuideHeaderProps {
  /**
   * Its presence decides both whether the back button is drawn and which class the label gets.
   */
  back?(): void;
  label?: ReactNode;
  useBreadcrumb?: boolean;
}

export const GuideHeader = ({ back, label, useBreadcrumb }: GuideHeaderProps) => {
  const actions = useActions({ closeGuide });
  const isScrolled = useContext(ScrollContext);
  return (
    <div className={cx(styles.header, isScrolled && styles.scrolled)}>
      {useBreadcrumb && <HeaderBreadcrumb />}
      {back && <HeaderButton type="back" onClick={back} />}
      {label && <h2 className={back ? styles.label : styles.title}>{label}</h2>}
      <HeaderButton type="close" onClick={actions.closeGuide} />
    </div>
  );
};
