import type { Account, ReceiveAddress } from '../../state/wallet/Account.ts';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { isTxPending } from '../transaction/txStatus.ts';

export type AccountAddress = NonNullable<Account['addresses']>['used'][number];

export interface ReceiveAddresses {
  /** The one to hand out next; none once all that the backend watches are taken. */
  fresh?: Pick<AccountAddress, 'path' | 'address'>;
  /** Addresses handed out but still without a confirmed payment, then the used ones, newest first. */
  used: AccountAddress[];
}

/** An address of a bitcoin-like account is offered once: not again after it was shown, or while it is being paid. */
export const getReceiveAddresses = (
  { networkType, addresses, path, descriptor }: Account,
  revealed: readonly ReceiveAddress[],
  transactions: readonly WalletTransaction[],
): ReceiveAddresses => {
  if (networkType !== 'bitcoin') return { fresh: { path, address: descriptor }, used: [] };
  const { used = [], unused = [] } = addresses ?? {};
  const beingPaid = new Set(
    transactions
      .filter(isTxPending)
      .flatMap(({ targets }) => targets.flatMap((target) => target.addresses ?? [])),
  );
  const isHandedOut = (entry: AccountAddress) =>
    beingPaid.has(entry.address) || revealed.some((shown) => shown.path === entry.path);
  return {
    fresh: unused.find((entry) => !isHandedOut(entry)),
    used: [...unused.filter(isHandedOut), ...used.toReversed()],
  };
};
