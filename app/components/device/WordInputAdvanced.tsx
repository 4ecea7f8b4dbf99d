/*
 * Sends each press to the device's owner code at once, through onSubmit, and holds no state of its
 * own. The on-screen keys and the keyboard share that one callback.
 */
import { Button } from '@orvel/components';
import { Translation } from '@orvel/content';
import { URLS } from '../../tables/URLS.ts';
import { ExternalLink } from '../common/TorAwareLink.tsx';
import { DeviceMatrixExplanation, type MatrixExplanationItem } from './DeviceMatrixExplanation.tsx';
import { Keypad } from './Keypad.tsx';
import styles from './matrix.module.css';
import { useKeypadKeys } from './useKeypadKeys.ts';

const EXPLANATION: MatrixExplanationItem[] = [
  { key: 'matrix', title: <Translation id="TR_RECOVERY_MATRIX_DISPLAYED_ON_BRENIK" />, deviceImage: 1 },
  {
    key: 'manual',
    title: (
      <ExternalLink variant="underline" href={URLS.WIKI_ADVANCED_RECOVERY}>
        <Translation id="TR_LEARN_ADVANCED_RECOVERY" />
      </ExternalLink>
    ),
    icon: 'INFO_ACTIVE',
  },
];

/** Spells a word by the positions of its letters on the device, so that the computer never learns it. */
export const WordInputAdvanced = ({ count, onSubmit }: { count: 6 | 9; onSubmit(value: string): void }) => {
  // Backspace travels the same way as a position, as the control character '\b', so the receiver
  // must tell it from a digit.
  const onBackspace = () => onSubmit('\b');
  // No onEnter is given, so Enter does nothing: there is no collected input to submit. The hook
  // still prevents its default action.
  useKeypadKeys({ onDigit: onSubmit, onBackspace });
  return (
    <div className={styles.matrix}>
      <DeviceMatrixExplanation items={EXPLANATION} />
      <div className={styles.controls}>
        <Keypad count={count} dataTest="@recovery/word-input-advanced" onPress={onSubmit} />
        <Button variant="tertiary" icon="ARROW_LEFT" onClick={onBackspace}>
          <Translation id="TR_BACKSPACE" />
        </Button>
      </div>
    </div>
  );
};
