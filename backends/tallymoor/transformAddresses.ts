import { type Fields, readAddress, readAmount, readCount, readRecords } from '../fields.ts';
import type { AccountInfoRequest } from '../messages.ts';
import type { AccountAddress, AccountAddresses, TallymoorToken } from '../records.ts';

/** m / purpose / coin / account / chain / number */
const PATH = /^m(?:\/\d{1,9}'){3}\/[01]\/\d{1,9}$/;
const CHANGE_CHAIN = '/1/';

export const readPath = (value: unknown): string | undefined =>
  typeof value === 'string' && PATH.test(value) ? value : undefined;

/** Unused addresses in a row after which a wallet looks no further. */
const GAP = 20;

const readDerived = (token: Fields): AccountAddress | undefined => {
  const address = readAddress(token.name);
  const path = readPath(token.path);
  if (token.type !== 'XPUBAddress' || !address || !path) return undefined;
  return {
    address,
    path,
    transfers: readCount(token.transfers) as number,
    balance: readAmount(token.balance) ?? '0',
    sent: readAmount(token.totalSent) ?? '0',
    received: readAmount(token.totalReceived) ?? '0',
  };
};

const getNumber = ({ path }: AccountAddress) => Number(path.slice(path.lastIndexOf('/') + 1));

/**
 * The addresses that any wallet finds again from the keys alone: without a break from the first one on, up to the
 * gap after the last used one. What is paid to another would be lost to its owner.
 */
const findReachable = (chain: AccountAddress[], gap: number): AccountAddress[] => {
  const numbers = new Set(chain.map(getNumber));
  let end = 0;
  while (numbers.has(end)) end++;
  const used = chain.filter(({ transfers }) => transfers > 0).map(getNumber);
  const last = used.reduce((last, number) => (number < end ? Math.max(last, number) : last), -1);
  const limit = Math.min(end, last + gap + 1);
  return chain.filter((address) => getNumber(address) < limit);
};

/** Sorts an account's derived addresses; nothing when the list holds none. */
export const transformAddresses = (
  tokens?: TallymoorToken[],
  { gap = GAP, tokens: asked = 'derived' }: Pick<AccountInfoRequest, 'gap' | 'tokens'> = {},
): AccountAddresses | undefined => {
  const all = readRecords(tokens)
    .map(readDerived)
    .filter((address) => address !== undefined);
  if (all.length === 0) return undefined;
  const isChange = ({ path }: AccountAddress) => path.includes(CHANGE_CHAIN);
  // Who asks for the used addresses only gets a list with breaks.
  const find = (chain: AccountAddress[]) => (asked === 'derived' ? findReachable(chain, gap) : chain);
  const received = all.filter((address) => !isChange(address));
  return {
    change: find(all.filter(isChange)),
    used: received.filter(({ transfers }) => transfers > 0),
    unused: find(received).filter(({ transfers }) => transfers === 0),
  };
};
