/*
 * Draws a combobox: an input that keeps the keyboard focus, the chosen value beside it and a
 * popover list below. On each render the options are brought into groups, filtered by the typed
 * text and flattened into one array, and the highlighted option is an index into that array. Keys
 * and the pointer change the index or ask for a choice; every choice ends in `choose`, which
 * stores it, closes the list and tells the caller. Losing the focus closes the list too.
 */
import {
  type ComponentProps,
  type ComponentType,
  type CSSProperties,
  type KeyboardEvent,
  type ReactNode,
  useId,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { Icon } from '../pictures/Icon.tsx';
import { cx } from '../theme/cx.ts';
import { getStateStyle, type InputState } from '../theme/getStateColor.ts';
import { useNames } from '../theme/NamesContext.ts';
import { useTheme } from '../theme/ThemeContext.tsx';
import { useTypedText } from '../theme/useTypedText.ts';
import { BottomText } from './FieldFrame.tsx';
import { findTypedOption } from './findTypedOption.ts';
import {
  PlainOption,
  type SelectComponents,
  type SelectGroup,
  SelectMenu,
  type SelectOption,
  type SelectOptionProps,
} from './SelectMenu.tsx';
import './Select.css';

/**
 * `ref` is left out because the component needs the input's ref itself. What remains is spread
 * onto the input before the combobox role, ids, `value` and handlers, so a caller can't replace
 * those but can replace `autoComplete` or `spellCheck`.
 */
type InputProps = Omit<ComponentProps<'input'>, 'value' | 'defaultValue' | 'onChange' | 'width' | 'ref'>;

export interface SelectProps<Option extends SelectOption> extends InputProps {
  options?: readonly (Option | SelectGroup<Option>)[];
  /**
   * `undefined` leaves the select to its own state, while null means that the caller controls it
   * and nothing is chosen.
   */
  value?: Option | null;
  defaultValue?: Option | null;
  /** Gets the chosen option, or null when the select was cleared. */
  onChange?: (option: Option | null) => void;
  variant?: 'small' | 'large';
  /** Frameless, for use inside a text or a field. */
  isClean?: boolean;
  isSearchable?: boolean;
  isClearable?: boolean;
  isDisabled?: boolean;
  /**
   * Makes a difference only together with `isSearchable`: a field without search never shows the
   * cursor.
   */
  hideTextCursor?: boolean;
  withDropdownIndicator?: boolean;
  /** Typing jumps to the option that the letters spell. */
  useKeyPressScroll?: boolean;
  label?: ReactNode;
  noTopLabel?: boolean;
  /** In pixels. */
  width?: number;
  minWidth?: string;
  state?: InputState;
  /**
   * True by default, so `bottomText` appears only where the caller passes false.
   */
  noError?: boolean;
  bottomText?: ReactNode;
  borderWidth?: number;
  borderRadius?: number;
  wrapperProps?: ComponentProps<'div'>;
  /**
   * Called with `menu` for each option drawn in the list and with `value` for the chosen one in
   * the control.
   */
  formatOptionLabel?: (option: Option, place: { context: 'menu' | 'value' }) => ReactNode;
  /**
   * Asked only while there is typed text; with an empty field the options are shown unfiltered.
   */
  filterOption?: (option: Option, typed: string) => boolean;
  /**
   * A disabled option can still be highlighted by keyboard or pointer, but `choose` refuses it.
   */
  isOptionDisabled?: (option: Option) => boolean;
  noOptionsMessage?: (typed: string) => ReactNode;
  /**
   * Overrides the component's own open state in both directions, though a disabled select stays
   * closed regardless.
   */
  menuIsOpen?: boolean;
  /** False keeps the field empty after a choice. */
  controlShouldRenderValue?: boolean;
  maxMenuHeight?: number;
  maxSearchLength?: number;
  components?: SelectComponents<Option>;
  'data-test'?: string;
}

/** Letters alone count, so that "Curacao" finds "Curaçao". */
const simplify = (text: string) => text.normalize('NFD').replace(/\p{M}/gu, '').trim().toLowerCase();

/**
 * Label and value are searched as one string: label "Euro" with value "EUR" becomes "euro eur", so
 * both "eur" and "o e" match. A label that isn't a string adds nothing, which leaves only the
 * value to search. Typed text of blanks alone is trimmed to nothing and matches every option.
 */
const matches = (option: SelectOption, typed: string) =>
  simplify(`${typeof option.label === 'string' ? option.label : ''} ${option.value}`).includes(
    simplify(typed),
  );

/**
 * Wraps a flat list in one group without a label, so the rest of the code deals with groups only.
 * An empty list passes as it is and gives no groups.
 */
const toGroups = <Option extends SelectOption>(options: readonly (Option | SelectGroup<Option>)[]) =>
  options.every((option): option is SelectGroup<Option> => 'options' in option)
    ? options
    : [{ options: options as readonly Option[] }];

/**
 * Defined outside `Select` so that its identity stays the same between renders; a component
 * created inside would be mounted anew each time and the input would lose its focus.
 */
const PlainInput = (props: ComponentProps<'input'>) => <input {...props} />;

/** How far Page Up and Page Down go. */
const PAGE = 6;

export const Select = <Option extends SelectOption>({
  options = [],
  value,
  defaultValue = null,
  onChange,
  variant = 'large',
  isClean,
  isSearchable = false,
  isClearable,
  isDisabled,
  hideTextCursor,
  withDropdownIndicator = true,
  useKeyPressScroll,
  label,
  noTopLabel,
  width,
  minWidth = 'initial',
  state,
  noError = true,
  bottomText,
  borderWidth = 2,
  borderRadius = 4,
  className,
  wrapperProps,
  formatOptionLabel = ({ label }) => label,
  filterOption = matches,
  isOptionDisabled = () => false,
  noOptionsMessage,
  menuIsOpen,
  controlShouldRenderValue = true,
  maxMenuHeight = 300,
  maxSearchLength,
  components,
  placeholder,
  onBlur,
  'data-test': dataTest,
  ...rest
}: SelectProps<Option>) => {
  const theme = useTheme();
  const names = useNames();
  const id = useId();
  const getTypedText = useTypedText();
  const control = useRef<HTMLDivElement>(null);
  const menu = useRef<HTMLDivElement>(null);
  const input = useRef<HTMLInputElement>(null);
  // Written on every choice, even when the caller controls the value, but read only while `value`
  // is undefined.
  const [ownValue, setOwnValue] = useState(defaultValue);
  const [isWanted, setIsWanted] = useState(false);
  // The search text. While it isn't empty, the chosen value and the placeholder are hidden and the
  // options are filtered.
  const [typed, setTyped] = useState('');
  // Index into `shown`, counted over all groups, and not the index within one group.
  const [focused, setFocused] = useState(0);
  // A jump puts the option at the top of the list, so that those after it can be seen.
  const [isJump, setIsJump] = useState(false);
  /** The user has moved to the focused option with the keyboard. */
  const [isReached, setIsReached] = useState(false);

  const selected = value === undefined ? ownValue : value;
  // Comparing `value` as well as identity keeps the selection when the caller builds new option
  // objects on each render. Options without a `value` match by identity alone.
  const isSelected = (option: Option) =>
    selected !== null &&
    (option === selected || (option.value !== undefined && option.value === selected.value));
  const isOpen = !isDisabled && (menuIsOpen ?? isWanted);

  // Groups left without options are dropped, so no heading stands over an empty group.
  const groups = toGroups(options)
    .map((group) => ({
      ...group,
      options: typed ? group.options.filter((option) => filterOption(option, typed)) : group.options,
    }))
    .filter((group) => group.options.length);
  // The order must stay the one in which `SelectMenu` numbers the options: with groups of 2 and 3
  // options, the second group starts at index 2 in both places.
  const shown = groups.flatMap((group) => group.options);
  // Undefined when nothing matches, so its users check it first.
  const current = shown[focused];

  // Starts at the chosen option; when there is none, `findIndex` gives -1, which is raised to 0.
  const open = () => {
    setIsWanted(true);
    setFocused(Math.max(0, shown.findIndex(isSelected)));
    setIsJump(false);
    setIsReached(false);
  };
  // Dropping the typed text brings back the chosen value and the full list for the next opening.
  // `focused` stays as it is, since `open` sets it again.
  const close = () => {
    setIsWanted(false);
    setTyped('');
  };
  // Null clears the selection. A disabled option returns before anything changes, so the list
  // stays open.
  const choose = (option: Option | null) => {
    if (option && isOptionDisabled(option)) return;
    setOwnValue(option);
    close();
    onChange?.(option);
  };
  // On a closed list, the first press only opens it and doesn't move the highlight.
  const move = (steps: number) => {
    if (!isOpen) return open();
    // One step goes round; a page stops at the ends.
    const next = focused + steps;
    // With 4 options, a step down from 3 gives (4 + 4) % 4 = 0 and a step up from 0 gives (-1 + 4)
    // % 4 = 3. With 10 options, a page of 6 down from 5 reaches 11 and is held at 9. Home and End
    // pass the whole length as steps and end at the first or last option through the same limits.
    const isStep = Math.abs(steps) === 1;
    setFocused(isStep ? (next + shown.length) % shown.length : Math.min(Math.max(next, 0), shown.length - 1));
    setIsJump(false);
    setIsReached(true);
  };

  // Must stay before the scrolling effect: effects run in the order they are declared, and a
  // popover not yet shown has no layout to scroll. Being a layout effect, it shows the list before
  // the browser paints.
  useLayoutEffect(() => {
    if (isOpen && control.current) menu.current?.showPopover({ source: control.current });
  }, [isOpen]);
  // Finds the option by its `data-index`, so an option drawn by a screen must pass that attribute
  // on to its element.
  useLayoutEffect(() => {
    if (isOpen)
      menu.current
        ?.querySelector(`[data-index="${focused}"]`)
        ?.scrollIntoView({ block: isJump ? 'start' : 'nearest' });
  }, [isOpen, focused, isJump]);

  const jump = (key: string) => {
    const text = getTypedText(key);
    if (options.length < 2) return;
    const found = findTypedOption(shown, text);
    if (!found) return;
    // `open` isn't used here because it would move the highlight to the chosen option instead of
    // the found one.
    setIsWanted(true);
    setFocused(shown.indexOf(found));
    setIsJump(true);
    setIsReached(true);
  };

  // In a search field, the first option is focused before the user has typed anything: Enter doesn't choose it then.
  const isChoice = !isSearchable || !!typed.trim() || isReached;
  const onKeyDown = (event: KeyboardEvent<HTMLDivElement>) => {
    // During composition, Enter and the arrows belong to the input method and must not act on the
    // list.
    if (isDisabled || event.nativeEvent.isComposing) return;
    // Shift and its like are pressed to type a letter and are none.
    const isShortcut = event.ctrlKey || event.metaKey || event.altKey;
    if (useKeyPressScroll && event.key.length === 1 && !isShortcut) jump(event.key);
    // An entry that is false or undefined leaves the key to the browser: Enter on a closed list
    // can still submit a form, and Home moves the cursor within typed text.
    const keys: Record<string, (() => void) | false | undefined> = {
      ArrowDown: () => move(1),
      ArrowUp: () => move(-1),
      PageDown: isOpen && (() => move(PAGE)),
      PageUp: isOpen && (() => move(-PAGE)),
      Home: isOpen && !typed && (() => move(-shown.length)),
      End: isOpen && !typed && (() => move(shown.length)),
      // Where the field never shows a value, Enter always chooses.
      Enter: isOpen && (() => current && (isChoice || controlShouldRenderValue) && choose(current)),
      ' ': !isSearchable && (() => (isOpen ? current && choose(current) : open())),
      Escape:
        isOpen &&
        (() => {
          // Closes the list and not the dialog around it.
          event.stopPropagation();
          close();
        }),
      Backspace: isClearable && !typed && (() => choose(null)),
      Delete: isClearable && !typed && (() => choose(null)),
    };
    const act = keys[event.key];
    if (act) {
      // Happens even if the action then changes nothing, so Enter in an open list without matches
      // doesn't submit the surrounding form.
      event.preventDefault();
      act();
    } else if (event.key === 'Tab' && isOpen && current && isChoice) {
      // The default isn't prevented, so Tab chooses the option and still moves the focus on.
      choose(current);
    }
  };

  const SingleValue = (components?.SingleValue ?? PlainOption) as ComponentType<SelectOptionProps<Option>>;
  const Input = components?.Input ?? PlainInput;
  const hasArrow = withDropdownIndicator && !isDisabled;

  return (
    <div
      {...wrapperProps}
      className={cx('select', isClean && 'select--is-clean', wrapperProps?.className, className)}
      style={
        {
          width: width ? `${width}px` : undefined,
          ...getStateStyle(state, theme),
          ...wrapperProps?.style,
        } as CSSProperties
      }
    >
      {!noTopLabel && label && (
        <label className="select__label" htmlFor={`${id}-input`}>
          {label}
        </label>
      )}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the field inside is the control */}
      <div
        ref={control}
        data-test={dataTest && `${dataTest}/input`}
        className={cx(
          'select__control',
          `select__control--${variant}`,
          state && 'select__control--has-state',
          isDisabled && 'select__control--is-disabled',
        )}
        style={isClean ? undefined : { borderWidth, borderRadius }}
        onKeyDown={onKeyDown}
        onMouseDown={(event) => {
          // The field keeps the focus wherever the control is pressed.
          if (event.target !== input.current) event.preventDefault();
          // The list is a DOM child of the control, so presses on options arrive here as well;
          // without this check they would close the list before their click could choose. A
          // nonzero `button` is any other than the main one.
          if (isDisabled || event.button || menu.current?.contains(event.target as Node)) return;
          // Needed because preventing the default of the press also stops the browser from
          // focusing the input.
          input.current?.focus();
          // With typed text, a press on the control leaves the open list alone, so the search
          // isn't lost.
          if (isOpen && !typed) close();
          else if (!isOpen) open();
        }}
      >
        <div className="select__value-container" style={{ minWidth }}>
          {selected && controlShouldRenderValue && !typed && (
            <SingleValue option={selected} id={`${id}-value`} className="select__single-value">
              {formatOptionLabel(selected, { context: 'value' })}
            </SingleValue>
          )}
          {!(selected && controlShouldRenderValue) && !typed && placeholder && (
            <div id={`${id}-value`} className="select__placeholder">
              {placeholder}
            </div>
          )}
          <Input
            autoComplete="off"
            autoCorrect="off"
            spellCheck={false}
            {...rest}
            ref={input}
            id={`${id}-input`}
            role="combobox"
            aria-autocomplete={isSearchable ? 'list' : 'none'}
            aria-expanded={isOpen}
            aria-controls={isOpen ? `${id}-list` : undefined}
            aria-activedescendant={isOpen && current ? `${id}-${focused}` : undefined}
            aria-describedby={`${id}-value ${id}-text`}
            aria-invalid={state === 'error' || undefined}
            className={cx('select__input', (hideTextCursor || !isSearchable) && 'select__input--no-cursor')}
            disabled={isDisabled}
            readOnly={!isSearchable}
            maxLength={maxSearchLength}
            value={typed}
            onChange={({ target }) => {
              setTyped(target.value);
              // The filtered list has changed, and the old index could point to another option or
              // past the end.
              setFocused(0);
              setIsReached(false);
              setIsWanted(true);
            }}
            onBlur={(event) => {
              // Runs before the caller's `onBlur`, which is taken out of `rest` so that it can't
              // replace this handler.
              close();
              onBlur?.(event);
            }}
          />
        </div>
        {isClearable && selected && !isDisabled && (
          <button
            type="button"
            tabIndex={-1}
            className="select__indicator"
            aria-label={names.clear}
            onMouseDown={(event) => {
              // Keeps the focus where it is; stopping the event as well keeps the control's
              // handler from opening or closing the list.
              event.preventDefault();
              event.stopPropagation();
            }}
            onClick={() => choose(null)}
          >
            <Icon icon="CROSS" size={16} color="currentColor" />
          </button>
        )}
        {hasArrow && (
          <span className="select__indicator">
            <Icon icon="ARROW_DOWN" size={isClean ? 12 : 16} color="currentColor" />
          </span>
        )}
        {isOpen && (
          <SelectMenu
            ref={menu}
            id={id}
            dataTest={dataTest}
            groups={groups}
            focused={focused}
            // While the user types, a resting pointer doesn't change the focused option.
            onFocus={(index) => !typed && setFocused(index)}
            onChoose={choose}
            isSelected={isSelected}
            isDisabled={isOptionDisabled}
            formatLabel={formatOptionLabel}
            maxHeight={maxMenuHeight}
            components={components}
          >
            {!shown.length && noOptionsMessage?.(typed)}
          </SelectMenu>
        )}
      </div>
      {!noError && <BottomText id={`${id}-text`} bottomText={bottomText} />}
    </div>
  );
};
