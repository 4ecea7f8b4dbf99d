/*
 * Asks the user to accept a list of terms before a trade goes on. The dialog type picks the texts
 * from one table, and the provider's name is filled into each term. Confirming stays disabled
 * until the box is ticked, and then settles the decision that the opener passed in.
 */
import { Button, Checkbox, Icon } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import { useState } from 'react';
import { AppModal } from '../../../components/common/AppModal.tsx';
import type { DialogProps } from '../../../components/Screens.ts';
import shared from '../trade.module.css';
import styles from './CoinmarketTerms.module.css';

interface Texts extends Record<'title' | 'agree' | 'confirm', MessageId> {
  terms: MessageId[];
}

const EXCHANGE: Texts = {
  title: 'TR_EXCHANGE_FOR_YOUR_SAFETY',
  terms: [
    'TR_EXCHANGE_TERMS_1',
    'TR_EXCHANGE_TERMS_2',
    'TR_EXCHANGE_TERMS_3',
    'TR_EXCHANGE_TERMS_4',
    'TR_EXCHANGE_TERMS_5',
  ],
  agree: 'TR_EXCHANGE_I_UNDERSTAND',
  confirm: 'TR_EXCHANGE_CONFIRM',
};

/**
 * The keys double as the dialog types that the component accepts, which is why satisfies is used:
 * it checks each entry but keeps the exact keys for keyof. The DEX entry differs from the plain
 * exchange in its first term only; with() returns a copy, so the list in EXCHANGE keeps its own
 * first term. Within one entry the terms must differ from each other, as their ids serve as React
 * keys.
 */
const TERMS = {
  'coinmarket-buy-terms': {
    title: 'TR_BUY_FOR_YOUR_SAFETY',
    terms: ['TR_BUY_TERMS_1', 'TR_BUY_TERMS_2', 'TR_BUY_TERMS_3', 'TR_BUY_TERMS_4', 'TR_BUY_TERMS_5'],
    agree: 'TR_BUY_I_UNDERSTAND',
    confirm: 'TR_BUY_CONFIRM',
  },
  'coinmarket-sell-terms': {
    title: 'TR_SELL_FOR_YOUR_SAFETY',
    terms: ['TR_SELL_TERMS_1', 'TR_SELL_TERMS_2', 'TR_SELL_TERMS_3', 'TR_SELL_TERMS_4', 'TR_SELL_TERMS_5'],
    agree: 'TR_SELL_I_UNDERSTAND',
    confirm: 'TR_SELL_CONFIRM',
  },
  'coinmarket-exchange-terms': EXCHANGE,
  'coinmarket-exchange-dex-terms': { ...EXCHANGE, terms: EXCHANGE.terms.with(0, 'TR_EXCHANGE_DEX_TERMS_1') },
} satisfies Record<string, Texts>;

/** What the user agrees to before a trade starts. */
export const CoinmarketTerms = ({
  type,
  provider = 'unknown provider',
  decision,
  onCancel,
}: DialogProps<keyof typeof TERMS>) => {
  // Starts unticked each time the dialog is mounted, so an earlier agreement doesn't carry over.
  const [isChecked, setIsChecked] = useState(false);
  const { title, terms, agree, confirm } = TERMS[type];
  return (
    <AppModal
      cancelable
      onCancel={onCancel}
      heading={
        <span className={shared.row}>
          <Icon
            icon={type === 'coinmarket-exchange-dex-terms' ? 'LOCK' : 'LOCK_TITLE'}
            size={20}
            color="currentColor"
          />
          <Translation id={title} />
        </span>
      }
    >
      <ul className={styles.terms}>
        {terms.map((id) => (
          <li key={id}>
            <Translation id={id} values={{ provider }} />
          </li>
        ))}
      </ul>
      <div className={styles.footer}>
        <Checkbox isChecked={isChecked} onClick={() => setIsChecked(!isChecked)}>
          <Translation id={agree} />
        </Checkbox>
        <Button
          isDisabled={!isChecked}
          data-test="@trade/terms/confirm"
          onClick={() => {
            // Goes before onCancel, which is also what a dismissal calls: the agreement is settled
            // before anything the closing may do to the decision.
            decision.resolve(true);
            onCancel();
          }}
        >
          <Translation id={confirm} />
        </Button>
      </div>
    </AppModal>
  );
};
