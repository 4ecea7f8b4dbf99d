import { CustomError } from '../../CustomError.ts';
import { decimal } from '../../decimal.ts';
import { need, readAmount, readHeight, readId, readRecord, readText } from '../../fields.ts';
import type { LedgerServerInfo } from '../../ripple/transformServerInfo.ts';
import type { LedgerTransaction } from '../../ripple/transformTransaction.ts';
import { ServerSocket } from '../ServerSocket.ts';

/** What an account has to keep, in drops. */
export interface Reserve {
  BASE: string;
  OWNER: string;
}

export interface LedgerClosed {
  ledger_index: number;
  ledger_hash: string;
  reserve_base: number;
  reserve_inc: number;
}

export interface StreamedTransaction {
  type: 'transaction';
  transaction: LedgerTransaction;
  meta?: LedgerTransaction['meta'];
  engine_result?: string;
  ledger_index?: number;
  validated?: boolean;
}

interface Streams {
  ledger: (ledger: LedgerClosed) => void;
  transaction: (message: StreamedTransaction) => void;
}

interface AccountData {
  Balance: string;
  Sequence: number;
  OwnerCount: number;
}

/** An error reply of the server, with the server's own name for it. */
export class LedgerError extends CustomError {
  constructor(
    readonly error: string,
    message?: string,
  ) {
    super('websocket_error_message', message || error);
  }
}

export const toDrops = (xrp: string | number): string => decimal(xrp).times(1_000_000).toFixed();

/** One connection to one server of the XRP Ledger. It always hears of new ledgers, for their reserves. */
export class LedgerSocket extends ServerSocket<Streams> {
  protected readonly pingTimeout = 180_000;
  /** What the server told about itself while it was connected. */
  info!: LedgerServerInfo;
  /** Whether the worker has set up subscriptions. */
  isWanted = () => false;

  protected getAddress = (url: string) => url.replace(/^http/, 'ws');

  protected isSubscribed(): boolean {
    return this.isWanted();
  }

  protected ping(): Promise<unknown> {
    return this.getServerInfo();
  }

  override async connect(): Promise<void> {
    await super.connect();
    await this.send('subscribe', { streams: ['ledger'] });
    this.info = await this.getServerInfo();
  }

  send<T>(command: string, params: object = {}): Promise<T> {
    return this.request((id) => ({ id, command, api_version: 1, ...params }));
  }

  protected onFrame(frame: Record<string, unknown>): void {
    const request = this.take(frame.id);
    if (request) {
      if (frame.status === 'success') request.resolve(frame.result);
      else request.reject(new LedgerError(String(frame.error), frame.error_message as string | undefined));
    } else if (frame.type === 'ledgerClosed') {
      this.emit('ledger', frame as unknown as LedgerClosed);
    } else if (frame.type === 'transaction') {
      this.emit('transaction', frame as unknown as StreamedTransaction);
    }
  }

  async getServerInfo(): Promise<LedgerServerInfo> {
    const info = need(readRecord(readRecord(await this.send('server_info'))?.info));
    const ledger = readRecord(info.validated_ledger);
    if (!ledger) throw new LedgerError('noNetwork', 'The server has no validated ledger yet');
    return {
      buildVersion: readText(info.build_version) ?? '',
      validatedLedger: {
        ledgerVersion: need(readHeight(ledger.seq)),
        hash: need(readId(ledger.hash)),
        reserveBaseXRP: String(ledger.reserve_base_xrp),
        reserveIncrementXRP: String(ledger.reserve_inc_xrp),
      },
    };
  }

  getAccount = (account: string, ledger: 'validated' | 'current') =>
    this.send<{ account_data: AccountData; queue_data?: { txn_count?: number } }>('account_info', {
      account,
      ledger_index: ledger,
      queue: ledger === 'current' || undefined,
    });

  getTransactions = (params: {
    account: string;
    ledger_index_min?: number;
    ledger_index_max?: number;
    limit: number;
    marker?: unknown;
  }) =>
    this.send<{
      transactions: { tx: LedgerTransaction; meta?: LedgerTransaction['meta'] }[];
      marker?: unknown;
      ledger_index_min?: number;
    }>('account_tx', params);

  getTransaction = (transaction: string) => this.send<LedgerTransaction>('tx', { transaction });

  /** Drops that a transaction costs in the ledger that is open now. */
  async getFee(): Promise<string> {
    const answer = readRecord(await this.send('fee'));
    return need(readAmount(readRecord(answer?.drops)?.open_ledger_fee));
  }

  /** What can't be applied at once shall be forgotten: kept, it would go out after its sender was told of a failure. */
  submit = (blob: string) =>
    this.send<{
      engine_result: string;
      engine_result_message: string;
      /** The server tries again later all the same. */
      kept?: boolean;
      tx_json: { hash: string };
    }>('submit', { tx_blob: blob, fail_hard: true });

  watch = (accounts: string[]) => this.send('subscribe', { accounts_proposed: accounts });
  unwatch = (accounts: string[]) => this.send('unsubscribe', { accounts_proposed: accounts });
}
