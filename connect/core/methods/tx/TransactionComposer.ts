/*
 * Turns an account's coins and a list of wanted outputs into composed transactions, one for each
 * fee level, and summarises them for display. The constructor settles which coins may be spent;
 * `init` then brings in the block height and the backend's fee estimates, and without it the
 * height is 0 and the levels keep their defaults. Composing fills `composed`, keyed by level
 * label, and the summary list joins that record with the levels, so it shows real fees only after
 * a compose call. A custom rate, chosen by the user or found by searching downwards, is written to
 * both places under the same label.
 */
import type { AccountAddresses, Utxo } from '@orvel/backends';
import { type ComposeOutput, type ComposeResult, type ComposeUtxo, composeTx } from '@orvel/utxo';
import BigNumber from 'bignumber.js';
import type { Blockchain } from '../../../backend/index.ts';
import type { BitcoinCoinInfo } from '../../../data/index.ts';
import { type FeeEstimator, Fees, pathUtils } from '../../../utils/index.ts';

export interface ComposerAccount {
  /** "p2pkh", "p2sh", "p2wpkh" or "p2tr". */
  type: string;
  label: string;
  descriptor: string;
  address_n: number[];
  addresses?: Pick<AccountAddresses, 'change'> & Partial<AccountAddresses>;
}

/** A fee level as it is offered to the user. */
export type FeeLevelSummary =
  | { name: string; fee: string; feePerByte: string; minutes: number; total: string }
  | { name: string; fee: '0'; disabled: true };

interface Options {
  account: ComposerAccount;
  utxo: Utxo[];
  coinInfo: BitcoinCoinInfo;
  outputs: ComposeOutput[];
  baseFee?: number;
  baseRate?: number;
  skipPermutation?: boolean;
}

/** Each output once, though a server or a replacement may list it twice; an entry that is required counts. */
const withoutRepeats = (utxo: Utxo[]) => {
  const unique = new Map<string, Utxo>();
  for (const entry of utxo) {
    const key = `${entry.txid.toLowerCase()}:${entry.vout}`;
    // Replacing the value of an existing key keeps its place in the map, so a later required entry
    // takes over without changing the order of the coins. Otherwise the first entry stays.
    if (!unique.has(key) || entry.required) unique.set(key, entry);
  }
  return [...unique.values()];
};

/** Composes one payment of an account at several fee rates. */
export class TransactionComposer {
  readonly account: ComposerAccount;
  readonly coinInfo: BitcoinCoinInfo;
  readonly outputs: ComposeOutput[];
  readonly baseFee: number;
  readonly baseRate?: number;
  readonly skipPermutation: boolean;
  readonly utxos: ComposeUtxo[];
  readonly feeLevels: Fees;
  blockHeight = 0;
  /** By the labels of the fee levels. */
  composed: Record<string, ComposeResult> = {};

  constructor({ account, utxo, coinInfo, outputs, baseFee = 0, baseRate, skipPermutation = false }: Options) {
    this.account = account;
    this.coinInfo = coinInfo;
    this.outputs = outputs;
    this.baseFee = baseFee;
    this.baseRate = baseRate;
    this.skipPermutation = skipPermutation;
    this.feeLevels = new Fees(coinInfo);

    const { used = [], unused = [], change = [] } = account.addresses ?? {};
    const own = new Set([...used, ...unused, ...change].map(({ address }) => address));
    // A coin must be worth more than the dust limit: with a limit of 546, 546 is dropped and 547
    // stays. Required coins are kept whatever their amount. `slice(3, 5)` takes the part of the
    // path below the account, so m/44'/0'/0'/0/5 gives [0, 5].
    this.utxos = withoutRepeats(utxo)
      .filter(({ amount, required }) => required || new BigNumber(amount).gt(coinInfo.dustLimit))
      .map(({ vout, txid, amount, path, blockHeight, address, coinbase, required }) => ({
        index: vout,
        transactionHash: txid,
        value: amount,
        addressPath: pathUtils.getHDPath(path).slice(3, 5) as [number, number],
        height: blockHeight,
        coinbase: coinbase === true,
        own: own.has(address),
        required,
      }));
  }

