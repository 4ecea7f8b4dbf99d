import type { AccountAddresses, TallymoorTransaction } from '@orvel/backends';
import { initBlockchain, isBackendSupported } from '../../backend/index.ts';
import { ERRORS } from '../../constants/index.ts';
import { type BitcoinCoinInfo, CoinInfo } from '../../data/index.ts';
import type { DeviceCommands } from '../../device/index.ts';
import type { CallMessage } from '../../message/index.ts';
import { pathUtils } from '../../utils/index.ts';
import { getFirmwareRange, validateParams } from '../../utils/validateParams.ts';
import { AbstractMethod } from '../AbstractMethod.ts';
import { broadcast } from './tx/broadcast.ts';
import { getSigningTime } from './tx/getSigningTime.ts';
import {
  enhanceBrenikInputs,
  type FetchedTransaction,
  getOrigTransactions,
  getReferencedTransactions,
  type RefTransaction,
  type SignedTransaction,
  type SigningOptions,
  type TxInputType,
  type TxOutputType,
  transformOrigTransactions,
  transformReferencedTransactions,
  validateBrenikInputs,
  validateBrenikOutputs,
  validateReferencedTransactions,
} from './tx/index.ts';
import { signOnDevice } from './tx/signOnDevice.ts';

/**
 * Only coin, inputs and outputs are obligatory. knownTxs and account matter just while
 * transactions are being fetched, so they have no effect where refTxs is used.
 */
export interface SignTransactionParams {
  /** Name, shortcut or label. */
  coin: string;
  inputs: TxInputType[];
  outputs: TxOutputType[];
  /** The transactions that the device has to know; by default the backend is asked for them. */
  refTxs?: RefTransaction[];
  /** For these the backend isn't asked: it may not have them yet. */
  knownTxs?: KnownTransaction[];
  /** Tells which addresses of a replaced transaction belong to the account. */
  account?: { addresses?: AccountAddresses };
  locktime?: number;
  timestamp?: number;
  version?: number;
  expiry?: number;
  overwintered?: boolean;
  versionGroupId?: number;
  branchId?: number;
  decredStakingTicket?: boolean;
  /** Broadcast it. */
  push?: boolean;
}

/** As an indexer tells it. */
type KnownTransaction = Pick<TallymoorTransaction, 'txid' | 'hex' | 'vin' | 'vout'>;

/** Has the device sign a transaction that the host has composed. */
export class SignTransaction extends AbstractMethod<SignTransactionParams, SignedTransaction> {
  /**
   * The constructor fills these fields and run works from them, not from the payload. An undefined
   * refTxs is the sign that run has to fetch the transactions itself.
   */
  private readonly inputs: TxInputType[];
  private readonly outputs: TxOutputType[];
  private readonly refTxs?: RefTransaction[];
  private readonly knownTxs: KnownTransaction[];
  private readonly addresses?: AccountAddresses;
  private readonly options: SigningOptions;
  private readonly coinInfo: BitcoinCoinInfo;
  private readonly push: boolean;

  constructor(message: CallMessage<SignTransactionParams>) {
    super(message);
    this.requiredPermissions = ['read', 'write'];
    const { payload } = message;
    validateParams(payload, [
      { name: 'coin', type: 'string', obligatory: true },
      { name: 'inputs', type: 'array', obligatory: true },
      { name: 'outputs', type: 'array', obligatory: true },
      { name: 'refTxs', type: 'array', allowEmpty: true },
      { name: 'knownTxs', type: 'array', allowEmpty: true },
      { name: 'account', type: 'object' },
      { name: 'locktime', type: 'number' },
      { name: 'timestamp', type: 'number' },
      { name: 'version', type: 'number' },
      { name: 'expiry', type: 'number' },
      { name: 'overwintered', type: 'boolean' },
      { name: 'versionGroupId', type: 'number' },
      { name: 'branchId', type: 'number' },
      { name: 'decredStakingTicket', type: 'boolean' },
      { name: 'push', type: 'boolean' },
    ]);
    const coinInfo = CoinInfo.getBitcoinNetwork(payload.coin);
    if (!coinInfo) throw ERRORS.TypedError('Method_UnknownCoin');
    this.coinInfo = coinInfo;
    this.firmwareRange = getFirmwareRange(this.name, coinInfo, this.firmwareRange);
    this.info = pathUtils.getLabel('Sign #NETWORK transaction', coinInfo);

    // The order matters: inputs and outputs are checked against the coin, and the referenced
    // transactions against the inputs and outputs that came out of that.
    this.inputs = validateBrenikInputs(payload.inputs, coinInfo);
    this.outputs = validateBrenikOutputs(payload.outputs, coinInfo);
    this.refTxs = validateReferencedTransactions(payload.refTxs, this.inputs, this.outputs);
    this.knownTxs = payload.knownTxs ?? [];
    // Needs both this.outputs and this.coinInfo, so it can't move further up.
    this.checkDust();
    this.addresses = payload.account?.addresses;
    this.push = payload.push ?? false;
    this.options = {
      lock_time: payload.locktime,
      timestamp: payload.timestamp ?? getSigningTime(coinInfo),
      version: payload.version,
      expiry: payload.expiry,
      overwintered: payload.overwintered,
      version_group_id: payload.versionGroupId,
      branch_id: payload.branchId,
      decred_staking_ticket: payload.decredStakingTicket,
    };
  }

