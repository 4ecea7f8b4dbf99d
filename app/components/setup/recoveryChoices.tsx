/*
 * Two sets of option cards for a recovery, one for the number of words and one for the basic or
 * advanced way. Neither keeps a selection: a click reports the choice to `onSelect` at once.
 */
import { Translation } from '@orvel/content';
import type { RecoveryState } from '../../state/RecoveryState.ts';
import { Option, OptionsWrapper } from './Option.tsx';

/**
 * `as const` keeps the exact numbers in the type, so `onSelect` gets 12, 18 or 24 and not just
 * some number.
 */
const WORD_COUNTS = [12, 18, 24] as const;

export const SelectWordCount = ({ onSelect }: { onSelect(count: RecoveryState['wordsCount']): void }) => (
  <OptionsWrapper>
    {WORD_COUNTS.map((count) => (
      <Option
        key={count}
        heading={<Translation id="TR_WORDS" values={{ count }} />}
        data-test={`@recovery/select-count/${count}`}
        onClick={() => onSelect(count)}
      />
    ))}
  </OptionsWrapper>
);

/**
 * The answer is a flag: false for basic, true for advanced.
 */
export const SelectRecoveryType = ({ onSelect }: { onSelect(isAdvanced: boolean): void }) => (
  <OptionsWrapper>
    <Option
      icon="SEED_SINGLE"
      heading={<Translation id="TR_BASIC_RECOVERY" />}
      description={<Translation id="TR_BASIC_RECOVERY_OPTION" />}
      onClick={() => onSelect(false)}
    />
    <Option
      icon="SEED_SHAMIR"
      heading={<Translation id="TR_ADVANCED_RECOVERY" />}
      description={<Translation id="TR_ADVANCED_RECOVERY_OPTION" />}
      onClick={() => onSelect(true)}
    />
  </OptionsWrapper>
);
