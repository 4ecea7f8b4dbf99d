/*
 * Renders a trigger with a floating menu and keeps whether that menu is open. Opening and closing
 * run through toggle, which tells the owner, sets the state and gives the focus back to the
 * trigger. The trigger's click, a chosen option, the master link, a press outside, Escape, Tab and
 * the handle end there. The rows and their keys belong to DropdownItems, which reports back
 * through onChoose and onLeave.
 */
import {
  type CSSProperties,
  cloneElement,
  type MouseEvent,
  type ReactElement,
  type Ref,
  useCallback,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { createPortal } from 'react-dom';
import { Icon, type IconProps } from '../pictures/Icon.tsx';
import { cx } from '../theme/cx.ts';
import { useNames } from '../theme/NamesContext.ts';
import { useOnClickOutside } from '../theme/useOnClickOutside.ts';
import styles from './Dropdown.module.css';
import {
  type DropdownGroup,
  DropdownItems,
  DropdownMenu,
  DropdownMenuItem,
  type DropdownOption,
  type MasterLink,
} from './DropdownMenu.tsx';
import { useEscape } from './useEscape.ts';

/**
 * Calling close on a menu that is already shut still tells onToggle false.
 */
export interface DropdownHandle {
  close: () => void;
}

/**
 * The inherited icon properties reach the default icon alone; with a trigger of one's own they are
 * not passed on. The className goes to the wrapper in both cases.
 */
export interface DropdownProps extends Omit<IconProps, 'icon' | 'onClick' | 'onToggle' | 'ref' | 'children'> {
  items: DropdownGroup[];
  /** The trigger; without it an icon. */
  children?: ReactElement;
  isDisabled?: boolean;
  alignMenu?: 'left' | 'right' | 'top-left' | 'top-right';
  /** Pixels between the trigger and the menu. */
  offset?: number;
  /**
   * Also the upper margin of the master link, unless it is 0.
   */
  topPadding?: number;
  bottomPadding?: number;
  horizontalPadding?: number;
  minWidth?: number;
  /** Opens where the trigger was clicked. */
  absolutePosition?: boolean;
  /** Where the menu is put with `absolutePosition`, out of clipping containers. */
  appendTo?: HTMLElement;
  /** Told each wish to open or close. */
  onToggle?: (isOpen: boolean) => void;
  masterLink?: MasterLink;
  /**
   * A replacement menu must attach the ref it is given, and a replacement item must spread its
   * extra properties onto a focusable element, or the keyboard finds no rows.
   */
  components?: { DropdownMenu?: typeof DropdownMenu; DropdownMenuItem?: typeof DropdownMenuItem };
  ref?: Ref<DropdownHandle>;
}

const FOCUSABLE = 'a[href], button, input, select, textarea, [tabindex]';

export const Dropdown = ({
  items,
  children,
  className,
  isDisabled = false,
  alignMenu = 'left',
  offset = 10,
  topPadding = 8,
  bottomPadding = 8,
  horizontalPadding = 0,
  minWidth = 140,
  absolutePosition,
  appendTo,
  onToggle,
  masterLink,
  components,
  ref,
  ...rest
}: DropdownProps) => {
  const names = useNames();
  const wrapper = useRef<HTMLDivElement>(null);
  const trigger = useRef<Element>(null);
  const menu = useRef<HTMLDivElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  const [place, setPlace] = useState({ left: 0, top: 0 });

  // The owner is told even when the state stays the same. setIsOpen only schedules a render, so
  // the menu is still in the page when the focus is checked below. A focus that has moved
  // elsewhere is left alone.
  const toggle = useCallback(
    (isWanted: boolean) => {
      onToggle?.(isWanted);
      setIsOpen(isWanted);
      // The focus goes back with the menu that held it.
      if (!isWanted && menu.current?.contains(document.activeElement)) {
        const element = trigger.current;
        // A trigger that is a control takes the focus itself; one that wraps a control, such as a
        // span around a button, passes it to the first match inside.
        const control = element?.matches(FOCUSABLE) ? element : element?.querySelector(FOCUSABLE);
        if (control instanceof HTMLElement) control.focus();
      }
    },
    [onToggle],
  );
  useImperativeHandle(ref, () => ({ close: () => toggle(false) }), [toggle]);

  // Found by its place: not every trigger hands out a reference to its element.
  useLayoutEffect(() => {
    // Runs after each render, so a replaced trigger is picked up. It relies on the trigger being
    // the wrapper's first child, ahead of the menu.
    trigger.current = wrapper.current?.firstElementChild ?? null;
  });
  // The trigger counts as inside: otherwise its mousedown would close the menu and the click that
  // follows would open it again. While closed there is nothing to watch.
  const inside = useMemo(() => (isOpen ? [trigger, menu] : []), [isOpen]);
  const close = useCallback(() => toggle(false), [toggle]);
  useOnClickOutside(inside, close);
  useEscape(isOpen, close);

  useLayoutEffect(() => {
    // The list takes the focus rather than a row, so that arrows and letters work at once with
    // nothing preselected.
    if (isOpen) menu.current?.querySelector('ul')?.focus({ preventScroll: true });
  }, [isOpen]);

  // Both branches give document coordinates. pageX and pageY include scrolling, the rectangle does
  // not: a trigger whose bottom is at 60 in a window scrolled by 500 gives a top of 560. A click
  // by keyboard has a detail of 0. The place and the open state land in the same render.
  const press = (event: MouseEvent) => {
    toggle(!isOpen);
    const { left, bottom } = event.currentTarget.getBoundingClientRect();
    // The keyboard clicks nowhere.
    setPlace(
      event.detail
        ? { left: event.pageX, top: event.pageY }
        : { left: left + window.scrollX, top: bottom + window.scrollY },
    );
  };
  const state = { 'aria-haspopup': true, 'aria-expanded': isOpen } as const;

  // An option without a callback closes the menu too, hence the separate test for undefined, which
  // is falsy like the false that keeps it open.
  const choose = (option: DropdownOption) => {
    const result = option.callback?.();
    if (result === undefined || result) toggle(false);
  };

  const isAbove = alignMenu.startsWith('top');
  const Menu = components?.DropdownMenu ?? DropdownMenu;
  // The gap is a margin. With an offset of 10, left gives a marginTop of 10 and top-left a
  // marginBottom of 10; with absolutePosition top-left gives a marginTop of -10, as the box then
  // hangs from its top edge.
  const floating = isOpen && (
    <Menu
      ref={menu}
      className={cx(!absolutePosition && styles[alignMenu])}
      style={
        {
          minWidth,
          padding: `${topPadding}px ${horizontalPadding}px ${bottomPadding}px`,
          [isAbove && !absolutePosition ? 'marginBottom' : 'marginTop']:
            isAbove && absolutePosition ? -offset : offset,
          ...(absolutePosition && place),
        } as CSSProperties
      }
    >
      {masterLink && (
        <button
          type="button"
          className={styles.masterLink}
          style={{
            marginTop: topPadding || undefined,
            marginRight: horizontalPadding ? horizontalPadding + 5 : undefined,
          }}
          onClick={() => {
            // Without a callback the link does nothing and the menu stays open. Unlike an
            // option's, the callback's result is ignored.
            if (!masterLink.callback) return;
            masterLink.callback();
            toggle(false);
          }}
        >
          {masterLink.label}
          <Icon icon={masterLink.icon} size={10} color="var(--TEXT_GREEN)" />
        </button>
      )}
      <DropdownItems
        items={items}
        Item={components?.DropdownMenuItem ?? DropdownMenuItem}
        onChoose={choose}
        onLeave={close}
      />
    </Menu>
  );

  // The trigger has to stay first here, as the layout effect above reads it by position. The
  // portal needs both absolutePosition and appendTo; otherwise the menu stays in the wrapper.
  return (
    <div ref={wrapper} className={cx(styles.wrapper, !absolutePosition && styles.frame, className)}>
      {children ? (
        cloneElement(children as ReactElement<Record<string, unknown>>, {
          ...state,
          // An element of the page itself knows no such property.
          ...(typeof children.type !== 'string' && { isDisabled }),
          onClick: isDisabled
            ? undefined
            : (event: MouseEvent) => {
                // Keeps a trigger within a link or a form from navigating or submitting, and
                // clickable parents from reacting.
                event.preventDefault();
                event.stopPropagation();
                // The cloned handler replaces the child's own, so that one is called here, before
                // the menu toggles. When disabled, neither runs.
                (children.props as { onClick?: (event: MouseEvent) => void }).onClick?.(event);
                press(event);
              },
        })
      ) : (
        <Icon
          {...rest}
          {...(!isDisabled && { 'aria-label': rest['aria-label'] ?? names.more, ...state, onClick: press })}
          icon="MORE"
          size={24}
          color={isDisabled ? 'var(--TYPE_LIGHT_GREY)' : 'var(--TYPE_DARK_GREY)'}
        />
      )}
      {floating && absolutePosition && appendTo ? createPortal(floating, appendTo) : floating}
    </div>
  );
};
