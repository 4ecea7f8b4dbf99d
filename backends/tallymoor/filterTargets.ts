import type { AccountAddress, TallymoorTxEntry } from '../records.ts';

/** An account's addresses: one, several, or the records of an extended key's addresses. */
export type OwnAddresses =
  string | (string | Pick<AccountAddress, 'address'>)[] | ReadonlySet<string> | undefined;

export const toAddressSet = (addresses: OwnAddresses): ReadonlySet<string> => {
  if (addresses instanceof Set) return addresses;
  if (typeof addresses === 'string') return new Set([addresses]);
  if (!Array.isArray(addresses)) return new Set();
  return new Set(
    addresses
      .map((entry) => (typeof entry === 'string' ? entry : entry?.address))
      .filter((address) => typeof address === 'string'),
  );
};

/**
 * The very entries (not copies) that touch one of the addresses. Anybody can name a key among others in an output
 * that its owner alone can't spend: one with several addresses is nobody's.
 */
export const filterTargets = (addresses: OwnAddresses, entries?: TallymoorTxEntry[]): TallymoorTxEntry[] => {
  const own = toAddressSet(addresses);
  if (!Array.isArray(entries)) return [];
  return entries.filter((entry) => entry?.addresses?.length === 1 && own.has(entry.addresses[0]!));
};
