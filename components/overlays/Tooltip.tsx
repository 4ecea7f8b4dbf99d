import {
  type ComponentProps,
  type CSSProperties,
  type FocusEvent,
  type ReactNode,
  useEffect,
  useId,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { createPortal } from 'react-dom';
import { Link } from '../text/Link.tsx';
import { cx } from '../theme/cx.ts';
import styles from './Tooltip.module.css';
import { useEscape } from './useEscape.ts';

type Side = 'top' | 'bottom' | 'left' | 'right';

export interface TooltipProps extends Omit<ComponentProps<'div'>, 'content' | 'title'> {
  /** Without it the children stand alone. */
  content?: ReactNode;
  title?: ReactNode;
  placement?: Side | `${Side}-start` | `${Side}-end`;
  /** The pointer may move into the popup, for instance to a link there. */
  interactive?: boolean;
  /** Milliseconds before it shows and before it hides. */
  delay?: number;
  /** Pixels between the element and the popup. */
  offset?: number;
  /** In pixels. */
  maxWidth?: number;
  /** A white panel in place of the dark note. */
  rich?: boolean;
  /** Underlines the element. */
  dashed?: boolean;
  cursor?: CSSProperties['cursor'];
  openGuide?: { node: ReactNode };
  readMore?: { link: string; text: ReactNode };
}

const FOCUSABLE = 'a[href], :is(button, input, select, textarea):enabled, [tabindex]';

/** What has the focus while the keyboard is there. */
const getControl = (anchor: HTMLElement | null) => anchor?.querySelector<HTMLElement>(FOCUSABLE) ?? anchor;

export const Tooltip = ({
  children,
  content,
  title,
  placement = 'top',
  interactive = true,
  delay = 200,
  offset = 10,
  maxWidth = 400,
  rich,
  dashed,
  cursor = 'help',
  openGuide,
  readMore,
  className,
  ...rest
}: TooltipProps) => {
  const id = useId();
  const anchor = useRef<HTMLDivElement>(null);
  const popup = useRef<HTMLDivElement>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const hasNote = !!content && !!children;
  const [isAsked, setIsAsked] = useState(false);
  const isWanted = isAsked && hasNote;
  // The popup outlives the wish for it until its closing motion has ended.
  const [isThere, setIsThere] = useState(false);

  const change = (isNowWanted: boolean, milliseconds: number) => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => {
      if (isNowWanted) setIsThere(true);
      setIsAsked(isNowWanted);
    }, milliseconds);
  };
  const show = () => change(true, delay);
  const hide = () => change(false, delay);
  useEffect(() => () => clearTimeout(timer.current), []);

  useEscape(isWanted, () => {
    if (popup.current?.contains(document.activeElement)) getControl(anchor.current)?.focus();
    change(false, 0);
  });

  // The keyboard may go on to a link in the popup.
  const leave = ({ relatedTarget }: FocusEvent) => {
    if (!popup.current?.contains(relatedTarget)) change(false, 0);
  };

  useLayoutEffect(() => {
    const element = anchor.current?.firstElementChild ?? anchor.current;
    if (!isThere || !(element instanceof HTMLElement)) return;
    if (!isWanted) {
      popup.current?.hidePopover();
      return;
    }
    popup.current?.showPopover({ source: element });
    const control = getControl(anchor.current);
    control?.setAttribute('aria-describedby', id);
    return () => control?.removeAttribute('aria-describedby');
  }, [isThere, isWanted, id]);

  // What can't take the focus by itself takes it here, so that the keyboard reaches the note too.
  useLayoutEffect(() => {
    if (!hasNote) anchor.current?.removeAttribute('tabindex');
    else if (anchor.current) anchor.current.tabIndex = anchor.current.querySelector(FOCUSABLE) ? -1 : 0;
  });

  const [side, align] = placement.split('-') as [Side, string?];
  return (
    // The wrappers stay when the note goes, or the child would be mounted anew and lose its focus and text.
    <div className={hasNote ? className : styles.absent}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: only watches over the element inside */}
      <div
        ref={anchor}
        className={hasNote ? cx(styles.anchor, dashed && styles.dashed) : styles.absent}
        style={{ '--cursor': cursor } as CSSProperties}
        onMouseEnter={show}
        onMouseLeave={hide}
        onFocus={({ target }) => target.matches(':focus-visible') && change(true, 0)}
        onBlur={leave}
      >
        {children}
      </div>
      {isThere &&
        hasNote &&
        createPortal(
          <div
            role="tooltip"
            data-test="@tooltip"
            onMouseEnter={interactive ? show : undefined}
            onMouseLeave={hide}
            onBlur={leave}
            {...rest}
            ref={popup}
            id={id}
            popover="manual"
            className={cx(
              styles.popup,
              styles[side],
              align && styles[align],
              rich ? styles.rich : styles.note,
              !interactive && styles.untouchable,
            )}
            style={{ maxWidth, '--offset': `${offset}px`, ...rest.style } as CSSProperties}
            onTransitionEnd={({ target, currentTarget }) => {
              if (target === currentTarget && !currentTarget.matches(':popover-open')) setIsThere(false);
            }}
          >
            {title && <div className={styles.title}>{title}</div>}
            {openGuide && !rich && <div className={styles.guide}>{openGuide.node}</div>}
            <div className={styles.content}>{content}</div>
            {readMore && !rich && (
              <div className={styles.readMore}>
                <Link variant="nostyle" href={readMore.link}>
                  {readMore.text}
                </Link>
              </div>
            )}
          </div>,
          document.body,
        )}
    </div>
  );
};
