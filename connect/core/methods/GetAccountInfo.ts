/*
 * Looks up accounts at a coin's backend, for one item or a bundle. The constructor turns items
 * into requests and derives from them whether the user chooses and whether a device is needed,
 * which later steps rely on. With a choice, run goes through discover; otherwise it takes the
 * requests one after the other through getAccount, which gets a missing descriptor from the
 * device. Both ways end in askBackend. The flag set by dispose and the state of the device's
 * commands stop work that is still under way.
 */
import type { AccountInfoRequest, AccountInfo as BackendAccountInfo, Utxo } from '@orvel/backends';
import { initBlockchain, isBackendSupported } from '../../backend/index.ts';
import { ERRORS, UI } from '../../constants/index.ts';
import { type AnyCoinInfo, CoinInfo } from '../../data/index.ts';
import { type CallMessage, UiMessage } from '../../message/index.ts';
import { accountUtils, pathUtils } from '../../utils/index.ts';
import { type FirmwareRange, getFirmwareRange, validateParams } from '../../utils/validateParams.ts';
import { AbstractMethod } from '../AbstractMethod.ts';
import { type Bundle, readBundle } from '../readBundle.ts';
import { Discovery } from './helpers/Discovery.ts';
import { selectAccount } from './helpers/selectAccount.ts';

/** An account by its path, by its descriptor, or by the user's choice. */
export interface GetAccountInfoItem extends Partial<AccountInfoRequest> {
  /** Name, shortcut or label. */
  coin: string;
  path?: string;
  /** Where the user chooses: the type of account to show first. */
  defaultAccountType?: string;
  /** For later pages of a history, whose reader has the unspent outputs already. */
  skipUtxo?: boolean;
}

export interface AccountInfo extends BackendAccountInfo {
  path?: string;
  /** The extended public key in its plain form, when the device was asked for it. */
  legacyXpub?: string;
  /** Of bitcoin-like coins, when more than the basics are asked for. */
  utxo?: Utxo[];
}

interface Request extends GetAccountInfoItem {
  coinInfo: AnyCoinInfo;
  address_n?: number[];
}

const RULES: Parameters<typeof validateParams>[1] = [
  { name: 'coin', type: 'string', obligatory: true },
  { name: 'descriptor', type: 'string' },
  { name: 'path', type: 'string' },
  { name: 'details', type: 'string' },
  { name: 'tokens', type: 'string' },
  { name: 'page', type: 'number' },
  { name: 'pageSize', type: 'number' },
  { name: 'from', type: 'number' },
  { name: 'to', type: 'number' },
  { name: 'contractFilter', type: 'string' },
  { name: 'gap', type: 'number' },
  { name: 'marker', type: 'object' },
  { name: 'defaultAccountType', type: 'string' },
  { name: 'skipUtxo', type: 'boolean' },
];

const FIRST_FIRMWARE: FirmwareRange = { 1: { min: '1.0.0', max: '0' }, 2: { min: '2.0.0', max: '0' } };

/**
 * Replaces the five characters that have a meaning in markup by numeric references, so that a
 * descriptor from the host shows as text in the confirmation. A double quote, for example, has
 * code 34 and becomes the reference with that number.
 */
