import { decimal } from '../decimal.ts';
import type {
  AccountAddresses,
  AccountTransaction,
  TallymoorTransaction,
  TallymoorTxEntry,
  TokenTransfer,
} from '../records.ts';
import { filterTargets, toAddressSet } from './filterTargets.ts';
import { filterTokenTransfers } from './filterTokenTransfers.ts';
import { readBytes } from './readBytes.ts';
import { readTransaction } from './readTransaction.ts';
import { sumVinVout } from './sumVinVout.ts';
import { transformTarget } from './transformTarget.ts';

/** The highest sequence number that still lets a transaction be replaced. */
const LAST_REPLACEABLE = 0xfffffffd;

type Movement = Pick<AccountTransaction, 'type' | 'amount' | 'totalSpent'> & { targets: TallymoorTxEntry[] };

const getFee = ({ ethereumSpecific, fees }: TallymoorTransaction): string => {
  if (!ethereumSpecific || ethereumSpecific.gasUsed) return fees ?? '0';
  // Nothing is used yet: what it may cost at most.
  const { gasPrice, gasLimit } = ethereumSpecific;
  const most = decimal(gasPrice).times(decimal(gasLimit));
  return most.isNaN() ? (fees ?? '0') : most.toFixed();
};

interface Owner {
  own: ReadonlySet<string>;
  change: ReadonlySet<string>;
}

/** Made once for all transactions of an account: it may have thousands of addresses. */
export const toOwner = (descriptor: string, addresses?: AccountAddresses): Owner => ({
  own: toAddressSet(addresses ? [...addresses.change, ...addresses.used, ...addresses.unused] : descriptor),
  change: toAddressSet(addresses?.change),
});

/**
 * What a transaction did, seen from an account: from one address, or from all those of an extended key. Nothing
 * when it has no id.
 */
export const transformTransaction = (
  descriptor: string,
  addresses: AccountAddresses | undefined,
  tx: unknown,
): AccountTransaction | undefined => transformFor(toOwner(descriptor, addresses), tx);

export const transformFor = (owner: Owner, answer: unknown): AccountTransaction | undefined => {
  const tx = readTransaction(answer);
  if (!tx) return undefined;
  const { own } = owner;
  const { vin, vout } = tx;
  const ownInputs = filterTargets(own, vin);
  const ownOutputs = filterTargets(own, vout);
  // Anybody can have a token's contract move nothing from any account, and so put a look-alike of a known address
  // into its list. What is more than nothing, the account has allowed.
  const isFake = ({ type, amount }: TokenTransfer) =>
    type !== 'recv' && /^0+$/.test(amount) && ownInputs.length === 0;
  const tokens = filterTokenTransfers(own, tx.tokenTransfers).filter((transfer) => !isFake(transfer));
  const change = filterTargets(owner.change, vout);
  const notChange = vout.filter((output) => !change.includes(output));
  const totalInput = sumVinVout(vin);
  const totalOutput = sumVinVout(vout);
  const value = tx.value ?? totalOutput;
  const fees = tx.fees ?? '0';

  const unknown: Movement = { type: 'unknown', amount: value, totalSpent: value, targets: [] };

  const movesOnlyTokens = tokens.length > 0 && totalInput === '0' && totalOutput === '0';

  const getSent = (): Movement => {
    const targets = movesOnlyTokens ? [] : notChange;
    if (tx.ethereumSpecific) {
      return { type: 'sent', amount: value, totalSpent: decimal(value).plus(fees).toFixed(), targets };
    }
    if ([...ownInputs, ...ownOutputs].some((entry) => entry.value === undefined)) return unknown;
    if (vout.length === 0) return { type: 'sent', amount: value, totalSpent: value, targets };
    const totalSpent = sumVinVout(ownOutputs, sumVinVout(ownInputs), 'reduce');
    return { type: 'sent', amount: decimal(totalSpent).minus(fees).toFixed(), totalSpent, targets };
  };

  const getMovement = (): Movement => {
    if (ownInputs.length === 0 && ownOutputs.length === 0 && tokens.length === 0) {
      return unknown;
    }
    const isWithin = vin.length > 0 && vout.length > 0;
    if (isWithin && ownInputs.length === vin.length && ownOutputs.length === vout.length) {
      const targets = notChange.length > 0 ? notChange : vout;
      // An account with code of its own pays tokens by a call of itself.
      return { type: 'self', amount: fees, totalSpent: fees, targets: movesOnlyTokens ? [] : targets };
    }
    if (ownInputs.length === 0) {
      const amount = sumVinVout(ownOutputs);
      return {
        type: 'recv',
        amount,
        totalSpent: ownOutputs.length > 0 ? amount : value,
        targets: ownOutputs,
      };
    }
    return getSent();
  };

  const { vsize, scripts } = readBytes(tx.hex);
  // Some servers leave out the script of an OP_RETURN output: it is taken from the transaction's bytes.
  const addScript = (output: TallymoorTxEntry, index: number) =>
    output.hex || output.isAddress || scripts.length !== vout.length
      ? output
      : { ...output, hex: scripts[index] };
  const { type, amount, totalSpent, targets } = getMovement();
  return {
    type,
    txid: tx.txid,
    blockTime: tx.blockTime,
    blockHeight: tx.blockHeight,
    blockHash: tx.blockHash,
    lockTime: tx.lockTime,
    amount,
    fee: getFee(tx),
    totalSpent,
    targets: targets.map((target) => transformTarget(target, ownOutputs)),
    tokens,
    rbf: vin.some(({ sequence }) => sequence !== undefined && sequence <= LAST_REPLACEABLE) || undefined,
    ethereumSpecific: tx.ethereumSpecific,
    details: {
      vin,
      vout: vout.map(addScript),
      size: (tx.hex ?? '').length / 2,
      vsize,
      totalInput,
      totalOutput,
    },
  };
};
