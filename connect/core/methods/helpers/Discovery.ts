import type { AccountAddresses } from '@orvel/backends';
import { EventEmitter } from 'eventemitter3';
import type { Blockchain } from '../../../backend/index.ts';
import { ERRORS } from '../../../constants/index.ts';
import type { AnyCoinInfo } from '../../../data/index.ts';
import type { AccountDescriptor, DeviceCommands } from '../../../device/index.ts';
import { accountUtils, formatUtils } from '../../../utils/index.ts';

interface AccountType {
  type: 'p2wpkh' | 'p2sh' | 'p2pkh';
  getPath(index: number): number[];
}

export interface DiscoveryAccount extends AccountDescriptor {
  type: AccountType['type'];
  label: string;
  /** These are there once the backend has answered. */
  empty?: boolean;
  /** In the coin's own unit. */
  balance?: string;
  addresses?: AccountAddresses;
}

/** From this index on, an account is shown only when it holds something. */
const FIRST_HIDDEN = 10;

/** The search of a type ends there even if the server calls every account used. */
const MAX_ACCOUNTS = 100;

const getTypes = (coinInfo: AnyCoinInfo): AccountType[] => {
  if (coinInfo.type !== 'bitcoin') {
    return [{ type: 'p2pkh', getPath: (index) => accountUtils.getAccountAddressN(coinInfo, index) }];
  }
  const create = (type: AccountType['type'], purpose: number): AccountType => ({
    type,
    getPath: (index) => accountUtils.getAccountAddressN(coinInfo, index, { purpose }),
  });
  return [
    ...(coinInfo.xPubMagicSegwitNative ? [create('p2wpkh', 84)] : []),
    ...(coinInfo.xPubMagicSegwit ? [create('p2sh', 49)] : []),
    create('p2pkh', 44),
  ];
};

/** Looks for a device's accounts of one coin: of each type, up to the first that was never used. */
export class Discovery extends EventEmitter<{ progress: [accounts: DiscoveryAccount[]]; complete: [] }> {
  readonly blockchain: Blockchain;
  readonly commands: DeviceCommands;
  readonly coinInfo: AnyCoinInfo;
  readonly types: AccountType[];
  accounts: DiscoveryAccount[] = [];
  index = 0;
  typeIndex = 0;
  interrupted = false;
  completed = false;
  /** What the device is asked for at the moment. */
  reading?: Promise<unknown>;
  /** Tells the current walk from one that was interrupted and still waits for an answer. */
  private walk?: symbol;

  constructor({ blockchain, commands }: { blockchain: Blockchain; commands: DeviceCommands }) {
    super();
    this.blockchain = blockchain;
    this.commands = commands;
    this.coinInfo = blockchain.coinInfo;
    this.types = getTypes(this.coinInfo);
  }

  /** Walks on from where it was stopped, until the end or the next stop. */
  async start(details?: string): Promise<void> {
    this.interrupted = false;
    const walk = Symbol('walk');
    this.walk = walk;
    while (!this.completed && this.walk === walk) await this.step(details, () => this.walk === walk);
  }

  stop() {
    this.interrupted = !this.completed;
    this.walk = undefined;
  }

  dispose() {
    this.accounts = [];
  }

  private async step(details: string | undefined, isCurrent: () => boolean) {
    const { type, getPath } = this.types[this.typeIndex]!;
    const isHidden = this.index >= FIRST_HIDDEN;
    const reading = this.commands.getAccountDescriptor(this.coinInfo, getPath(this.index));
    this.reading = reading;
    const found = await reading;
    if (!found) throw ERRORS.TypedError('Runtime', 'Discovery: descriptor not found');
    if (!isCurrent()) return;

    const account: DiscoveryAccount = { ...found, type, label: `Account #${this.index + 1}` };
    if (!isHidden) this.show(account);
    const { descriptor } = account;
    const info = await this.blockchain.getAccountInfo({ descriptor, ...(details && { details }) });
    if (!isCurrent()) return;

    const { empty, availableBalance, addresses } = info;
    if (!isHidden || !empty) {
      const balance = formatUtils.formatAmount(availableBalance, this.coinInfo);
      this.show({ ...account, empty, balance, addresses });
    }
    if (!empty && this.index + 1 < MAX_ACCOUNTS) {
      this.index++;
    } else if (this.typeIndex + 1 < this.types.length) {
      this.typeIndex++;
      this.index = 0;
    } else {
      this.completed = true;
      this.emit('complete');
    }
  }

  private show(account: DiscoveryAccount) {
    this.accounts = [...this.accounts.filter(({ descriptor }) => descriptor !== account.descriptor), account];
    this.emit('progress', this.accounts);
  }
}
