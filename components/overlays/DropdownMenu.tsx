/*
 * Draws the floating box and its rows and moves through them by keyboard. The position is the
 * browser's focus itself rather than state: rows carry a data-row mark, and the key handler
 * collects them afresh at each press, in page order across the groups. Enter and Space click the
 * focused row, so keyboard and mouse pass the same check for disabled options. Whether the menu is
 * open is up to the caller, told through onChoose and onLeave.
 */
import type { ComponentProps, KeyboardEvent, MouseEvent, ReactNode, Ref } from 'react';
import { ICONS, type IconName } from '../pictures/ICONS.ts';
import { Icon } from '../pictures/Icon.tsx';
import { cx } from '../theme/cx.ts';
import { useTypedText } from '../theme/useTypedText.ts';
import styles from './DropdownMenu.module.css';

export interface DropdownOption {
  /** Unique within its group. */
  key: string;
  /**
   * Letters typed in the menu are matched against the start of the row's text, so a label without
   * text cannot be found by typing.
   */
  label: ReactNode;
  /** By its name, or a ready element. */
  icon?: IconName | ReactNode;
  iconRight?: IconName;
  /** The menu closes unless this returns false. */
  // biome-ignore lint/suspicious/noConfusingVoidType: most callbacks return nothing
  callback?: () => boolean | void;
  /**
   * Such a row can still be focused by arrows and letters; only choosing it has no effect.
   */
  isDisabled?: boolean;
  /**
   * Leaves the row out of the page, so the keyboard never meets it.
   */
  isHidden?: boolean;
  'data-test'?: string;
  noPadding?: boolean;
  /** For content of its own, such as a calendar. */
  noHover?: boolean;
  separatorBefore?: boolean;
  isRounded?: boolean;
}

export interface DropdownGroup {
  /**
   * Must be unique among the groups, as React tells them apart by it.
   */
  key: string;
  label?: ReactNode;
  options: DropdownOption[];
}

export interface MasterLink {
  label: ReactNode;
  icon: IconName;
  callback?: () => void;
}

export interface DropdownMenuProps extends ComponentProps<'div'> {
  /**
   * Required here, because the dropdown needs the box to tell presses inside from those outside
   * and to see whether it holds the focus.
   */
  ref: Ref<HTMLDivElement>;
}

/** The floating box. */
export const DropdownMenu = ({ className, ...rest }: DropdownMenuProps) => (
  <div {...rest} className={cx(styles.menu, className)} />
);

/**
 * Besides the option, a row receives its role, tabIndex, data-row mark and click handler this way,
 * and has to pass them on to its element.
 */
export interface DropdownMenuItemProps extends ComponentProps<'li'> {
  option: DropdownOption;
}

/** One row of the menu. */
export const DropdownMenuItem = ({ option, ...rest }: DropdownMenuItemProps) => {
  const { label, icon, iconRight, isDisabled, noPadding, noHover, separatorBefore, isRounded } = option;
  // The data-test and className below follow the spread and override passed ones. An icon given as
  // a string is drawn if ICONS knows it; any other value is rendered as it stands.
  return (
    <li
      {...rest}
      data-test={option['data-test']}
      className={cx(
        styles.item,
        isDisabled && styles.disabled,
        !isDisabled && !noHover && styles.hover,
        noPadding && styles.noPadding,
        separatorBefore && styles.separated,
        isRounded && styles.rounded,
      )}
    >
      {typeof icon === 'string' && icon in ICONS ? (
        <span className={styles.icon}>
          <Icon icon={icon as IconName} size={16} color="var(--TYPE_DARK_GREY)" />
        </span>
      ) : (
        icon
      )}
      <span className={styles.label}>{label}</span>
      {iconRight && (
        <span className={styles.iconRight}>
          <Icon icon={iconRight} size={16} color="var(--TYPE_DARK_GREY)" />
        </span>
      )}
    </li>
  );
};

