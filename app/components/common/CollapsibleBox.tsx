/*
 * Folds its children under a header button. The open state lives here and the button flips it, but
 * a change of the `opened` prop overrules it. Folded content stays mounted and inert, so what it
 * holds keeps its state.
 */
import { cx, Icon } from '@orvel/components';
import { type ComponentProps, type CSSProperties, type ReactNode, useId, useState } from 'react';
import styles from './CollapsibleBox.module.css';

export interface CollapsibleBoxProps extends ComponentProps<'div'> {
  /** With an `iconLabel` beside it, it may be a control of its own. */
  heading?: ReactNode;
  iconLabel?: ReactNode;
  variant?: 'tiny' | 'small' | 'large';
  noContentPadding?: boolean;
  headerJustifyContent?: CSSProperties['justifyContent'];
  /** How the box starts; a change of it opens or closes the box. */
  opened?: boolean;
}

export const CollapsibleBox = ({
  heading,
  iconLabel,
  variant = 'small',
  noContentPadding,
  headerJustifyContent = 'space-between',
  opened = false,
  className,
  children,
  ...rest
}: CollapsibleBoxProps) => {
  const id = useId();
  const [state, setState] = useState({ opened, isOpen: opened });
  // The stored `opened` is the prop as last seen. If it stays false, a box the user opened remains
  // open through rerenders; when it turns true, the box opens. Setting state during render makes
  // React start over before painting, so the old state never shows.
  if (state.opened !== opened) setState({ opened, isOpen: opened });
  const { isOpen } = state;
  // With both, only the icon label goes into the button, so a heading that is a control isn't
  // nested in another control.
  const hasBoth = !!heading && !!iconLabel;

  return (
    <div {...rest} className={cx(styles.box, styles[variant], isOpen && styles.open, className)}>
      <div className={styles.header} style={{ justifyContent: headerJustifyContent }}>
        {hasBoth && <div className={styles.heading}>{heading}</div>}
        <button
          type="button"
          className={cx(styles.toggle, !hasBoth && styles.alone)}
          aria-expanded={isOpen}
          aria-controls={id}
          onClick={() => setState({ opened, isOpen: !isOpen })}
        >
          {hasBoth ? iconLabel : heading || iconLabel}
          <Icon icon="ARROW_DOWN" size={variant === 'tiny' ? 12 : 20} className={styles.arrow} />
        </button>
      </div>
      <div id={id} className={styles.fold} inert={!isOpen}>
        <div className={cx(styles.content, noContentPadding && styles.noPadding)}>{children}</div>
      </div>
    </div>
  );
};
