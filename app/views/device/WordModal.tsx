/*
 * Asks for recovery words in two ways: through `WordInput`, or through `WordInputAdvanced`. Both
 * dialogs only put instructions around their input and pass `onWordSubmit` on to it, so no word is
 * kept in a state here. The advanced one adds a link to read more, for users who aren't sure about
 * it.
 */
import { P } from '@orvel/components';
import { Translation } from '@orvel/content';
import { onWordSubmit } from '../../actions/modal/modalActions.ts';
import { AppModal } from '../../components/common/AppModal.tsx';
import { TorAwareLink } from '../../components/common/TorAwareLink.tsx';
import { WordInput } from '../../components/device/WordInput.tsx';
import { WordInputAdvanced } from '../../components/device/WordInputAdvanced.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { URLS } from '../../tables/URLS.ts';
import styles from './prompt.module.css';

export const WordModal = () => {
  const actions = useActions({ onWordSubmit });
  return (
    <AppModal
      embeddable
      heading={<Translation id="TR_FOLLOW_INSTRUCTIONS_ON_DEVICE" />}
      description={
        <>
          <Translation id="TR_ENTER_SEED_WORDS_INSTRUCTION" />{' '}
          <Translation id="TR_RANDOM_SEED_WORDS_DISCLAIMER" />
        </>
      }
      data-test="@recovery/word"
    >
      <div className={styles.words}>
        <WordInput onSubmit={actions.onWordSubmit} />
      </div>
    </AppModal>
  );
};

/**
 * The caller picks 6 or 9, and `count` is handed to the input unchanged; no other number passes
 * the type check.
 */
export const WordAdvancedModal = ({ count }: { count: 6 | 9 }) => {
  const actions = useActions({ onWordSubmit });
  return (
    <AppModal
      embeddable
      heading={<Translation id="TR_FOLLOW_INSTRUCTIONS_ON_DEVICE" />}
      description={<Translation id="TR_ADVANCED_RECOVERY_TEXT" />}
      data-test="@recovery/word-advanced"
    >
      <WordInputAdvanced count={count} onSubmit={actions.onWordSubmit} />
      <P size="small" className={styles.footnote}>
        <Translation id="TR_ADVANCED_RECOVERY_NOT_SURE" />{' '}
        <TorAwareLink size="small" variant="underline" href={URLS.WIKI_ADVANCED_RECOVERY}>
          <Translation id="TR_LEARN_MORE" />
        </TorAwareLink>
      </P>
    </AppModal>
  );
};
