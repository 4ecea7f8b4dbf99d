/*
 * Builds the common account record from an indexer's answer. The record itself, its address and
 * its balance are required; most other fields fall back to a default or stay absent. The derived
 * addresses are sorted first, since both the result and the owner, from whose side each
 * transaction is read, depend on them.
 */
import { decimal } from '../decimal.ts';
import {
  need,
  needRecords,
  readAmount,
  readCount,
  readRecord,
  readSignedAmount,
  readText,
} from '../fields.ts';
import type { AccountInfoRequest } from '../messages.ts';
import type { AccountInfo, TallymoorAccount } from '../records.ts';
import { transformAddresses } from './transformAddresses.ts';
import { transformTokenInfo } from './transformTokenInfo.ts';
import { toOwner, transformFor } from './transformTransaction.ts';

/** An address, an extended key or an output descriptor. */
const MAX_DESCRIPTOR = 250;

/**
 * The type 'ERC20' comes before the spread, so a type that the indexer sends takes its place.
 */
const getMisc = ({ nonce, erc20Contract }: TallymoorAccount): AccountInfo['misc'] => {
  const contract = readRecord(erc20Contract);
  const [token] = (contract && transformTokenInfo([{ type: 'ERC20', ...contract }])) ?? [];
  const misc = {
    nonce: readAmount(nonce),
    erc20Contract: token,
  };
  return misc.nonce || misc.erc20Contract ? misc : undefined;
};

const getPage = ({ page, itemsOnPage, totalPages }: TallymoorAccount): AccountInfo['page'] => {
  // Compared with undefined further down, because 0 is a valid count and would fail a plain truth
  // test.
  const [index, size, total] = [readCount(page), readCount(itemsOnPage), readCount(totalPages)];
  return index !== undefined && size !== undefined && total !== undefined
    ? { index, size, total }
    : undefined;
};

/** What is on its way may leave less than the balance, but never less than nothing. */
const getAvailableBalance = (balance: string, unconfirmed = '0'): string => {
  // 2000 and -500 leave 1500; 2000 and -2500 would leave -500 and give '0'.
  const available = decimal(balance).plus(unconfirmed);
  return available.isNegative() ? '0' : available.toFixed();
};

/** @param request what the indexer was asked */
export const transformAccountInfo = (
  answer: TallymoorAccount,
  request?: Pick<AccountInfoRequest, 'gap' | 'tokens'>,
): AccountInfo => {
  const account = need(readRecord(answer)) as unknown as TallymoorAccount;
  const descriptor = need(readText(account.address, MAX_DESCRIPTOR));
  const balance = need(readAmount(account.balance));
  // Kept undefined when unreadable, as unknown differs from zero: the history then shows a total
  // of 0, but the account isn't called empty and has no count of token transactions.
  const [txs, unconfirmedTxs, nonTokenTxs] = [
    readCount(account.txs),
    readCount(account.unconfirmedTxs),
    readCount(account.nonTokenTxs),
  ];
  const addresses = transformAddresses(account.tokens, request);
  const owner = toOwner(descriptor, addresses);
  // An unreadable change becomes undefined and takes the default of '0', which leaves the whole
  // balance available.
  const availableBalance = getAvailableBalance(balance, readSignedAmount(account.unconfirmedBalance));
  return {
    descriptor,
    balance,
    availableBalance,
    empty: txs === 0 && unconfirmedTxs === 0 && decimal(availableBalance).isZero(),
    tokens: transformTokenInfo(account.tokens),
    addresses,
    history: {
      total: txs ?? 0,
      tokens: txs === undefined || nonTokenTxs === undefined ? undefined : Math.max(0, txs - nonTokenTxs),
      unconfirmed: unconfirmedTxs ?? 0,
      transactions: account.transactions
        ? needRecords(account.transactions).flatMap((tx) => transformFor(owner, tx) ?? [])
        : undefined,
    },
    misc: getMisc(account),
    page: getPage(account),
  };
};
