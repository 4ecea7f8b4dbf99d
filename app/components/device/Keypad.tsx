import { ButtonPin, cx } from '@orvel/components';
import styles from './Keypad.module.css';

interface Props {
  count?: 6 | 9;
  isBlurred?: boolean;
  /** Of the keys; each adds its position. */
  dataTest: string;
  onPress(position: string): void;
}

/** As on a numeric pad; six keys are its outer columns. */
const POSITIONS = { 6: [...'794613'], 9: [...'789456123'] };

/** Blank keys: only the device shows what they stand for. */
export const Keypad = ({ count = 9, isBlurred, dataTest, onPress }: Props) => (
  <div
    className={cx(styles.keypad, count === 6 && styles.six, isBlurred && styles.blurred)}
    inert={isBlurred}
  >
    {POSITIONS[count].map((position) => (
      <ButtonPin
        key={position}
        aria-label={position}
        data-test={`${dataTest}/${position}`}
        onClick={() => onPress(position)}
      />
    ))}
  </div>
);
