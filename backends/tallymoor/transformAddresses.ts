import type { AccountAddress, AccountAddresses, TallymoorToken } from '../records.ts';

const CHANGE_CHAIN = '1';

/** Sorts an account's derived addresses; nothing when the list holds none. */
export const transformAddresses = (tokens?: TallymoorToken[]): AccountAddresses | undefined => {
  const entries = (tokens ?? []).filter(({ type }) => type === 'XPUBAddress');
  if (entries.length === 0) return undefined;
  const all = entries.map(
    ({ name, path, transfers, balance, totalSent, totalReceived }) =>
      ({
        address: name,
        path,
        transfers,
        balance,
        sent: totalSent,
        received: totalReceived,
      }) as AccountAddress,
  );
  // m / purpose / coin / account / chain / number
  const isChange = ({ path }: AccountAddress) => path?.split('/')[4] === CHANGE_CHAIN;
  const received = all.filter((address) => !isChange(address));
  return {
    change: all.filter(isChange),
    used: received.filter(({ transfers }) => transfers > 0),
    unused: received.filter(({ transfers }) => transfers === 0),
  };
};
