import type { WalletTransaction } from '../../../state/wallet/WalletTransaction.ts';
import { capitalizeSymbol } from '../../account/tokenSymbol.ts';
import { isTxPending } from '../txStatus.ts';

export type ExportType = 'csv' | 'pdf' | 'json';

export interface ExportedTransaction extends WalletTransaction {
  targets: (WalletTransaction['targets'][number] & { metadataLabel?: string })[];
}

export const EXPORT_COLUMNS = [
  { key: 'datetime', title: 'Date & Time' },
  { key: 'type', title: 'Type' },
  { key: 'txid', title: 'Transaction ID' },
  { key: 'addresses', title: 'Addresses' },
  { key: 'fee', title: 'Fee', isNumber: true },
  { key: 'amount', title: 'Total', isNumber: true },
] as const;

export type ExportRow = Record<(typeof EXPORT_COLUMNS)[number]['key'], string>;

const SEPARATORS = { csv: ' | ', pdf: '\n' };

const AMOUNT_SIGNS: Partial<Record<WalletTransaction['type'], string>> = { recv: '+', sent: '-' };

const listAddresses = ({ type, tokens, targets }: ExportedTransaction): string[] =>
  tokens.length
    ? tokens.map((token) => {
        const { address, amount, symbol = '' } = token;
        // The row tells only its own direction, and a swap has both.
        const sign = token.type === type ? '' : (AMOUNT_SIGNS[token.type] ?? '');
        return address && amount ? `${address} (${sign}${amount} ${capitalizeSymbol(symbol)})` : '';
      })
    : targets.map(({ addresses: [address] = [], amount, metadataLabel }) =>
        address && amount ? `${address} (${amount}) ${metadataLabel ? `- ${metadataLabel}` : ''}` : '',
      );

/** @param locale how dates are written */
export const formatExportRows = (
  type: keyof typeof SEPARATORS,
  transactions: readonly ExportedTransaction[],
  locale?: string,
): ExportRow[] => {
  // One formatter for all rows: `toLocaleString` makes one each time, and takes seconds for a long history.
  const dates = new Intl.DateTimeFormat(locale, {
    numberingSystem: 'latn',
    year: 'numeric',
    month: 'numeric',
    day: 'numeric',
    hour: 'numeric',
    minute: 'numeric',
    second: 'numeric',
  });
  return transactions.map((transaction) => ({
    // Until its block has come, a payment may still be replaced.
    datetime:
      transaction.blockTime && !isTxPending(transaction) ? dates.format(transaction.blockTime * 1000) : '',
    type: transaction.type.toUpperCase(),
    txid: transaction.txid,
    addresses: listAddresses(transaction).join(SEPARATORS[type]),
    fee: transaction.fee,
    amount: transaction.amount,
  }));
};