const escapeMarkup = (text: string) => text.replace(/[&<>"']/g, (char) => `&#${char.charCodeAt(0)};`);

/** Tells what a backend knows of accounts. */
export class GetAccountInfo extends AbstractMethod<
  Bundle<GetAccountInfoItem>,
  AccountInfo | (AccountInfo | null)[]
> {
  private readonly isBundle: boolean;
  private readonly params: Request[];
  private readonly isUsersChoice: boolean;
  private disposed = false;
  private discovery?: Discovery;

  constructor(message: CallMessage<Bundle<GetAccountInfoItem>>) {
    super(message);
    this.requiredPermissions = ['read'];
    this.info = 'Export account info';
    const { isBundle, items } = readBundle<GetAccountInfoItem>(message.payload);
    this.isBundle = isBundle;
    this.params = items.map((item) => this.prepare(item, items.length));
    this.isUsersChoice = this.params.some(({ path, descriptor }) => !path && !descriptor);
    // One item without a descriptor is enough to need the device for the whole call; when all have
    // one, the backend alone can answer.
    this.useDevice = this.params.some(({ descriptor }) => !descriptor);
    this.useUi = this.useDevice;
  }

  private prepare(item: GetAccountInfoItem, count: number): Request {
    validateParams(item, RULES);
    const coinInfo = CoinInfo.getCoinInfo(item.coin);
    if (!coinInfo) throw ERRORS.TypedError('Method_UnknownCoin');
    isBackendSupported(coinInfo);
    const address_n = item.path ? pathUtils.validatePath(item.path, 3) : undefined;
    if (!item.path && !item.descriptor) {
      // An empty text names no account, but it doesn't ask for the user's choice on the device either.
      const empty = (['path', 'descriptor'] as const).find((name) => item[name] === '');
      if (empty) throw ERRORS.invalidParameter(`Parameter "${empty}" is empty.`);
      // The user can choose an account only when the item stands alone, which is why run may take
      // the first request for it.
      if (count > 1) throw new Error('Discovery for multiple coins in not supported');
    }
    // Starts from the range that the item before has left, so the field carries the demands of the
    // whole bundle along.
    this.firmwareRange = getFirmwareRange(this.name, coinInfo, this.firmwareRange);
    return { ...item, coinInfo, address_n };
  }

  override async confirmation() {
    const [first] = this.params;
    if (this.isUsersChoice) {
      return this.confirm({
        view: 'export-account-info',
        label: `Export info for ${first!.coinInfo.label} account of your selection`,
        customConfirmButton: { label: 'Proceed to account selection', className: 'not-empty-css' },
      });
    }
    // Groups the accounts by coin, in the order in which coins first appear: Bitcoin, Litecoin,
    // Bitcoin is shown as both Bitcoin accounts, then the Litecoin one.
    const labels = [...new Set(this.params.map(({ coinInfo }) => coinInfo.label))];
    const accounts = labels.flatMap((label) =>
      this.params
        .filter(({ coinInfo }) => coinInfo.label === label)
        .map(({ descriptor, address_n, coinInfo }) => {
          // Without a descriptor there must be a path here, since an item with neither has made
          // this the user's choice above.
          const account = descriptor
            ? escapeMarkup(descriptor)
            : accountUtils.getAccountLabel(address_n!, coinInfo);
          return `<span>${label} ${account}</span>`;
        }),
    );
    return this.confirm({ view: 'export-account-info', label: `Export info for: ${accounts.join('')}` });
  }

  override async noBackupConfirmation() {
    return this.confirm({ view: 'no-backup' });
  }

  /** Without popup the host learns of each account that the firmware can't serve, to go on without it. */
  override async checkFirmwareRange(isUsingPopup: boolean) {
    if (this.params.length === 1 || isUsingPopup) return super.checkFirmwareRange(isUsingPopup);
    const problems: { index: number; exception: string; coin: string }[] = [];
    for (const [index, { coin, coinInfo }] of this.params.entries()) {
      // Begins afresh from the constant for each item, so that one coin's demands don't count
      // against another. If just the second of three items fails, the error lists a single problem
      // with index 1.
      this.firmwareRange = getFirmwareRange(this.name, coinInfo, FIRST_FIRMWARE);
      const exception = await super.checkFirmwareRange(false);
      if (exception) problems.push({ index, exception, coin });
    }
    if (!problems.length) return undefined;
    throw ERRORS.TypedError('Method_Discovery_BundleException', JSON.stringify(problems));
  }

  async run() {
    if (this.isUsersChoice) {
      const account = await this.discover(this.params[0]!);
      return this.isBundle ? [account] : account;
    }

    const results: (AccountInfo | null)[] = [];
    for (const [progress, request] of this.params.entries()) {
      let response: AccountInfo | null = null;
      let error: string | undefined;
      try {
        response = await this.getAccount(request);
      } catch (reason) {
        // A single request fails as a whole. In a bundle the failed item stays in the results as
        // null, so that positions match the request, and its error text goes out with the progress
        // message.
        if (!this.isBundle) throw reason;
        error = (reason as Error).message;
      }
      // The call has been answered already.
      if (this.isOver()) break;
      results.push(response);
      if (!this.isBundle) continue;
      const failure = response ? {} : { error };
      this.postMessage(UiMessage(UI.BUNDLE_PROGRESS, { progress, response, ...failure }));
    }
    return this.isBundle ? results : results[0]!;
  }

  /**
   * When descriptors suffice, no device takes part, and the flag alone decides.
   */
  private isOver() {
    return this.disposed || Boolean(this.useDevice && this.device.commands?.isDisposed());
  }

  private async getAccount(request: Request): Promise<AccountInfo> {
    const { coinInfo, address_n, path } = request;
    let { descriptor } = request;
    let legacyXpub: string | undefined;
    // A descriptor from the host wins over a path, and the device isn't asked then.
    if (!descriptor && address_n) {
      const found = await this.device.getCommands().getAccountDescriptor(coinInfo, address_n);
      descriptor = found?.descriptor;
      legacyXpub = found?.legacyXpub;
    }
    if (!descriptor) throw ERRORS.TypedError('Runtime', 'GetAccountInfo: descriptor not found');
    const account = await this.askBackend(request, descriptor);
    // The descriptor follows the backend's fields, so the result names the one that was asked for,
    // whatever the backend returned.
    return { ...(path && { path }), ...account, descriptor, ...(legacyXpub && { legacyXpub }) };
  }

  private async askBackend(request: Request, descriptor: string) {
    const { coinInfo, details, tokens, page, pageSize, from, to, contractFilter, gap, marker } = request;
    const blockchain = await initBlockchain(coinInfo, this.postMessage);
    // After a cancelled call, the server needn't learn the account's public key.
    if (this.isOver()) throw ERRORS.TypedError('Method_Cancel');
    const query = { descriptor, details, tokens, page, pageSize, from, to, contractFilter, gap, marker };
    const account = await blockchain.getAccountInfo(query);
    // With details "tokens" a bitcoin-like account gets its unspent outputs by a second request;
    // with "basic" or no details, or with skipUtxo, that request is saved.
    const hasUtxo = coinInfo.type === 'bitcoin' && details && details !== 'basic' && !request.skipUtxo;
    return { ...account, ...(hasUtxo && { utxo: await blockchain.getAccountUtxo(descriptor) }) };
  }

  private async discover(request: Request): Promise<AccountInfo> {
    const commands = this.device.getCommands();
    const blockchain = await initBlockchain(request.coinInfo, this.postMessage);
    // Kept in the field so that dispose can stop it while the user is still choosing.
    this.discovery = new Discovery({ blockchain, commands });
    const { defaultAccountType } = request;
    const { descriptor, address_n } = await selectAccount(this, this.discovery, { defaultAccountType });
    return { path: pathUtils.getSerializedPath(address_n), ...(await this.askBackend(request, descriptor)) };
  }

  override dispose() {
    // Set first, so that a run still waiting for an answer finds it at its next check and goes no
    // further.
    this.disposed = true;
    this.discovery?.removeAllListeners();
    this.discovery?.stop();
  }
}
