/*
 * Draws a multi-line field with its label row, an optional bubble and the text below. One id ties
 * the parts together, so that the label names the field and the bottom text describes it.
 * `className` goes to the wrapper, whereas `style` and the remaining props go to the textarea.
 */
import { type ComponentProps, type CSSProperties, type ReactNode, type Ref, useId } from 'react';
import { cx } from '../theme/cx.ts';
import { getStateStyle, type InputState } from '../theme/getStateColor.ts';
import { useTheme } from '../theme/ThemeContext.tsx';
import { BottomText, type FieldFrameProps, LabelRow } from './FieldFrame.tsx';
import styles from './Textarea.module.css';

export interface TextareaProps extends FieldFrameProps, Omit<ComponentProps<'textarea'>, 'ref'> {
  innerRef?: Ref<HTMLTextAreaElement>;
  state?: InputState;
  /** With this the field grows with its text up to so many rows. */
  maxRows?: number;
  /** Content of a dark bubble below the field. */
  tooltipAction?: ReactNode;
  /**
   * Sets `disabled` ahead of the remaining props, so a `disabled` passed among them wins.
   */
  isDisabled?: boolean;
  monospace?: boolean;
  /** In pixels. */
  width?: number;
  borderWidth?: number;
  borderRadius?: number;
  /**
   * Its `style` is merged after the colours of the state and can override them.
   */
  wrapperProps?: ComponentProps<'div'>;
}

export const Textarea = ({
  innerRef,
  state,
  label,
  labelAddon,
  labelRight,
  bottomText,
  noTopLabel,
  noError,
  rows = 5,
  maxRows,
  tooltipAction,
  isDisabled,
  monospace,
  width,
  borderWidth = 2,
  borderRadius = 4,
  wrapperProps,
  className,
  style,
  id,
  children,
  ...rest
}: TextareaProps) => {
  const theme = useTheme();
  const ownId = useId();
  const fieldId = id ?? ownId;
  // The border counts twice, for the top and bottom edges: 5 lines with a border of 2 give
  // `calc(5lh + 28px + 4px)`. With `maxRows` this sets both limits, because a field sized by its
  // content disregards `rows`.
  const toHeight = (lines: number) => `calc(${lines}lh + 28px + ${2 * borderWidth}px)`;

  return (
    <div
      {...wrapperProps}
      className={cx(styles.wrapper, wrapperProps?.className, className)}
      style={{ ...getStateStyle(state, theme), ...wrapperProps?.style } as CSSProperties}
    >
      <LabelRow {...{ fieldId, label, labelAddon, labelRight, noTopLabel }} />
      <textarea
        autoComplete="off"
        autoCorrect="off"
        autoCapitalize="off"
        spellCheck={false}
        disabled={isDisabled}
        aria-invalid={state === 'error' || undefined}
        aria-describedby={bottomText && !noError ? `${fieldId}-text` : undefined}
        {...rest}
        ref={innerRef}
        id={fieldId}
        rows={rows}
        className={cx(styles.textarea, state && styles.stateful, monospace && styles.monospace)}
        style={{
          width,
          borderWidth,
          borderRadius,
          ...(maxRows && { fieldSizing: 'content', minHeight: toHeight(rows), maxHeight: toHeight(maxRows) }),
          ...style,
        }}
      />
      {tooltipAction && <div className={styles.bubble}>{tooltipAction}</div>}
      {children}
      <BottomText id={`${fieldId}-text`} {...{ bottomText, noError }} />
    </div>
  );
};
