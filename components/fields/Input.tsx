/*
 * Draws a text field with its label row, addons inside it and a text below or beside it. The value
 * belongs to the owner: nothing is stored here. One id, given or generated, ties the label, the
 * field and the bottom text together. The width of an addon travels through the custom property
 * `--ADDON_WIDTH`: `reportWidth` sets it on the element around the field, and the right padding of
 * the field reads it.
 */
import { type ComponentProps, type CSSProperties, type ReactNode, type Ref, useId } from 'react';
import { Icon } from '../pictures/Icon.tsx';
import { cx } from '../theme/cx.ts';
import { getStateStyle, type InputState } from '../theme/getStateColor.ts';
import { useNames } from '../theme/NamesContext.ts';
import { useTheme } from '../theme/ThemeContext.tsx';
import { BottomText, type FieldFrameProps, LabelRow } from './FieldFrame.tsx';
import styles from './Input.module.css';

/**
 * `width` is taken out because here it sizes the wrapper, and `ref` because `innerRef` takes its
 * place.
 */
export interface InputProps extends FieldFrameProps, Omit<ComponentProps<'input'>, 'ref' | 'width'> {
  innerRef?: Ref<HTMLInputElement>;
  variant?: 'small' | 'medium' | 'large';
  state?: InputState;
  labelAddonIsVisible?: boolean;
  /** Stands inside the field. */
  innerAddon?: ReactNode;
  addonAlign?: 'left' | 'right';
  clearButton?: boolean;
  /**
   * The clear icon only calls this; the text goes when the owner passes an empty value.
   */
  onClear?: () => void;
  errorPosition?: 'bottom' | 'right';
  /** Fades the value out to the right. */
  isPartiallyHidden?: boolean;
  /** Pixels added to the padding on the left and on the right. */
  textIndent?: readonly [number, number];
  /**
   * A native `disabled` among the other props is spread after this one and wins.
   */
  isDisabled?: boolean;
  monospace?: boolean;
  /** In pixels. */
  width?: number;
  borderWidth?: number;
  borderRadius?: number;
  dataTest?: string;
  /**
   * Its class is added to the wrapper's own. Its style comes last and overrides the width and the
   * state styles.
   */
  wrapperProps?: ComponentProps<'div'>;
}

/**
 * Pixels on either side of the text, before `textIndent` is added.
 */
const PADDING = 16;

/** The addon may be any content. Asking for its width would lay out the page anew for each field. */
const reportWidth = (addon: HTMLDivElement) => {
  // The first report follows once observing starts and later ones come with each change of size,
  // so no separate first measurement is needed.
  const observer = new ResizeObserver(([entry]) =>
    addon.parentElement?.style.setProperty('--ADDON_WIDTH', `${entry!.contentRect.width}px`),
  );
  observer.observe(addon);
  // React calls the function that a ref callback returns when the element is removed, which ends
  // the observing.
  return () => observer.disconnect();
};

export const Input = ({
  innerRef,
  variant = 'large',
  type = 'text',
  value,
  state,
  label,
  labelAddon,
  labelAddonIsVisible,
  labelRight,
  bottomText,
  noTopLabel,
  noError,
  innerAddon,
  addonAlign = 'right',
  clearButton,
  onClear,
  errorPosition = 'bottom',
  isPartiallyHidden,
  textIndent,
  isDisabled,
  monospace,
  width,
  borderWidth = 2,
  borderRadius = 4,
  dataTest,
  wrapperProps,
  className,
  style,
  id,
  ...rest
}: InputProps) => {
  const theme = useTheme();
  const names = useNames();
  const ownId = useId();
  const fieldId = id ?? ownId;

  // Both addons would write the same width property, so the left one is measured only when there
  // is no right one.
  const hasLeftAddon = Boolean(innerAddon) && addonAlign === 'left';
  // `clearButton` counts even while the value is empty and no icon shows, so the measured element
  // stays in place as the user types.
  const hasRightAddon = (Boolean(innerAddon) && addonAlign === 'right') || Boolean(clearButton);
  const [indentLeft, indentRight] = textIndent ?? [0, 0];
  // An addon 40 pixels wide gives 50 on the right. A given `textIndent` turns this off: [24, 0]
  // gives 40 on the left and 16 on the right.
  const paddingRight =
    !textIndent && (hasLeftAddon || hasRightAddon)
      ? 'calc(var(--ADDON_WIDTH, 0px) + 10px)'
      : PADDING + indentRight;
  const isErrorRight = errorPosition === 'right';

  return (
    <div
      data-test={dataTest}
      {...wrapperProps}
      className={cx(styles.wrapper, wrapperProps?.className)}
      style={
        {
          width: width ? `${width}px` : undefined,
          ...getStateStyle(state, theme),
          ...wrapperProps?.style,
        } as CSSProperties
      }
    >
      <LabelRow {...{ fieldId, label, labelAddon, labelAddonIsVisible, labelRight, noTopLabel }} />
      <div className={cx(isErrorRight && styles.row)}>
        <div className={styles.field}>
          {hasLeftAddon && (
            <div ref={hasRightAddon ? undefined : reportWidth} className={cx(styles.addon, styles.left)}>
              {innerAddon}
            </div>
          )}
          {isPartiallyHidden && <div className={styles.fade} />}
          <input
            autoComplete="off"
            autoCorrect="off"
            autoCapitalize="off"
            spellCheck={false}
            data-lpignore="true"
            disabled={isDisabled}
            aria-invalid={state === 'error' || undefined}
            aria-describedby={bottomText && !noError ? `${fieldId}-text` : undefined}
            {...rest}
            ref={innerRef}
            id={fieldId}
            type={type}
            value={value}
            className={cx(
              styles.input,
              styles[variant],
              state && styles.stateful,
              monospace && styles.monospace,
              className,
            )}
            style={{
              paddingLeft: PADDING + indentLeft,
              paddingRight,
              borderWidth,
              borderRadius,
              ...style,
            }}
          />
          {/* After the field, so that Tab reaches it there. */}
          {hasRightAddon && (
            <div ref={reportWidth} className={cx(styles.addon, styles.right)}>
              {addonAlign === 'right' && innerAddon}
              {clearButton && value && (
                <Icon
                  icon="CANCEL"
                  size={12}
                  color="var(--TYPE_DARK_GREY)"
                  className={styles.clear}
                  aria-label={names.clear}
                  onClick={() => onClear?.()}
                />
              )}
            </div>
          )}
        </div>
        <BottomText id={`${fieldId}-text`} isRight={isErrorRight} {...{ bottomText, noError }} />
      </div>
    </div>
  );
};
