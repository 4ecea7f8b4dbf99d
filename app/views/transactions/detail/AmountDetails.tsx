/*
 * Draws a transaction's amounts as a table and, after a button press, adds what they are worth in
 * fiat. The rows come from getRows, and each one passes through the same cells, so the header and
 * the body must agree on which columns are there. One flag, showFiat, opens the fiat columns; the
 * column of past values also needs a transaction without tokens.
 */
import { Button } from '@orvel/components';
import { FormattedDate, type MessageId, Translation } from '@orvel/content';
import { useState } from 'react';
import { FiatValue } from '../../../components/common/FiatValue.tsx';
import { FormattedCryptoAmount } from '../../../components/common/FormattedCryptoAmount.tsx';
import type { WalletTransaction } from '../../../state/wallet/WalletTransaction.ts';
import type { NetworkEntry } from '../../../tables/NETWORKS.ts';
import { getTxSubject } from '../../../utils/transaction/txHeading.ts';
import styles from './AmountDetails.module.css';

interface AmountRow {
  title: MessageId;
  amount: string;
  symbol: string;
  /**
   * Handed on to FiatValue for the present worth; the rows for totals and fee leave it out, as
   * they are in the network's own coin.
   */
  tokenAddress?: string;
}

/**
 * Bitcoin gives four rows, the other network types two: the amount and the fee. The titles serve
 * as React keys, so no two rows may share one.
 */
const getRows = (tx: WalletTransaction, { networkType, symbol }: NetworkEntry): AmountRow[] => {
  const totals: AmountRow[] = [
    { title: 'TR_TOTAL_INPUT', amount: tx.details.totalInput, symbol },
    { title: 'TR_TOTAL_OUTPUT', amount: tx.details.totalOutput, symbol },
  ];
  return [
    ...(networkType === 'bitcoin' ? totals : []),
    { title: 'AMOUNT', ...getTxSubject(tx) },
    { title: 'TR_TX_FEE', amount: tx.fee, symbol },
  ];
};

/**
 * The amount of 1 is never drawn. FiatValue is used here for the timestamp it hands to its child,
 * which dates the column of present values; without a timestamp the heading stays empty.
 */
const Today = ({ symbol }: { symbol: string }) => (
  <FiatValue amount="1" symbol={symbol}>
    {({ timestamp }) =>
      timestamp && (
        <Translation
          id="TR_TODAY_DATE"
          values={{ date: <FormattedDate value={timestamp} month="short" day="numeric" /> }}
        />
      )
    }
  </FiatValue>
);

/** The amounts and, on request, what they were worth then and are worth now. */
export const AmountDetails = ({ tx, network }: { tx: WalletTransaction; network: NetworkEntry }) => {
  // Goes from false to true and not back while the component is mounted. The button is the one way
  // to set it and is not drawn on a testnet, so there the table keeps its two columns.
  const [showFiat, setShowFiat] = useState(false);
  // A transaction keeps only the coin's rates.
  const showPastFiat = showFiat && !tx.tokens.length;
  // The empty head cell spans title and amount, so the fiat headings stand over their own cells.
  // Block times are in seconds and dates in milliseconds, hence the factor 1000. A block time of 0
  // leaves the heading of the past column empty, but the cell itself must stay or the next one
  // would slip to the left.
  return (
    <>
      {!showFiat && !network.testnet && (
        <Button variant="tertiary" className={styles.showFiat} onClick={() => setShowFiat(true)}>
          <Translation id="TR_SHOW_FIAT" />
        </Button>
      )}
      <table className={styles.table}>
        {showFiat && (
          <thead>
            <tr>
              <td colSpan={2} />
              {showPastFiat && (
                <th>{!!tx.blockTime && <FormattedDate value={tx.blockTime * 1000} date />}</th>
              )}
              <th>
                <Today symbol={tx.symbol} />
              </th>
            </tr>
          </thead>
        )}
        <tbody>
          {getRows(tx, network).map(({ title, amount, symbol, tokenAddress }) => (
            <tr key={title}>
              <th scope="row">
                <Translation id={title} />
              </th>
              <td>
                <FormattedCryptoAmount value={amount} symbol={symbol} />
              </td>
              {showPastFiat && (
                <td>
                  <FiatValue amount={amount} symbol={symbol} source={tx.rates} useCustomSource />
                </td>
              )}
              {showFiat && (
                <td>
                  <FiatValue
                    amount={amount}
                    symbol={symbol}
                    tokenAddress={tokenAddress}
                    mainNetworkSymbol={tx.symbol}
                  />
                </td>
              )}
            </tr>
          ))}
        </tbody>
      </table>
    </>
  );
};
