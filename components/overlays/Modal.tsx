/*
 * Renders a dialog box, by default on a backdrop, and tells its owner through onCancel when the
 * user wants it gone. It keeps no open state: it stays until the owner unmounts it. Measures are
 * handed to the style sheet as custom properties, four for each length. The backdrop's mousedown
 * and click handlers share a ref, so that a click counts by where its press began.
 */
import {
  type ComponentProps,
  type CSSProperties,
  type MouseEvent,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useId,
  useRef,
} from 'react';
import { Icon } from '../pictures/Icon.tsx';
import { H1 } from '../text/Headings.tsx';
import { cx } from '../theme/cx.ts';
import { useNames } from '../theme/NamesContext.ts';
import { useKeyPress } from '../theme/useKeyPress.ts';
import styles from './Modal.module.css';
import { useHeldFocus } from './useHeldFocus.ts';

/** One length for each width of the window: up to 576px, to 768px, to 992px and beyond. */
export type FourLengths = readonly [string, string, string, string];

export interface ModalProps extends Omit<ComponentProps<'div'>, 'onClick'> {
  /**
   * Also names the dialog; without it the caller should pass an aria-label. The close button sits
   * in the heading, so it is absent when there is none.
   */
  heading?: ReactNode;
  /** Stands above the box, on the backdrop. */
  header?: ReactNode;
  description?: ReactNode;
  /**
   * Replaces the lower padding of the box, even one given as modalPaddingBottom.
   */
  bottomBar?: ReactNode;
  /** Dismissed by the close button, Escape and a click on the backdrop; each calls `onCancel`. */
  cancelable?: boolean;
  /**
   * Reports a wish; nothing closes unless the owner acts on it.
   */
  onCancel?: () => void;
  onClick?: (event: MouseEvent<HTMLDivElement>) => void;
  size?: 'large' | 'small' | 'tiny';
  /** The box alone, within the page. */
  noBackground?: boolean;
  useFixedWidth?: boolean;
  fixedWidth?: FourLengths;
  useFixedHeight?: boolean;
  fixedHeight?: FourLengths;
  noPadding?: boolean;
  noHeadingPadding?: boolean;
  noSidePadding?: boolean;
  modalPaddingTop?: FourLengths;
  modalPaddingBottom?: FourLengths;
  modalPaddingSide?: FourLengths;
  contentPaddingSide?: FourLengths;
  showHeaderBorder?: boolean;
  /** Keeps the progress bar's place and shows nothing there. */
  hiddenProgressBar?: boolean;
  /**
   * The bar appears once both numbers are given, and a step of 0 counts as given.
   */
  totalProgressBarSteps?: number;
  currentProgressBarStep?: number;
  centerContent?: boolean;
  /** Leaves the guide panel at the right edge uncovered. */
  guideOpen?: boolean;
}

interface Preset {
  width: FourLengths;
  paddingBox: FourLengths;
  paddingContent: FourLengths;
}

const NONE: FourLengths = ['0px', '0px', '0px', '0px'];
const HEIGHT: FourLengths = ['90vh', '90vh', '620px', '620px'];

const PRESETS: Record<'large' | 'small' | 'tiny', Preset> = {
  large: {
    width: ['95vw', '90vw', '720px', '720px'],
    paddingBox: ['16px', '35px', '35px', '35px'],
    paddingContent: ['16px', '40px', '40px', '40px'],
  },
  small: {
    width: ['95vw', '90vw', '600px', '600px'],
    paddingBox: ['16px', '35px', '35px', '35px'],
    paddingContent: ['16px', '40px', '40px', '40px'],
  },
  tiny: {
    width: ['360px', '360px', '360px', '360px'],
    paddingBox: ['16px', '24px', '24px', '24px'],
    paddingContent: ['16px', '32px', '32px', '32px'],
  },
};

/** The style sheet picks one of the four by the window's width. */
const toBands = (name: string, lengths: FourLengths) =>
  Object.fromEntries(lengths.map((length, band) => [`--${name}${band + 1}`, length]));

/**
 * Several defaults read properties that stand before them, so size, heading, noPadding and
 * noSidePadding must stay ahead of the paddings. With a heading the upper padding of the box
 * defaults to 0, and a modalPaddingTop given by the caller still wins.
 */
