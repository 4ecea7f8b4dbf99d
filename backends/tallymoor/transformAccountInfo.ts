import { decimal } from '../decimal.ts';
import type { AccountInfo, TallymoorAccount } from '../records.ts';
import { transformAddresses } from './transformAddresses.ts';
import { transformTokenInfo } from './transformTokenInfo.ts';
import { toOwner, transformFor } from './transformTransaction.ts';

const getMisc = ({ nonce, erc20Contract }: TallymoorAccount): AccountInfo['misc'] => {
  const contract = erc20Contract && transformTokenInfo([{ type: 'ERC20', ...erc20Contract }])?.[0];
  const misc = {
    ...(typeof nonce === 'string' ? { nonce } : {}),
    ...(contract ? { erc20Contract: contract } : {}),
  };
  return Object.keys(misc).length > 0 ? misc : undefined;
};

const getAvailableBalance = ({ balance, unconfirmedBalance }: TallymoorAccount): string => {
  const unconfirmed = decimal(unconfirmedBalance);
  return unconfirmed.isNaN() || unconfirmed.isZero() ? balance : decimal(balance).plus(unconfirmed).toFixed();
};

export const transformAccountInfo = (account: TallymoorAccount): AccountInfo => {
  const { address, balance, txs, unconfirmedTxs, nonTokenTxs, page, itemsOnPage, totalPages } = account;
  const addresses = transformAddresses(account.tokens);
  const owner = toOwner(address, addresses);
  const availableBalance = getAvailableBalance(account);
  return {
    descriptor: address,
    balance,
    availableBalance,
    empty: txs === 0 && unconfirmedTxs === 0 && decimal(availableBalance).isZero(),
    tokens: transformTokenInfo(account.tokens),
    addresses,
    history: {
      total: txs,
      tokens: typeof nonTokenTxs === 'number' ? txs - nonTokenTxs : undefined,
      unconfirmed: unconfirmedTxs,
      transactions: account.transactions?.map((tx) => transformFor(owner, tx)),
    },
    misc: getMisc(account),
    page: typeof page === 'number' ? { index: page, size: itemsOnPage!, total: totalPages! } : undefined,
  };
};
