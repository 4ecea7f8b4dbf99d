import type { AccountAddresses, Utxo } from '@orvel/backends';
import type { ComposedTransaction, ComposeOutput, ComposeResult } from '@orvel/utxo';
import { type Blockchain, initBlockchain, isBackendSupported } from '../../backend/index.ts';
import { ERRORS, UI, ZCASH_SIGN_PARAMS } from '../../constants/index.ts';
import { type BitcoinCoinInfo, CoinInfo } from '../../data/index.ts';
import { type CallMessage, UiMessage } from '../../message/index.ts';
import { formatUtils, pathUtils, promiseUtils } from '../../utils/index.ts';
import { getFirmwareRange, validateParams } from '../../utils/validateParams.ts';
import { AbstractMethod } from '../AbstractMethod.ts';
import { Discovery } from './helpers/Discovery.ts';
import { ensureRunning } from './helpers/ensureRunning.ts';
import { selectAccount } from './helpers/selectAccount.ts';
import { broadcast } from './tx/broadcast.ts';
import { getSigningTime } from './tx/getSigningTime.ts';
import {
  getReferencedTransactions,
  inputToBrenik,
  outputToBrenik,
  type RequestedOutput,
  type SignedTransaction,
  type SigningOptions,
  type TxInputType,
  type TxOutputType,
  transformReferencedTransactions,
  validateHDOutput,
} from './tx/index.ts';
import { signOnDevice } from './tx/signOnDevice.ts';
import { TransactionComposer } from './tx/TransactionComposer.ts';

interface Payment {
  outputs: RequestedOutput[];
  /** Name, shortcut or label. */
  coin: string;
  /** Of every input; 0 or nothing for the usual one, which allows no replacement. */
  sequence?: number;
}

/** The user chooses account and fee, and the device signs. */
export interface SendParams extends Payment {
  /** Broadcast it. */
  push?: boolean;
}

/** The payment is only composed, once for each fee level. */
export interface PrecomposeParams extends Payment {
  account: {
    path: string | number[];
    addresses: Pick<AccountAddresses, 'change'> & Partial<AccountAddresses>;
    utxo: Utxo[];
  };
  /** In base units per byte. */
  feeLevels: { feePerUnit: string }[];
  /**
   * What a replacement has to pay in any case, above the fee by size. With the rate that this has paid already,
   * the size is charged only what a level is above it, as long as the whole is not below the level's rate.
   */
  baseFee?: number;
  baseRate?: number;
  floorBaseFee?: boolean;
  /** Keep inputs and outputs in their order. */
  skipPermutation?: boolean;
}

/** Hosts may name the fields of both; the ones with a value count. */
const isPrecomposed = (payload: PrecomposeParams | SendParams): payload is PrecomposeParams => {
  const { account, feeLevels } = payload as Partial<PrecomposeParams>;
  return account !== undefined || feeLevels !== undefined;
};

type Unfinished = Exclude<ComposeResult, { type: 'final' }>;

export type PrecomposedTransaction =
  | Unfinished
  | (Omit<Extract<ComposeResult, { type: 'final' }>, 'transaction'> & {
      transaction: {
        inputs: TxInputType[];
        outputs: TxOutputType[];
        /** For each output the place that it was asked for in; the change comes after all others. */
        outputsPermutation: number[];
      };
    });

const DEFAULT_SEQUENCE = 0xffffffff;
/** How long the user may read that an account can't pay. */
const INSUFFICIENT_FUNDS_PAUSE = 2000;

const getSigningOptions = (coinInfo: BitcoinCoinInfo): SigningOptions => {
  const branches = coinInfo.network.consensusBranchId;
  if (!branches) return { timestamp: getSigningTime(coinInfo) };
  const { overwintered, version, versionGroupId, branchId } = ZCASH_SIGN_PARAMS;
  const isZcash = coinInfo.shortcut === 'ZEC' || coinInfo.shortcut === 'TAZ';
  return {
    overwintered,
    version,
    version_group_id: versionGroupId,
    branch_id: isZcash ? branchId : branches[4],
  };
};

/** Of an account that was chosen before the list had them. */
const fetchAddresses = async (blockchain: Blockchain, { descriptor }: { descriptor: string }) =>
  (await blockchain.getAccountInfo({ descriptor, details: 'tokens' })).addresses;

/** Makes payments out of an account's unspent outputs. */
export class ComposeTransaction extends AbstractMethod<
  PrecomposeParams | SendParams,
  PrecomposedTransaction[] | SignedTransaction
