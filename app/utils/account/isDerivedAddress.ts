import { type Bip32Node, bip32, bs58check, address as codec, type Network, payments } from '@orvel/utxo';
import type { Account } from '../../state/wallet/Account.ts';
import { BITCOIN_FORMATS } from '../../tables/BITCOIN_FORMATS.ts';

/** What an address pays to, by the purpose with which its path begins. */
const OUTPUTS: Record<string, (key: Bip32Node, network: Network) => { output?: Uint8Array }> = {
  "44'": ({ identifier: hash }, network) => payments.p2pkh({ hash, network }),
  "49'": ({ identifier: hash }, network) =>
    payments.p2sh({ redeem: payments.p2wpkh({ hash, network }), network }),
  "84'": ({ identifier: hash }, network) => payments.p2wpkh({ hash, network }),
  "86'": ({ publicKey: pubkey }, network) => payments.p2tr({ pubkey, network }),
};

/** Segwit keys have versions of their own, and taproot's stands inside a descriptor. */
const readKey = (descriptor: string, network: Network): Bip32Node => {
  const [text = ''] = /[1-9A-HJ-NP-Za-km-z]{100,}/.exec(descriptor) ?? [];
  const version = new DataView(bs58check.decode(text).slice(0, 4).buffer).getUint32(0);
  return bip32.fromBase58(text, { ...network, bip32: { ...network.bip32, public: version } });
};

/**
 * Whether a bitcoin-like account's key gives this address at this path. The key came from the device, the address
 * from a server.
 */
export const isDerivedAddress = (
  { descriptor, symbol, path: accountPath }: Pick<Account, 'descriptor' | 'symbol' | 'path'>,
  { address, path }: { address: string; path: string },
): boolean => {
  const network = BITCOIN_FORMATS[symbol];
  const getOutput = OUTPUTS[accountPath.split('/')[1]!];
  const [, steps] = path.split(`${accountPath}/`);
  if (!network || !getOutput || !steps || !/^[01]\/\d{1,9}$/.test(steps)) return false;
  try {
    const { output } = getOutput(readKey(descriptor, network).derivePath(steps), network);
    return String(output) === String(codec.toOutputScript(address, network));
  } catch {
    return false;
  }
};
