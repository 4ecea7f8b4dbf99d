/*
 * Holds a worker's settings and the lists of what it watches, and shapes the messages that it
 * posts. Accounts are kept twice: as a list, and as a map from each address to the owners it is
 * watched for, so that an address shared by several owners stays until the last one is removed.
 * Lists from outside are validated before they touch this state. Named subscriptions are a
 * separate set that neither addresses nor accounts change.
 */
import { CustomError } from '../CustomError.ts';
import {
  type LinkSettings,
  MESSAGES,
  RESPONSES,
  type SubscriptionAccount,
  UNSOLICITED,
  type WorkerMessage,
} from '../messages.ts';
import { removeEmpty } from './removeEmpty.ts';

/** An address that was subscribed on its own is watched for this. */
const NO_ACCOUNT = '';

/**
 * With an address list, the descriptor itself is not among the results; without one, the
 * descriptor is taken to be the single address.
 */
const getAccountAddresses = ({ descriptor, addresses }: SubscriptionAccount): string[] =>
  addresses
    ? [...addresses.change, ...addresses.used, ...addresses.unused].map(({ address }) => address)
    : [descriptor];

/** What both workers share: settings, answers, and who is watched. */
export class WorkerCommon {
  /**
   * Until setSettings is called the server list is empty, and a Connector that asks for a
   * connection fails with 'Endpoint not set'.
   */
  #settings: LinkSettings = { name: 'unknown', worker: 'unknown', server: [] };
  #accounts: SubscriptionAccount[] = [];
  /** Every watched address, with the accounts that it is watched for. */
  #addresses = new Map<string, Set<string>>();
  /**
   * A set of names, not a count: adding a name twice still takes only one removal.
   */
  #subscriptions = new Set<string>();
  debugPrefix = '[UnknownWorker]';

  constructor(readonly post: (message: WorkerMessage) => void) {}

  handshake(): void {
    this.post({ id: UNSOLICITED, type: MESSAGES.HANDSHAKE });
  }

  setSettings(settings: LinkSettings): void {
    this.#settings = settings;
    this.debugPrefix = `[Worker "${settings.name}"]:`;
  }

  getSettings(): LinkSettings {
    return this.#settings;
  }

  /**
   * Answers and reports go through removeEmpty; the handshake and errors are posted as they are.
   */
  response(message: WorkerMessage): void {
    this.post(removeEmpty(message));
  }

  /** Posts what no request asked for. */
  report(type: string, payload?: unknown): void {
    this.response({ id: UNSOLICITED, type, payload });
  }

  /**
   * The id goes back with the error, so that it can be matched to its request. An error without a
   * code gets 'veskar/unknown'.
   */
  errorHandler({ id, error }: { id?: number; error: unknown }): void {
    const { code, message } = error as { code?: string; message?: string };
    this.post({ id, type: RESPONSES.ERROR, payload: { code: code || 'veskar/unknown', message } });
  }

  /**
   * A first value of 'warn' or 'error' picks the console method and is not printed; any other
   * first value is part of the text, as in debug('Connecting to', url).
   */
  debug(...values: unknown[]): void {
    if (!this.#settings.debug) return;
    const [level, ...rest] = values;
    if (level === 'warn' || level === 'error') console[level](this.debugPrefix, ...rest);
    else console.log(this.debugPrefix, ...values);
  }

  validateAddresses(list: unknown): string[] {
    if (!Array.isArray(list)) throw new CustomError('invalid_param', '+addresses');
    return [...new Set(list.filter((address) => typeof address === 'string'))];
  }

  /**
   * Only a list that is no array throws. Entries without a text as descriptor are dropped
   * silently, and of several with the same descriptor the first one stays.
   */
  validateAccounts(list: unknown): SubscriptionAccount[] {
    if (!Array.isArray(list)) throw new CustomError('invalid_param', '+accounts');
    const known = new Set<string>();
    return list.filter((account) => {
      if (typeof account?.descriptor !== 'string' || known.has(account.descriptor)) return false;
      known.add(account.descriptor);
      return true;
    });
  }

  /**
   * True only when nobody watched the address before; otherwise the owner just joins the others.
   */
  #watch(address: string, owner: string): boolean {
    const owners = this.#addresses.get(address);
    if (owners) owners.add(owner);
    else this.#addresses.set(address, new Set([owner]));
    return !owners;
  }

  /** Gives the addresses that were not watched before. */
  addAddresses(list: unknown): string[] {
    // The filter also does the watching: an address that an account already holds is not returned,
    // but gains NO_ACCOUNT as an owner and so outlives that account's removal.
    return this.validateAddresses(list).filter((address) => this.#watch(address, NO_ACCOUNT));
  }

  getAddresses(): string[] {
    return [...this.#addresses.keys()];
  }

  /** Gives the addresses that remain. */
  removeAddresses(list: unknown): string[] {
    for (const address of this.validateAddresses(list)) this.#addresses.delete(address);
    return this.getAddresses();
  }

  /** An account that is there already is replaced. */
  addAccounts(list: unknown): SubscriptionAccount[] {
    const accounts = this.validateAccounts(list);
    const given = new Set(accounts.map(({ descriptor }) => descriptor));
    // A replaced account moves to the end of the list, along with the new ones.
    this.#accounts = [...this.#accounts.filter(({ descriptor }) => !given.has(descriptor)), ...accounts];
    // This goes over the earlier accounts too, which changes nothing for them, since owners are
    // sets.
    for (const account of this.#accounts) {
      for (const address of getAccountAddresses(account)) this.#watch(address, account.descriptor);
    }
    return accounts;
  }

  /** The account that holds an address. */
  getAccount(address: string): SubscriptionAccount | undefined {
    // When two accounts share an address, the one earlier in the list is found.
    return this.#accounts.find(
      (account) => account.descriptor === address || getAccountAddresses(account).includes(address),
    );
  }

  getAccounts(): SubscriptionAccount[] {
    return this.#accounts;
  }

  /** Stops watching the accounts' addresses, but for those that others need; gives the accounts that remain. */
  removeAccounts(list: unknown): SubscriptionAccount[] {
    const given = new Set(this.validateAccounts(list).map(({ descriptor }) => descriptor));
    this.#accounts = this.#accounts.filter(({ descriptor }) => !given.has(descriptor));
    // An address watched for accounts A and B keeps B when A goes, and is deleted once no owner is
    // left. Deleting from a Map while iterating over it is allowed.
    for (const [address, owners] of this.#addresses) {
      for (const owner of given) owners.delete(owner);
      if (owners.size === 0) this.#addresses.delete(address);
    }
    return this.#accounts;
  }

  addSubscription(name: string): void {
    this.#subscriptions.add(name);
  }

  getSubscription(name: string): boolean {
    return this.#subscriptions.has(name);
  }

  removeSubscription(name: string): void {
    this.#subscriptions.delete(name);
  }

  /**
   * Counts named subscriptions only: watched addresses or accounts alone give false.
   */
  hasSubscriptions(): boolean {
    return this.#subscriptions.size > 0;
  }

  clearSubscriptions(): void {
    this.#subscriptions.clear();
  }
}
