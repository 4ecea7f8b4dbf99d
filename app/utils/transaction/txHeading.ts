/*
 * Chooses the heading of a transaction and what it is about. The subject, a token or the coin,
 * supplies the type and symbol from which the message is picked. A transaction without known
 * targets gets the unknown heading whatever its type.
 */
import type { MessageId, NestedMessage } from '@orvel/content';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { capitalizeSymbol } from '../account/tokenSymbol.ts';
import { hasNoKnownTargets } from './txTargets.ts';

type TransactionType = WalletTransaction['type'];

/** What a transaction is about. */
interface Subject {
  type: TransactionType;
  amount: string;
  symbol: string;
  tokenAddress?: string;
}

/**
 * A type without a second message uses its first while pending too.
 */
const HEADINGS: Record<TransactionType, [confirmed: MessageId, pending?: MessageId]> = {
  sent: ['TR_SENT_TRANSACTION', 'TR_SENDING_TRANSACTION'],
  recv: ['TR_RECEIVED_TRANSACTION', 'TR_RECEIVING_TRANSACTION'],
  self: ['TR_SENT_TO_MYSELF_TRANSACTION', 'TR_SENDING_TO_MYSELF_TRANSACTION'],
  failed: ['TR_FAILED_TRANSACTION'],
  unknown: ['TR_UNKNOWN_TRANSACTION'],
};

/** The first token transfer, else the coin itself. A failed transaction has moved no token, whatever it meant to. */
export const getTxSubject = ({ type, amount, symbol, tokens: [token] }: WalletTransaction): Subject =>
  token
    ? {
        type: type === 'failed' ? type : token.type,
        amount: token.amount,
        symbol: token.symbol ?? '',
        tokenAddress: token.address,
      }
    : { type, amount, symbol };

export const getTxHeading = (transaction: WalletTransaction, isPending: boolean): NestedMessage => {
  const { type, symbol } = getTxSubject(transaction);
  // This check comes before the type, so even a failed transaction is headed as unknown if it has
  // neither tokens nor a target with addresses.
  const [confirmed, pending = confirmed] = HEADINGS[hasNoKnownTargets(transaction) ? 'unknown' : type];
  return { id: isPending ? pending : confirmed, values: { symbol: capitalizeSymbol(symbol) } };
};

/** With one receiver, the amount stands in the heading. */
export const hasSingleRow = (transaction: WalletTransaction): boolean =>
  !hasNoKnownTargets(transaction) && transaction.targets.length + transaction.tokens.length === 1;