  async init(blockchain: Blockchain) {
    // Both requests run side by side. If the network info cannot be had, `init` rejects and
    // `blockHeight` keeps its earlier value.
    const [{ blockHeight }] = await Promise.all([
      blockchain.getNetworkInfo(),
      this.feeLevels.load(blockchain as FeeEstimator),
    ]);
    this.blockHeight = blockHeight;
  }

  /** The next address that nobody has paid to; one that was used is better than none. */
  private findChange() {
    const change = this.account.addresses?.change ?? [];
    // An address without a `transfers` count is taken as unused too. The result is undefined only
    // for an empty list.
    return change.find(({ transfers }) => !transfers) ?? change.at(-1);
  }

  /**
   * A missing change address is reported as an error result, not thrown, so callers can treat it
   * like any other rate that did not work out. `changeId` is the last step of the change path, 7
   * for .../1/7.
   */
  compose(feeRate: string): ComposeResult {
    const change = this.findChange();
    if (!change) return { type: 'error', error: 'The account has no change address' };
    const { account, coinInfo, outputs, baseFee, baseRate, skipPermutation } = this;
    return composeTx({
      txType: account.type,
      utxos: this.utxos,
      outputs,
      height: this.blockHeight,
      feeRate,
      basePath: account.address_n,
      network: coinInfo.network,
      changeId: pathUtils.getHDPath(change.path).at(-1)!,
      changeAddress: change.address,
      dustThreshold: coinInfo.dustLimit,
      baseFee,
      baseRate,
      skipPermutation,
    });
  }

  /** @returns whether the payment can be made at all: in need at a lower fee than any of the levels */
  composeAllFeeLevels(): boolean {
    if (this.utxos.length === 0) return false;
    const { levels } = this.feeLevels;
    // The record is replaced as a whole, so results of an earlier run cannot linger under a label.
    // Levels with a rate of '0' are skipped and later show as disabled.
    this.composed = Object.fromEntries(
      levels
        .filter(({ feePerUnit }) => feePerUnit !== '0')
        .map(({ label, feePerUnit }) => [label, this.compose(feePerUnit)]),
    );
    if (Object.values(this.composed).some(({ type }) => type === 'final')) return true;

    const slowest = levels.at(-1);
    // The search needs a regular level to start from; when the last one is the custom level, no
    // lower rate is tried.
    if (!slowest || slowest.label === 'custom') return false;
    // Going down one whole unit at a time finds the highest whole rate below the slowest level
    // that still works. From 10 it tries 9, 8, 7 and so on, down to and including `minFee`.
    for (let rate = Number.parseInt(slowest.feePerUnit, 10) - 1; rate >= this.coinInfo.minFee; rate--) {
      const result = this.compose(String(rate));
      if (result.type === 'final') {
        this.feeLevels.updateCustomFee(String(rate));
        this.composed.custom = result;
        return true;
      }
    }
    return false;
  }

  composeCustomFee(feePerUnit: string): ComposeResult {
    const result = this.compose(feePerUnit);
    this.composed.custom = result;
    // The effective rate can exceed the requested one, because a remainder too small for change is
    // added to the fee. When composing fails, the requested rate is kept.
    this.feeLevels.updateCustomFee(result.type === 'final' ? result.feePerByte : feePerUnit);
    return result;
  }

  getFeeLevelList(): FeeLevelSummary[] {
    return this.feeLevels.levels.map(({ label: name, feePerUnit: feePerByte, blocks }) => {
      const result = this.composed[name];
      // Results are matched to levels by label; one that is absent or not final makes the level
      // disabled.
      if (result?.type !== 'final') return { name, fee: '0', disabled: true };
      const { fee, totalSpent: total } = result;
      return { name, fee, feePerByte, minutes: blocks * this.coinInfo.blocktime, total };
    });
  }

  dispose() {}
}
