/*
 * Draws five bars for the strength of a passphrase. An edit starts a short timer, after which the
 * scorer is loaded on demand and its score kept in state; the bars take their number and colour
 * from it.
 */
import { colors } from '@orvel/components';
import { useEffect, useState } from 'react';
import styles from './PasswordStrengthIndicator.module.css';

/** By score. */
const COLORS = [colors.RED, colors.RED, colors.YELLOW, colors.GREEN, colors.GREEN];

/** An estimate can take longer than the pause between two keys. */
const DELAY = 150;

export const PasswordStrengthIndicator = ({ password }: { password: string }) => {
  const [score, setScore] = useState(-1);
  useEffect(() => {
    if (!password) return;
    let isCurrent = true;
    const timer = setTimeout(() => {
      import('./scorePassword.ts')
        .then(({ scorePassword }) => isCurrent && setScore(scorePassword(password)))
        .catch(() => console.error('The strength of the passphrase could not be estimated.'));
    }, DELAY);
    // The timer can be cleared, a running import can't: `isCurrent` drops the score of an older
    // text.
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [password]);

  // A score of 2 lights bars 0, 1 and 2 in `COLORS[2]`, yellow; the initial -1 lights none. The
  // old score outlives an emptied field, hence the check of `password`.
  return (
    <div className={styles.bars} data-test="@passphrase/strength">
      {[0, 1, 2, 3, 4].map((bar) => (
        <span key={bar} style={{ backgroundColor: password && bar <= score ? COLORS[score] : undefined }} />
      ))}
    </div>
  );
};
