/*
 * Lists what the device asks about, one row for each question in the device's order, and marks how
 * far the user has got. `getState` turns the current step into the state of a row, `Row` shows
 * that state and scrolls to the active one, and `Lines` picks the content by the type of output.
 * The total follows as a row of its own, except for a token, whose amount and fee are in different
 * currencies and can't be added.
 */
import { cx, Icon, Truncate } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import { type ReactNode, useEffect, useRef } from 'react';
import { FiatValue } from '../../../components/common/FiatValue.tsx';
import { FormattedCryptoAmount } from '../../../components/common/FormattedCryptoAmount.tsx';
import type { TxToSign } from '../../../state/wallet/SendState.ts';
import { formatAmount } from '../../../utils/amount/formatAmount.ts';
import { formatNetworkAmount } from '../../../utils/amount/formatNetworkAmount.ts';
import { isTestnet } from '../../../utils/network/getNetwork.ts';
import type { ReviewOutput } from '../../../utils/send/getReviewOutputs.ts';
import styles from './OutputList.module.css';

/**
 * Also written to `data-state`, by which the end-to-end tests find the active row.
 */
type RowState = 'pending' | 'active' | 'success';

/** Lower lock times are heights of blocks. */
const FIRST_TIMESTAMP = 500_000_000;

const Line = ({ label, children }: { label?: MessageId; children: ReactNode }) => (
  <div>
    {label && (
      <div className={styles.label}>
        <Translation id={label} />
      </div>
    )}
    {children}
  </div>
);

/** Whole, to be compared with the device's screen. */
const Code = ({ children }: { children?: string }) => <div className={styles.code}>{children}</div>;

/**
 * Takes the amount in the coin's smallest unit, so 200000 of Bitcoin is shown as 0.002. A missing
 * amount counts as zero. Coins of a test network are worth nothing, so they get no fiat value.
 */
const Coins = ({ amount = '0', symbol }: { amount?: string; symbol: string }) => {
  const value = formatNetworkAmount(amount, symbol);
  return (
    <div className={styles.value}>
      <FormattedCryptoAmount disableHiddenPlaceholder value={value} symbol={symbol} />
      {!isTestnet(symbol) && (
        <span className={styles.fiat}>
          <FiatValue disableHiddenPlaceholder amount={value} symbol={symbol} />
        </span>
      )}
    </div>
  );
};

/**
 * The meaning of an output's fields depends on its type. `label` is the address in `regular` and
 * `reduce-output`, and `value2` is the second amount where a replacement changes a fee or an
 * output.
 */
const Lines = ({
  output: { type, label, value, value2, token },
  symbol,
}: {
  output: ReviewOutput;
  symbol: string;
}) => {
  const coins = (heading: MessageId, amount?: string) => (
    <Line label={heading}>
      <Coins amount={amount} symbol={symbol} />
    </Line>
  );
  const plain = (heading: MessageId) => (
    <Line label={heading}>
      <div className={styles.value}>{value}</div>
    </Line>
  );
  switch (type) {
    case 'regular':
      // A token is scaled by its own decimals, not by those of the network's coin: with 18 of
      // them, 412683190274518830521 becomes 412.683190274518830521.
      return (
        <Line>
          <Code>{label}</Code>
          {token ? (
            <div className={styles.value}>
              <FormattedCryptoAmount
                disableHiddenPlaceholder
                value={formatAmount(value, token.decimals)}
                symbol={token.symbol}
              />
            </div>
          ) : (
            <Coins amount={value} symbol={symbol} />
          )}
        </Line>
      );
    case 'opreturn':
    case 'data':
      // Data can be long, so it is truncated, unlike an address or a transaction id, which `Code`
      // shows whole.
      return (
        <Line label={type === 'data' ? 'DATA_ETH' : 'OP_RETURN'}>
          <div className={styles.code}>
            <Truncate>{value}</Truncate>
          </div>
        </Line>
      );
    case 'locktime':
      // A value of 800000 is labelled as a block height, and 1700000000 as a timestamp. The limit
      // itself, 500000000, is already a timestamp.
      return plain(Number(value) < FIRST_TIMESTAMP ? 'LOCKTIME_BLOCKHEIGHT' : 'LOCKTIME_TIMESTAMP');
    case 'destination-tag':
      return plain('DESTINATION_TAG');
    case 'fee':
      return coins('FEE', value);
    case 'txid':
      return <Code>{value}</Code>;
    case 'fee-replace':
      // The first amount is the difference and the second the result, here and in `reduce-output`.
      return (
        <>
          {coins('TR_INCREASE_FEE_BY', value)}
          {coins('TR_INCREASED_FEE', value2)}
        </>
      );
    case 'reduce-output':
      return (
        <>
          <Line label="TR_ADDRESS">
            <Code>{label}</Code>
          </Line>
          {coins('TR_DECREASE_AMOUNT_BY', value)}
          {coins('TR_DECREASED_AMOUNT', value2)}
        </>
      );
  }
};

const Row = ({
  state,
  className,
  children,
}: {
  state: RowState;
  className?: string;
  children: ReactNode;
}) => {
  const row = useRef<HTMLLIElement>(null);
  useEffect(() => {
    // Keeps the question in view as the device moves on through a long list. `nearest` scrolls no
    // further than needed, and not at all if the row is visible already.
    if (state === 'active') row.current?.scrollIntoView({ block: 'nearest' });
  }, [state]);
  return (
    <li
      ref={row}
      className={cx(styles.row, className)}
      data-state={state}
      aria-current={state === 'active' && 'step'}
    >
      <span className={styles.indicator}>
        {state === 'success' ? (
          <Icon icon="CHECK" size={16} color="var(--TEXT_GREEN)" />
        ) : (
          <span className={styles.dot} />
        )}
      </span>
      <div className={styles.lines}>{children}</div>
    </li>
  );
};

interface Props {
  tx: TxToSign;
  outputs: ReviewOutput[];
  /** The row that the device asks about, counted from 1. */
  activeStep: number;
  /** The device asks about the fee, whichever row's turn it is. */
  warnsOfFee: boolean;
  /**
   * Ends the warning of the fee and marks the total as done. The total is not a question of the
   * device, so it has no step to be compared.
   */
  isSigned: boolean;
  symbol: string;
}

export const OutputList = ({ tx, outputs, activeStep, warnsOfFee, isSigned, symbol }: Props) => {
  const getState = (step: number, type: ReviewOutput['type']): RowState => {
    // During the warning the fee's row is lit in place of the one whose turn it is. With an
    // address, a fee and `activeStep` 1, the fee is active and the address stays pending, as 1 is
    // not below 1. Otherwise the step alone decides.
    const isActive = warnsOfFee && !isSigned ? type === 'fee' || type === 'fee-replace' : step === activeStep;
    if (isActive) return 'active';
    return step < activeStep ? 'success' : 'pending';
  };
  return (
    <ol className={styles.list}>
      {outputs.map((output, i) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a row is its place in the device's order
        <Row key={i} state={getState(i + 1, output.type)}>
          <Lines output={output} symbol={symbol} />
        </Row>
      ))}
      {!tx.token && (
        <Row state={isSigned ? 'success' : 'pending'} className={styles.total}>
          <Line label="TR_TOTAL">
            <Coins amount={tx.totalSpent} symbol={symbol} />
          </Line>
        </Row>
      )}
    </ol>
  );
};
