/*
 * Draws the option list as a manual popover, which the parent shows through `ref`. It holds no
 * state: the highlight comes in as an index, and pointer moves and clicks go back through
 * callbacks. Options are numbered across groups while they are drawn, and that number makes the
 * ids and `data-index` by which the parent finds them.
 */
import type { ComponentProps, ComponentType, ReactNode, Ref } from 'react';
import { cx } from '../theme/cx.ts';

export interface SelectOption {
  label?: ReactNode;
  value?: unknown;
}

export interface SelectGroup<Option> {
  label?: ReactNode;
  options: readonly Option[];
}

/**
 * A custom part must put the `div` props on its element, since they carry the role, id, index and
 * handlers that choosing and scrolling rely on.
 */
export interface SelectOptionProps<Option> extends ComponentProps<'div'> {
  option: Option;
}

/** Parts that a screen may draw itself; each gets what the kit's own gets. */
export interface SelectComponents<Option> {
  Option?: ComponentType<SelectOptionProps<Option>>;
  SingleValue?: ComponentType<SelectOptionProps<Option>>;
  Input?: ComponentType<ComponentProps<'input'>>;
  /** Its children are the options, or the groups where there are any. */
  MenuList?: ComponentType<{ children: ReactNode; maxHeight: number; focusedIndex: number }>;
}

/**
 * Takes `option` out, as it is an object and no attribute of a `div`.
 */
export const PlainOption = ({ option: _, ...rest }: SelectOptionProps<SelectOption>) => <div {...rest} />;

interface Props<Option> {
  ref: Ref<HTMLDivElement>;
  id: string;
  dataTest?: string;
  groups: readonly SelectGroup<Option>[];
  /** Counted over all groups. */
  focused: number;
  onFocus: (index: number) => void;
  /**
   * Called for disabled options too; refusing them is left to the parent.
   */
  onChoose: (option: Option) => void;
  isSelected: (option: Option) => boolean;
  isDisabled: (option: Option) => boolean;
  formatLabel: (option: Option, place: { context: 'menu' | 'value' }) => ReactNode;
  maxHeight: number;
  components?: SelectComponents<Option>;
  /** Said when there are no options. */
  children?: ReactNode;
}

/** The list below the control. The focus stays in the control, which names the option that is highlighted. */
export const SelectMenu = <Option extends SelectOption>({
  ref,
  id,
  dataTest,
  groups,
  focused,
  onFocus,
  onChoose,
  isSelected,
  isDisabled,
  formatLabel,
  maxHeight,
  components,
  children,
}: Props<Option>) => {
  const OptionPart = (components?.Option ?? PlainOption) as ComponentType<SelectOptionProps<Option>>;
  const MenuList = components?.MenuList;

  // Starts at 0 on each render and is shared by all groups. `drawOption` must therefore run once
  // per option and in display order, or the numbers no longer fit `focused`.
  let count = 0;
  const drawOption = (option: Option) => {
    const index = count++;
    return (
      <OptionPart
        key={index}
        option={option}
        role="option"
        id={`${id}-${index}`}
        aria-selected={isSelected(option)}
        aria-disabled={isDisabled(option)}
        data-index={index}
        data-test={dataTest && `${dataTest}/option/${option.value}`}
        className={cx('select__option', index === focused && 'select__option--is-focused')}
        onMouseMove={() => index !== focused && onFocus(index)}
        onClick={() => onChoose(option)}
      >
        {formatLabel(option, { context: 'menu' })}
      </OptionPart>
    );
  };
  const drawGroup = (group: SelectGroup<Option>, index: number) => (
    // biome-ignore lint/a11y/useSemanticElements: a list box holds groups, not field sets
    <div
      key={index}
      role="group"
      aria-labelledby={group.label ? `${id}-group-${index}` : undefined}
      className="select__group"
    >
      {group.label && (
        <div id={`${id}-group-${index}`} className="select__group-heading">
          {group.label}
        </div>
      )}
      {group.options.map(drawOption)}
    </div>
  );
  const [first, second] = groups;
  // A single group without a label is drawn as bare options. A label or a second group brings the
  // group wrappers, and no groups at all give an empty list.
  const list = first && !first.label && !second ? first.options.map(drawOption) : groups.map(drawGroup);

  return (
    <div ref={ref} popover="manual" className="select__menu">
      <div id={`${id}-list`} role="listbox" className="select__menu-list" style={{ maxHeight }}>
        {MenuList ? (
          <MenuList maxHeight={maxHeight} focusedIndex={focused}>
            {list}
          </MenuList>
        ) : (
          list
        )}
        {children && <div className="select__no-options">{children}</div>}
      </div>
    </div>
  );
};
