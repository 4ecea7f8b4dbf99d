import type { WalletTransaction } from '../../../state/wallet/WalletTransaction.ts';
import { capitalizeSymbol } from '../../account/tokenSymbol.ts';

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

const listAddresses = ({ tokens, targets }: ExportedTransaction): string[] =>
  tokens.length
    ? tokens.map(({ address, amount, symbol = '' }) =>
        address && amount ? `${address} (${amount} ${capitalizeSymbol(symbol)})` : '',
      )
    : targets.map(({ addresses: [address] = [], amount, metadataLabel }) =>
        address && amount ? `${address} (${amount}) ${metadataLabel ? `- ${metadataLabel}` : ''}` : '',
      );

export const formatExportRows = (
  type: keyof typeof SEPARATORS,
  transactions: readonly ExportedTransaction[],
): ExportRow[] => {
  // One formatter for all rows: `toLocaleString` makes one each time, and takes seconds for a long history.
  const dates = new Intl.DateTimeFormat(undefined, {
    year: 'numeric',
    month: 'numeric',
    day: 'numeric',
    hour: 'numeric',
    minute: 'numeric',
    second: 'numeric',
  });
  return transactions.map((transaction) => ({
    datetime: transaction.blockTime ? dates.format(transaction.blockTime * 1000) : '',
    type: transaction.type.toUpperCase(),
    txid: transaction.txid,
    addresses: listAddresses(transaction).join(SEPARATORS[type]),
    fee: transaction.fee,
    amount: transaction.amount,
  }));
};
