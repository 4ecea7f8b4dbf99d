import { readRecord, readRecords } from '../../fields.ts';
import type { AccountInfoRequest } from '../../messages.ts';
import type { AccountInfo, AccountTransaction } from '../../records.ts';
import { transformAccountInfo } from '../../tallymoor/transformAccountInfo.ts';
import type { TallymoorSocket } from './TallymoorSocket.ts';

const isReplaceable = ({ type, rbf, blockHeight = 0 }: AccountTransaction) =>
  !!rbf && blockHeight <= 0 && (type === 'sent' || type === 'self');

/**
 * An account, with the bytes of its replaceable payments: their fee rate and their data stand nowhere else, and
 * some indexers send them only when asked for the transaction itself.
 */
export const loadAccountInfo = async (
  socket: Pick<TallymoorSocket, 'getAccountInfo' | 'getTransaction'>,
  request: AccountInfoRequest,
): Promise<AccountInfo> => {
  const answer = await socket.getAccountInfo(request);
  const info = transformAccountInfo(answer, request);
  const incomplete = info.history.transactions?.filter((tx) => isReplaceable(tx) && !tx.details.size) ?? [];
  if (!incomplete.length) return info;
  const found = await Promise.all(
    incomplete.map(async ({ txid }) => {
      const tx = await socket.getTransaction(txid).catch(() => undefined);
      return [txid, readRecord(tx)?.hex] as const;
    }),
  );
  const bytes = new Map<unknown, unknown>(found);
  const transactions = readRecords(answer.transactions).map((tx) => ({
    ...tx,
    hex: tx.hex ?? bytes.get(tx.txid),
  }));
  return transformAccountInfo({ ...answer, transactions } as typeof answer, request);
};
