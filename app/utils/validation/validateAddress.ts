import { address as codec, type Network } from '@orvel/utxo';
import { isValidClassicAddress } from 'ripple-address-codec';
import { BITCOIN_FORMATS } from '../../tables/BITCOIN_FORMATS.ts';
import { NETWORKS } from '../../tables/NETWORKS.ts';
import { isEthereumAddress } from './ethereumAddress.ts';

export type AddressType = 'p2pkh' | 'p2sh' | 'p2wpkh' | 'p2wsh' | 'p2tr' | 'address';

/** The coins that we know to have such outputs: where nodes don't, anyone could take the money. */
const TAPROOT: string[] = NETWORKS.filter(({ accountType }) => accountType === 'taproot').map(
  ({ symbol }) => symbol,
);

/** Each kind of output by its first byte and its length. */
const SCRIPTS: [opcode: number, length: number, type: AddressType][] = [
  [0x76, 25, 'p2pkh'],
  [0xa9, 23, 'p2sh'],
  [0x00, 22, 'p2wpkh'],
  [0x00, 34, 'p2wsh'],
  [0x51, 34, 'p2tr'],
];

const getBitcoinType = (address: string, symbol: string, format: Network): AddressType | undefined => {
  let script: Uint8Array;
  try {
    script = codec.toOutputScript(address, format);
  } catch {
    return undefined;
  }
  const type = SCRIPTS.find(([opcode, length]) => script[0] === opcode && script.length === length)?.[2];
  return type === 'p2tr' && !TAPROOT.includes(symbol) ? undefined : type;
};

/** What kind of address of the coin this is, if it is one. */
export const getAddressType = (address: string, symbol: string): AddressType | undefined => {
  const network = NETWORKS.find((row) => row.symbol === symbol);
  switch (network?.networkType) {
    case 'bitcoin':
      return getBitcoinType(address, symbol, BITCOIN_FORMATS[network.symbol]!);
    case 'ethereum':
      return isEthereumAddress(address) ? 'address' : undefined;
    case 'ripple':
      return isValidClassicAddress(address) ? 'address' : undefined;
    default:
      return undefined;
  }
};

export const validateAddress = (address: string, symbol: string): boolean =>
  getAddressType(address, symbol) !== undefined;
