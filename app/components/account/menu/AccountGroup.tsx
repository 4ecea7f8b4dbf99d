/*
 * Wraps the accounts of one type in a titled section that can be folded. The user's choice is kept
 * in local state, while keepOpened overrides it from outside.
 */
import { cx, Icon } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import { type ReactNode, useEffect, useState } from 'react';
import type { AccountType } from '../../../tables/NETWORKS.ts';
import { Expand } from '../../common/Expand.tsx';
import styles from './AccountGroup.module.css';

interface Props {
  type: AccountType;
  hasBalance: boolean;
  /** Holds the group open, whatever the user has chosen. */
  keepOpened: boolean;
  children: ReactNode;
}

/**
 * A type without a title, such as 'normal', gets no header and can't be folded.
 */
const TITLES: Partial<Record<AccountType, MessageId>> = {
  taproot: 'TR_TAPROOT_ACCOUNTS',
  segwit: 'TR_LEGACY_SEGWIT_ACCOUNTS',
  legacy: 'TR_LEGACY_ACCOUNTS',
};

/** The accounts of one type. It opens by itself when there is money in it, and only the user closes it. */
export const AccountGroup = ({ type, hasBalance, keepOpened, children }: Props) => {
  const [isWanted, setIsWanted] = useState(hasBalance || keepOpened);
  const [wasToggled, setWasToggled] = useState(false);
  // This only ever opens. A group that a search held open therefore stays open afterwards, and one
  // whose balance falls to zero isn't folded.
  useEffect(() => {
    if (hasBalance || keepOpened) setIsWanted(true);
  }, [hasBalance, keepOpened]);

  const title = TITLES[type];
  // Stands after the hooks, which have to run on each render.
  if (!title) return children;

  const isOpen = isWanted || keepOpened;
  const toggle = () => {
    setIsWanted(!isOpen);
    setWasToggled(true);
  };

  return (
    <div className={cx(!wasToggled && styles.still)}>
      <button
        type="button"
        className={styles.header}
        data-test={`@account-menu/${type}`}
        aria-expanded={isOpen}
        disabled={keepOpened}
        onClick={toggle}
      >
        <Translation id={title} />
        {!keepOpened && <Icon icon="ARROW_DOWN" size={16} className={styles.arrow} />}
      </button>
      <Expand isOpen={isOpen}>{children}</Expand>
    </div>
  );
};
