import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';

const digest = (text: string) => bytesToHex(sha256(utf8ToBytes(text)));

/** By this the partner knows an account. */
export const getPartnerKey = ({ descriptor }: { descriptor: string }): string => digest(descriptor);

/**
 * Tells an account from its namesakes in other wallets. It stands in links that providers see: short, and made of
 * what the partner knows anyway, it tells nobody anything new.
 */
export const getAccountMark = (account: { descriptor: string }): string =>
  digest(getPartnerKey(account)).slice(0, 8);
