import { RLP } from '@ethereumjs/rlp';
import { bytesToHex } from '@noble/hashes/utils.js';
import type { TokenInfo } from '@orvel/connect';
import { toPlainHex } from './outputData.ts';

export const ETHEREUM_BASE_GAS_LIMIT = '21000';
export const GWEI_DECIMALS = 9;

const TRANSFER_SELECTOR = '0xa9059cbb';

export const toHexQuantity = (value: string | number): string => `0x${BigInt(value).toString(16)}`;

const toWord = (hex: string) => hex.slice(2).toLowerCase().padStart(64, '0');

/** The call of a token's `transfer`, with the amount in the token's base units. */
export const encodeErc20Transfer = (address: string, amount: string): string =>
  TRANSFER_SELECTOR + toWord(address) + toWord(toHexQuantity(amount));

interface Call {
  to: string;
  value: string;
  data?: string;
}

/** What pays an amount in base units: the estimate and the device are given the same. */
export const getEthereumCall = (
  address: string,
  amount: string,
  token: TokenInfo | undefined,
  dataHex = '',
): Call => {
  if (token) return { to: token.address, value: '0x0', data: encodeErc20Transfer(address, amount) };
  const data = toPlainHex(dataHex);
  return { to: address, value: toHexQuantity(amount), ...(data && { data: `0x${data}` }) };
};

/** A legacy transaction with its signature; every field is hexadecimal with "0x". */
export const serializeEthereumTx = (
  tx: Call & Record<'nonce' | 'gasPrice' | 'gasLimit' | 'v' | 'r' | 's', string>,
): string => {
  const numbers = (...values: string[]) => values.map(BigInt);
  const fields = [
    ...numbers(tx.nonce, tx.gasPrice, tx.gasLimit),
    tx.to,
    BigInt(tx.value),
    tx.data ?? '0x',
    ...numbers(tx.v, tx.r, tx.s),
  ];
  return `0x${bytesToHex(RLP.encode(fields))}`;
};
