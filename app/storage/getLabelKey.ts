import { bs58check } from '@orvel/utxo';
import type { Account } from '../state/wallet/Account.ts';

const MAIN = 0x0488b21e;
const TEST = 0x043587cf;
const LITECOIN = 0x019da462;

/** By the version of an extended key of a segwit account, that of the same key in its oldest form. */
const OLDEST_FORMS: Record<number, number> = {
  78792518: MAIN,
  77429938: MAIN,
  28471030: LITECOIN,
  73342198: TEST,
  71979618: TEST,
};

/** The public key by which an account's label file is named; a device gives it along with the descriptor. */
export const getLabelKey = ({ descriptor, symbol }: Pick<Account, 'descriptor' | 'symbol'>): string => {
  try {
    const bytes = bs58check.decode(descriptor);
    const view = new DataView(bytes.buffer, bytes.byteOffset);
    const oldest = OLDEST_FORMS[view.getUint32(0)];
    if (!oldest) return descriptor;
    view.setUint32(0, symbol === 'ltc' ? LITECOIN : oldest);
    return bs58check.encode(bytes);
  } catch {
    // An address, as Ethereum and XRP accounts have.
    return descriptor;
  }
};