export const Modal = ({
  children,
  heading,
  header,
  description,
  bottomBar,
  cancelable = false,
  onCancel,
  onClick,
  size = 'large',
  noBackground = false,
  useFixedWidth = true,
  fixedWidth = PRESETS[size].width,
  useFixedHeight = false,
  fixedHeight = HEIGHT,
  noPadding,
  noHeadingPadding,
  noSidePadding,
  modalPaddingTop = heading || noPadding ? NONE : PRESETS[size].paddingBox,
  modalPaddingBottom = noPadding ? NONE : PRESETS[size].paddingBox,
  modalPaddingSide = NONE,
  contentPaddingSide = noPadding || noSidePadding ? NONE : PRESETS[size].paddingContent,
  showHeaderBorder = true,
  hiddenProgressBar,
  totalProgressBarSteps,
  currentProgressBarStep,
  centerContent,
  guideOpen,
  className,
  style,
  ...rest
}: ModalProps) => {
  const names = useNames();
  // Differs for each dialog, so that several open at once do not point at each other's heading.
  const headingId = useId();
  const box = useRef<HTMLDivElement>(null);
  const isPressedInside = useRef(false);
  // The two flags, a backdrop present and the guide closed, are the same that decide aria-modal
  // below. With the guide open, Tab may leave the dialog to reach it.
  useHeldFocus(box, !noBackground, !guideOpen);

  // Reads the current cancelable and onCancel without making the effect depend on them. As a
  // dependency, a new onCancel passed while Escape is down would cancel a second time.
  const cancel = useEffectEvent(() => {
    if (cancelable) onCancel?.();
  });
  // One press is one cancel, however long the key is held.
  const isEscapeDown = useKeyPress('Escape');
  // Runs when the key changes between up and down; repeats of a held key leave the value true and
  // start nothing.
  useEffect(() => {
    if (isEscapeDown) cancel();
  }, [isEscapeDown]);

  const hasProgress = totalProgressBarSteps !== undefined && currentProgressBarStep !== undefined;
  // Step 2 of 4 gives 0.5, drawn as 50%. A total of 0 is divided as 1, which avoids 0 / 0, and the
  // final 0 replaces the false of a hidden bar.
  const progress = (!hiddenProgressBar && (currentProgressBarStep ?? 0) / (totalProgressBarSteps || 1)) || 0;

  // toBands turns a width into --width1 to --width4, for a large dialog 95vw, 90vw, 720px and
  // 720px. The caller's style follows the bands and can override them. Passed properties may
  // replace the role or the label, but not the ref, which the focus handling needs. The tabIndex
  // of -1 lets the box take the focus from a script.
  const dialog = (
    // biome-ignore lint/a11y/useKeyWithClickEvents: clicks are only kept from the backdrop here
    <div
      role="dialog"
      aria-modal={!noBackground && !guideOpen}
      aria-labelledby={heading ? headingId : undefined}
      tabIndex={-1}
      {...rest}
      ref={box}
      className={cx(
        styles.box,
        !noBackground && styles.raised,
        useFixedWidth ? styles.fixedWidth : styles.freeWidth,
        useFixedHeight ? styles.fixedHeight : styles.freeHeight,
        className,
      )}
      style={
        {
          ...toBands('width', fixedWidth),
          ...toBands('height', fixedHeight),
          ...toBands('top', modalPaddingTop),
          ...toBands('bottom', bottomBar ? NONE : modalPaddingBottom),
          ...toBands('side', modalPaddingSide),
          ...toBands('content', contentPaddingSide),
          ...style,
        } as CSSProperties
      }
      onClick={(event) => {
        // The caller's handler runs first, then the click ends here, so neither the backdrop nor a
        // clickable parent in the component tree reacts to it.
        onClick?.(event);
        event.stopPropagation();
      }}
    >
      {heading && (
        <H1
          className={cx(
            styles.heading,
            noHeadingPadding && styles.noHeadingPadding,
            cancelable && styles.cancelable,
            showHeaderBorder && styles.bordered,
            hasProgress && !hiddenProgressBar && styles.overTrack,
            (hasProgress || hiddenProgressBar) && styles.noMargin,
          )}
        >
          <span id={headingId}>{heading}</span>
          {cancelable && (
            <button
              type="button"
              className={styles.close}
              data-test="@modal/close-button"
              aria-label={names.close}
              onClick={() => onCancel?.()}
            >
              <Icon icon="CROSS" size={24} color="var(--TYPE_DARK_GREY)" />
            </button>
          )}
        </H1>
      )}
      {(hasProgress || hiddenProgressBar) && (
        <div className={cx(styles.track, hiddenProgressBar && styles.hidden)}>
          {progress > 0 && <div className={styles.fill} style={{ width: `${100 * progress}%` }} />}
        </div>
      )}
      {description && <div className={styles.description}>{description}</div>}
      <div className={cx(styles.content, centerContent && styles.centered)}>{children}</div>
      {bottomBar && <div className={styles.bottomBar}>{bottomBar}</div>}
    </div>
  );

  // The header belongs to the backdrop and is left out along with it.
  if (noBackground) return dialog;
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: Escape does the same
    // biome-ignore lint/a11y/noStaticElementInteractions: a shortcut beside Escape and the close button
    <div
      className={cx(styles.backdrop, guideOpen && styles.besideGuide)}
      data-test="@modal"
      onMouseDown={({ target, currentTarget }) => {
        // The box stops clicks but not mousedown, so presses within it arrive here. When one
        // starts in the box and ends on the backdrop, the browser sends the click to their common
        // parent, the backdrop, and the target alone would look right. Each new press sets the
        // value anew; one on the header counts as inside too.
        isPressedInside.current = target !== currentTarget;
      }}
      onClick={({ target, currentTarget }) => {
        // Letting go here after marking a text in the box is no click on the backdrop.
        if (target === currentTarget && !isPressedInside.current && cancelable) onCancel?.();
      }}
    >
      {header && (
        <div role="status" className={styles.header}>
          {header}
        </div>
      )}
      {dialog}
    </div>
  );
};