interface ItemsProps {
  items: DropdownGroup[];
  Item: typeof DropdownMenuItem;
  onChoose: (option: DropdownOption) => void;
  onLeave: () => void;
}

/** The groups with their keyboard: arrows and letters move, Enter and Space choose, Tab leaves. */
export const DropdownItems = ({ items, Item, onChoose, onLeave }: ItemsProps) => {
  const getTypedText = useTypedText();
  // Rows with controls of their own make a plain list, as a menu may hold nothing but its items.
  const isMenu = items.every(({ options }) => options.every(({ noHover }) => !noHover));

  const onKeyDown = (event: KeyboardEvent<HTMLUListElement>) => {
    // Rows of an option with noHover lack the mark, so arrows pass over them.
    const rows = [...event.currentTarget.querySelectorAll<HTMLElement>('[data-row]')];
    // It is -1 while the list itself has the focus, as just after opening.
    const index = rows.indexOf(event.target as HTMLElement);
    // Keys pressed in a control within a row, such as a text field, are left to that control.
    if (index < 0 && event.target !== event.currentTarget) return;
    // The default is prevented even if there is no row to go to, which keeps the page from
    // scrolling.
    const move = (row: HTMLElement | undefined) => {
      event.preventDefault();
      row?.focus();
    };
    // Tab is not prevented: onLeave first returns the focus to the trigger, and the browser then
    // moves on from there. In a plain list Tab walks through the controls as usual.
    const { key } = event;
    // With four rows, ArrowDown goes from 3 to 4 % 4 = 0 and from the list (-1) to 0. ArrowUp from
    // row 0 or from the list asks for at(-1), the last row. With no rows the index is NaN and
    // nothing gets the focus.
    if (key === 'ArrowDown') move(rows[(index + 1) % rows.length]);
    else if (key === 'ArrowUp') move(rows.at(Math.max(index, 0) - 1));
    else if (key === 'Home') move(rows[0]);
    else if (key === 'End') move(rows.at(-1));
    else if (key === 'Tab') isMenu && onLeave();
    else if (key === 'Enter' || key === ' ') {
      // Stops Space from scrolling the page. With no row focused, nothing is clicked.
      event.preventDefault();
      rows[index]?.click();
    } else if (key.length === 1 && !event.ctrlKey && !event.metaKey && !event.altKey) {
      // Matches the text typed so far, not the last key alone, and searches from the first row
      // each time: p finds Pear, then pl finds Plum.
      const text = getTypedText(key).toLowerCase();
      const found = rows.find((row) => row.textContent?.trim().toLowerCase().startsWith(text));
      if (found) move(found);
    }
  };

  // The roles none and group keep the nested lists from standing between the menu and its items
  // for assistive technology. The tabIndex of -1 lets a script focus the list without making it a
  // Tab stop.
  return (
    <ul className={styles.list} role={isMenu ? 'menu' : undefined} tabIndex={-1} onKeyDown={onKeyDown}>
      {items.map((group) => (
        <li key={group.key} role={isMenu ? 'none' : undefined}>
          {group.label && <div className={styles.heading}>{group.label}</div>}
          <ul className={styles.list} role={isMenu ? 'group' : undefined}>
            {group.options
              .filter(({ isHidden }) => !isHidden)
              .map((option) => (
                <Item
                  key={option.key}
                  option={option}
                  {...(!option.noHover && {
                    role: isMenu ? 'menuitem' : undefined,
                    tabIndex: -1,
                    'data-row': true,
                    'aria-disabled': option.isDisabled,
                  })}
                  onClick={(event: MouseEvent) => {
                    // React events also bubble out of a portal to the parents in the component
                    // tree, so a clickable row around the dropdown would hear this click. A click
                    // inside a noHover row gets here too, and its option is chosen like the
                    // others.
                    event.stopPropagation();
                    if (!option.isDisabled) onChoose(option);
                  }}
                />
              ))}
          </ul>
        </li>
      ))}
    </ul>
  );
};