> {
  private readonly payload: PrecomposeParams | SendParams;
  private readonly coinInfo: BitcoinCoinInfo;
  private readonly outputs: ComposeOutput[];
  private readonly sequence: number;
  /** Kept when the user chooses another account. */
  private discovery?: Discovery;

  constructor(message: CallMessage<PrecomposeParams | SendParams>) {
    super(message);
    this.requiredPermissions = ['read', 'write'];
    const { payload } = message;
    const isComposedOnly = isPrecomposed(payload);
    validateParams(payload, [
      { name: 'outputs', type: 'array', obligatory: true },
      { name: 'coin', type: 'string', obligatory: true },
      { name: 'account', type: 'object', obligatory: isComposedOnly },
      { name: 'feeLevels', type: 'array', obligatory: isComposedOnly },
      { name: 'baseFee', type: 'number' },
      { name: 'baseRate', type: 'number' },
      { name: 'floorBaseFee', type: 'boolean' },
      { name: 'sequence', type: 'number' },
      { name: 'skipPermutation', type: 'boolean' },
      { name: 'push', type: 'boolean' },
    ]);
    this.payload = payload;
    this.useDevice = !isComposedOnly;
    this.useUi = !isComposedOnly;

    const coinInfo = CoinInfo.getBitcoinNetwork(payload.coin);
    if (!coinInfo) throw ERRORS.TypedError('Method_UnknownCoin');
    isBackendSupported(coinInfo);
    this.coinInfo = coinInfo;
    this.firmwareRange = getFirmwareRange(this.name, coinInfo, this.firmwareRange);
    this.outputs = payload.outputs.map((output) => validateHDOutput(output, coinInfo));
    this.sequence = payload.sequence || DEFAULT_SEQUENCE;

    const total = this.outputs.reduce(
      (sum, output) => ('amount' in output ? sum + BigInt(output.amount) : sum),
      0n,
    );
    this.info = this.outputs.some(({ type }) => type === 'send-max')
      ? 'Send maximum amount'
      : `Send ${formatUtils.formatAmount(total.toString(), coinInfo)}`;
  }

  async run() {
    return isPrecomposed(this.payload) ? this.precompose(this.payload) : this.send();
  }

  override async finish(result: PrecomposedTransaction[] | SignedTransaction) {
    const isToBeSent = 'push' in this.payload && this.payload.push && 'serializedTx' in result;
    return isToBeSent ? broadcast(this, this.coinInfo, result) : result;
  }

  private toDevice({ inputs, outputs }: ComposedTransaction) {
    return {
      inputs: inputs.map((input) => inputToBrenik(input, this.sequence)),
      outputs: outputs.sorted.map(outputToBrenik),
    };
  }

  private async precompose(payload: PrecomposeParams): Promise<PrecomposedTransaction[]> {
    const { account, feeLevels, baseFee, baseRate, skipPermutation } = payload;
    const { coinInfo, outputs } = this;
    const address_n = pathUtils.validatePath(account.path);
    const composer = new TransactionComposer({
      account: {
        type: pathUtils.getAccountType(address_n),
        label: 'Account',
        descriptor: String(account.path),
        address_n,
        addresses: account.addresses,
      },
      utxo: account.utxo,
      coinInfo,
      outputs,
      baseFee,
      baseRate,
      skipPermutation,
    });
    // The caller names the rates: nobody has to wait for estimates.
    const blockchain = await initBlockchain(coinInfo, this.postMessage);
    ({ blockHeight: composer.blockHeight } = await blockchain.getNetworkInfo());

    const results: PrecomposedTransaction[] = [];
    for (const { feePerUnit } of feeLevels) {
      results.push(this.toPrecomposed(composer.composeCustomFee(feePerUnit)));
      // The search for inputs can take long, and so can posting them. Both share their thread with the page.
      await promiseUtils.yieldToPage();
    }
    return results;
  }

  private toPrecomposed(result: ComposeResult): PrecomposedTransaction {
    if (result.type !== 'final') return result;
    const { permutation: outputsPermutation } = result.transaction.outputs;
    return { ...result, transaction: { ...this.toDevice(result.transaction), outputsPermutation } };
  }

  private async send(): Promise<SignedTransaction> {
    const commands = this.device.getCommands();
    const blockchain = await initBlockchain(this.coinInfo, this.postMessage);
    this.discovery = new Discovery({ blockchain, commands });
    for (;;) {
      const chosen = await selectAccount(this, this.discovery, { details: 'tokens' });
      const account = {
        ...chosen,
        addresses: chosen.addresses ?? (await fetchAddresses(blockchain, chosen)),
      };
      const coinInfo = CoinInfo.fixCoinInfoNetwork(this.coinInfo, account.address_n);
      const utxo = await blockchain.getAccountUtxo(account.descriptor);
      const composer = new TransactionComposer({ account, utxo, coinInfo, outputs: this.outputs });
      await composer.init(blockchain);
      ensureRunning(commands);
      const transaction = await this.selectFee(composer);
      if (!this.discovery) {
        throw ERRORS.TypedError('Runtime', 'ComposeTransaction: selectFee response received after dispose');
      }
      if (!transaction) continue;

      const { inputs, outputs } = this.toDevice(transaction);
      const previous = await blockchain.getTransactions(getReferencedTransactions(inputs));
      const refTxs = transformReferencedTransactions(previous, coinInfo);
      const options = getSigningOptions(coinInfo);
      return signOnDevice(this, { commands, inputs, outputs, refTxs, options, coinInfo });
    }
  }

  /** Lets the user choose a fee; nothing when the payment is to be made from another account. */
  private async selectFee(composer: TransactionComposer): Promise<ComposedTransaction | undefined> {
    if (!composer.composeAllFeeLevels()) {
      this.postMessage(UiMessage(UI.INSUFFICIENT_FUNDS));
      await promiseUtils.resolveAfter(INSUFFICIENT_FUNDS_PAUSE);
      return undefined;
    }
    const ask = (question: string) => {
      const answer = this.createUiPromise(UI.RECEIVE_FEE, this.device);
      this.postMessage(
        UiMessage(question, { feeLevels: composer.getFeeLevelList(), coinInfo: composer.coinInfo }),
      );
      return answer.promise;
    };
    let { payload } = await ask(UI.SELECT_FEE);
    while (payload?.type === 'compose-custom') {
      composer.composeCustomFee(payload.value);
      ({ payload } = await ask(UI.UPDATE_CUSTOM_FEE));
    }
    if (payload?.type !== 'send') return undefined;
    const chosen = composer.composed[payload.value];
    if (chosen?.type !== 'final') {
      throw ERRORS.TypedError('Runtime', 'ComposeTransaction: Trying to sign unfinished tx');
    }
    return chosen.transaction;
  }

  override dispose() {
    this.discovery?.removeAllListeners();
    this.discovery?.stop();
    this.discovery = undefined;
  }
}
