/*
 * Lets the user pick the time range of the graphs, by a preset button or by two dates in a
 * dropdown. Both ways end in the same function, which stores the range through useGraph and then
 * tells the caller. The pressed button follows from the label of the stored range.
 */
import { Dropdown, type DropdownHandle, Timerange } from '@orvel/components';
import { Translation, useDateLocale } from '@orvel/content';
import { useRef, useState } from 'react';
import { useGraph } from '../../hooks/useGraph.ts';
import type { GraphRange } from '../../tables/WALLET_CONSTANTS.ts';
import { getCustomRange, getPresetRange } from '../../utils/graph/graphRanges.ts';
import styles from './RangeSelector.module.css';

const PRESETS = [
  ['day', 'TR_DATE_DAY_SHORT'],
  ['week', 'TR_DATE_WEEK_SHORT'],
  ['month', 'TR_DATE_MONTH_SHORT'],
  ['year', 'TR_DATE_YEAR_SHORT'],
  ['all', 'TR_ALL'],
] as const;

interface Props {
  /** The side of its button that the date picker keeps to. */
  align: 'left' | 'right';
  onSelectedRange?(range: GraphRange): void;
}

/** Scrolls to the picker's buttons, which may lie below the window's edge. */
const showWhole = (picker: HTMLElement | null) => picker?.scrollIntoView({ block: 'nearest' });

export const RangeSelector = ({ align, onSelectedRange }: Props) => {
  const { selectedRange, setSelectedRange } = useGraph();
  const locale = useDateLocale();
  const menu = useRef<DropdownHandle>(null);
  // Kept apart from the selected range, so the picker still has the last custom dates after a
  // preset was chosen.
  const [custom, setCustom] = useState(selectedRange.label === 'range' ? selectedRange : undefined);

  // The range is stored before the callback runs.
  const select = (range: GraphRange) => {
    setSelectedRange(range);
    onSelectedRange?.(range);
  };
  // Shared by the presets and the button that opens the picker.
  const getButtonProps = (label: GraphRange['label']) => ({
    className: styles.range,
    'aria-pressed': selectedRange.label === label,
    'data-test': `@graph/range/${label}`,
  });
  const picker = (
    <div ref={showWhole}>
      <Timerange
        startDate={custom?.startDate ?? undefined}
        endDate={custom?.endDate ?? undefined}
        locale={locale}
        ctaSubmit={<Translation id="TR_CONFIRM" />}
        ctaCancel={<Translation id="TR_CANCEL" />}
        onCancel={() => menu.current?.close()}
        onSubmit={(start, end) => {
          // The range is built once and used for both the picker's own dates and the selection.
          // Cancelling only closes the menu and leaves both as they were.
          const range = getCustomRange(start, end);
          setCustom(range);
          menu.current?.close();
          select(range);
        }}
      />
    </div>
  );

  return (
    <div className={styles.ranges}>
      {PRESETS.map(([label, text]) => (
        <button
          key={label}
          type="button"
          {...getButtonProps(label)}
          onClick={() => select(getPresetRange(label))}
        >
          <Translation id={text} />
        </button>
      ))}
      <Dropdown
        ref={menu}
        className={styles.custom}
        alignMenu={align}
        topPadding={0}
        bottomPadding={0}
        items={[
          {
            key: 'range',
            options: [
              { key: 'picker', label: picker, noHover: true, noPadding: true, callback: () => false },
            ],
          },
        ]}
      >
        <button type="button" {...getButtonProps('range')}>
          <Translation id="TR_RANGE" />
        </button>
      </Dropdown>
    </div>
  );
};
