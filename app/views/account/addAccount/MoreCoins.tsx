/*
 * Shows the given coins in a fold that starts closed, with the testnets in a second fold inside
 * it. MoreCoins splits the networks by their testnet flag and passes the remaining props unchanged
 * to both lists, so selecting works the same in either. Each fold keeps its own open state.
 */
import { cx, Icon } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useState } from 'react';
import { Expand } from '../../../components/common/Expand.tsx';
import { CoinsList, type CoinsListProps } from '../../../components/settings/CoinsList.tsx';
import styles from './MoreCoins.module.css';

/**
 * Takes the same props as CoinsList and forwards them untouched; the caller has already narrowed
 * networks to testnets. It sits within the outer fold, so it takes two clicks to reach these
 * coins.
 */
const TestnetCoins = (list: CoinsListProps) => {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <div>
      <button
        type="button"
        className={cx(styles.toggle, styles.small)}
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
      >
        <Translation id="TR_TESTNET_COINS" />
        <Icon icon="ARROW_DOWN" size={16} className={styles.arrow} />
      </button>
      <Expand isOpen={isOpen} className={styles.coins}>
        <div className={styles.note}>
          <Icon icon="INFO" size={14} />
          <Translation id="TR_TESTNET_COINS_DESCRIPTION" />
        </div>
        <CoinsList {...list} />
      </Expand>
    </div>
  );
};

/** The coins that are switched off, folded away. */
export const MoreCoins = ({ networks, ...choice }: CoinsListProps) => {
  // Besides the fold, this changes the look of the toggle: closed it has a plus before the text,
  // open it is smaller and has a cross after it. The same button does both, and aria-expanded
  // tells assistive technology which state it is in.
  const [isOpen, setIsOpen] = useState(false);
  // With btc, ltc and a testnet among the networks, the first list gets two coins and this one
  // gets one. Without testnets the inner fold is left out, so no empty section appears.
  const testnets = networks.filter(({ testnet }) => testnet);
  return (
    <div className={styles.box}>
      <button
        type="button"
        className={cx(styles.toggle, isOpen && styles.small)}
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
      >
        {!isOpen && <Icon icon="PLUS" size={16} />}
        <Translation id="TR_ACTIVATE_COINS" />
        {isOpen && <Icon icon="CROSS" size={16} className={styles.close} />}
      </button>
      <Expand isOpen={isOpen}>
        <div className={styles.coins}>
          <CoinsList networks={networks.filter(({ testnet }) => !testnet)} {...choice} />
        </div>
        {testnets.length > 0 && <TestnetCoins networks={testnets} {...choice} />}
      </Expand>
    </div>
  );
};