  /**
   * Refuses a payment whose outputs together don't exceed the coin's dust limit. With a limit of
   * 546, amounts of 300 and 200 give 500 and fail, and so does 546 itself; 100 and 600 give 700
   * and pass, as single outputs aren't looked at.
   */
  private checkDust() {
    // Outputs without an amount and those that carry data don't count. BigInt keeps the sum exact
    // beyond the range of a number.
    const amounts = this.outputs.flatMap(({ amount, op_return_data }) =>
      amount !== undefined && op_return_data === undefined ? [BigInt(amount)] : [],
    );
    const total = amounts.reduce((sum, amount) => sum + amount, 0n);
    // Without the length check, a transaction that has no countable output would fail with a total
    // of 0.
    if (amounts.length && total <= BigInt(this.coinInfo.dustLimit)) {
      throw ERRORS.invalidParameter('Total amount is below dust limit.');
    }
  }

  async run() {
    const { inputs, outputs, options, coinInfo, push } = this;
    // Nobody should confirm a payment that then can't be sent.
    if (push) isBackendSupported(coinInfo);
    const commands = this.device.getCommands();
    // An empty list counts as given too: only undefined leads to a fetch.
    const refTxs = this.refTxs ?? (await this.fetchRefTxs(commands));
    // The result of the call isn't used: it works on the inputs themselves. It needs the
    // referenced transactions and has to come before signing.
    enhanceBrenikInputs(inputs, refTxs);
    return signOnDevice(this, { commands, inputs, outputs, refTxs, options, coinInfo });
  }

  override async finish(signed: SignedTransaction) {
    // Without push the signed transaction goes back unchanged; with it, the host gets what
    // broadcast returns.
    return this.push ? broadcast(this, this.coinInfo, signed) : signed;
  }

  /**
   * Collects what the device has to know in up to two rounds: first the transactions that the
   * inputs spend, then, if this transaction replaces others, those originals. The second round
   * also needs the account's addresses, so it is skipped where it can be.
   */
  private async fetchRefTxs(commands: DeviceCommands): Promise<RefTransaction[]> {
    const { inputs, outputs, coinInfo, device } = this;
    isBackendSupported(coinInfo);
    const blockchain = await initBlockchain(coinInfo, this.postMessage);
    // Gets transactions by id, taking from the host's own those it has given. For ids a and b with
    // b known, only a is asked for and the result is a, then b: fetched ones come first, whatever
    // the order of the ids. If all are known, the backend isn't asked for transactions.
    const getTransactions = async (txids: string[]): Promise<FetchedTransaction[]> => {
      const known = this.knownTxs.filter(({ txid }) => txids.includes(txid));
      const unknown = txids.filter((txid) => !known.some((tx) => tx.txid === txid));
      const fetched = unknown.length ? await blockchain.getTransactions(unknown) : [];
      // The host's transactions are wrapped like fetched ones, so that the transforms below can
      // treat both alike.
      return [...fetched, ...known.map((tx) => ({ type: 'tallymoor', tx }))];
    };
    const spent = await getTransactions(getReferencedTransactions(inputs));
    const previous = transformReferencedTransactions(spent, coinInfo);

    const replaced = getOrigTransactions(inputs, outputs);
    // A device that can't replace transactions gets just the spent ones, even if originals are
    // named.
    if (!replaced.length || device.unavailableCapabilities.replaceTransaction) return previous;
    const originals = await getTransactions(replaced);
    // Addresses from the host save a question to the device and one to the backend.
    const addresses = this.addresses ?? (await this.fetchAddresses(commands));
    return [...previous, ...transformOrigTransactions(originals, coinInfo, addresses)];
  }

  /**
   * Finds the account's addresses through its descriptor: the device gives the descriptor, the
   * backend the addresses. It relies on the first input having a path and standing for the whole
   * account.
   */
  private async fetchAddresses(commands: DeviceCommands) {
    const { coinInfo } = this;
    // The first three parts name the account: of 84', 0', 0', 1, 5 the parts 84', 0', 0' are left.
    const account = this.inputs[0]!.address_n.slice(0, 3);
    const found = await commands.getAccountDescriptor(coinInfo, account);
    const blockchain = await initBlockchain(coinInfo, this.postMessage);
    return (await blockchain.getAccountInfo({ descriptor: found!.descriptor, details: 'tokens' })).addresses;
  }
}
