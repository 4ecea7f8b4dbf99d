/*
 * Finds the account behind an address and hands it to `AccountLabeling`. The lookup goes through
 * one map from address to account, built again only when the accounts in the state are replaced,
 * so that many rows can share it.
 */
import { createSelector } from 'reselect';
import { useSelector } from '../../hooks/useSelector.ts';
import type { AppState } from '../../state/AppState.ts';
import type { Account } from '../../state/wallet/Account.ts';
import { Monospace } from '../common/Monospace.tsx';
import { AccountLabeling } from './AccountLabeling.tsx';

const selectOwners = createSelector(
  ({ wallet }: AppState) => wallet.accounts,
  (accounts) => {
    const owners = new Map<string, Account>();
    // Later entries overwrite earlier ones in the map. Walking backwards therefore lets the first
    // account in the list win when two share an address or descriptor.
    for (const account of accounts.toReversed()) {
      const { used = [], unused = [], change = [] } = account.addresses ?? {};
      for (const { address } of [...used, ...unused, ...change]) owners.set(address, account);
      owners.set(account.descriptor, account);
    }
    return owners;
  },
);

/** Names the account that owns an address; any other address stands for itself, unless `knownOnly`. */
export const AddressLabeling = ({ address, knownOnly }: { address?: string | null; knownOnly?: boolean }) => {
  const owner = useSelector((state) => (address ? selectOwners(state).get(address) : undefined));
  if (owner) return <AccountLabeling account={owner} />;
  return address && !knownOnly ? <Monospace>{address}</Monospace> : null;
};
