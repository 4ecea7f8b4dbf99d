import { ERRORS } from '../../../constants/index.ts';
import type { DeviceCommands, Messages } from '../../../device/index.ts';

/** All in hexadecimal without prefix, whole bytes. */
interface CommonFields {
  to: string;
  value: string;
  gasLimit: string;
  nonce: string;
  data?: string;
}

export interface LegacyFields extends CommonFields {
  gasPrice: string;
  chainId?: number;
  txType?: number;
}

export interface Eip1559Fields extends CommonFields {
  maxFeePerGas: string;
  maxPriorityFeePerGas: string;
  chainId: number;
  accessList?: { address: string; storageKeys: string[] }[];
}

export interface EthereumSignature {
  v: string;
  r: string;
  s: string;
}

/** In hexadecimal digits: 1024 bytes. */
const FIRST_CHUNK = 2048;

/** The device takes a quantity only in its shortest form, which for zero is empty. */
const stripLeadingZeroes = (quantity: string) => quantity.replace(/^(00)+/, '');

const splitData = (data = '') => ({
  data_length: data.length / 2,
  data_initial_chunk: data.slice(0, FIRST_CHUNK),
  rest: data.slice(FIRST_CHUNK),
});

/** Hands over the rest of the data as the device asks for it, and gives the signature. */
export const processTxRequest = async (
  commands: DeviceCommands,
  firstRequest: Messages['EthereumTxRequest'],
  data: string,
  chainId?: number,
): Promise<EthereumSignature> => {
  let request = firstRequest;
  let rest = data;
  while (request.data_length) {
    const length = 2 * request.data_length;
    const data_chunk = rest.slice(0, length);
    rest = rest.slice(length);
    request = (await commands.typedCall('EthereumTxAck', 'EthereumTxRequest', { data_chunk })).message;
  }

  const { signature_v: v, signature_r: r, signature_s: s } = request;
  if (typeof v !== 'number' || !r || !s) {
    throw ERRORS.TypedError('Runtime', 'processTxRequest: Unexpected request');
  }
  // For a chain whose id is too large for its answer, the device gives the parity alone.
  const full = chainId && v <= 1 ? v + 2 * chainId + 35 : v;
  return { v: `0x${full.toString(16)}`, r: `0x${r}`, s: `0x${s}` };
};

export const ethereumSignTx = async (
  commands: DeviceCommands,
  address_n: number[],
  { to, value, gasLimit, gasPrice, nonce, chainId, data, txType }: LegacyFields,
) => {
  const { rest, ...firstData } = splitData(data);
  const { message } = await commands.typedCall('EthereumSignTx', 'EthereumTxRequest', {
    address_n,
    // Without a chain the signature is of the old form, valid on all of them.
    chain_id: chainId ?? 0,
    nonce: stripLeadingZeroes(nonce),
    gas_price: stripLeadingZeroes(gasPrice),
    gas_limit: stripLeadingZeroes(gasLimit),
    to,
    value: stripLeadingZeroes(value),
    ...(data && firstData),
    tx_type: txType,
  });
  return processTxRequest(commands, message, rest, chainId);
};

export const ethereumSignTxEIP1559 = async (
  commands: DeviceCommands,
  address_n: number[],
  {
    to,
    value,
    gasLimit,
    maxFeePerGas,
    maxPriorityFeePerGas,
    nonce,
    chainId,
    data,
    accessList,
  }: Eip1559Fields,
) => {
  const { rest, ...firstData } = splitData(data);
  const { message } = await commands.typedCall('EthereumSignTxEIP1559', 'EthereumTxRequest', {
    address_n,
    nonce: stripLeadingZeroes(nonce),
    max_gas_fee: stripLeadingZeroes(maxFeePerGas),
    max_priority_fee: stripLeadingZeroes(maxPriorityFeePerGas),
    gas_limit: stripLeadingZeroes(gasLimit),
    to,
    value: stripLeadingZeroes(value),
    ...firstData,
    chain_id: chainId,
    access_list: (accessList ?? []).map(({ address, storageKeys }) => ({
      address,
      storage_keys: storageKeys,
    })),
  });
  return processTxRequest(commands, message, rest);
};
