/** Amounts are decimal texts of the smallest unit, everywhere. */

export interface ServerInfo {
  url: string;
  name: string;
  shortcut: string;
  testnet: boolean;
  version: string;
  decimals: number;
  blockHeight: number;
  blockHash: string;
}

/**
 * One address derived from an extended key. The three amounts read '0' when the indexer leaves
 * them out.
 */
export interface AccountAddress {
  address: string;
  path: string;
  /**
   * Decides between used and unused: above 0 is used, exactly 0 is unused. Without a readable
   * count, a receiving address lands in neither list.
   */
  transfers: number;
  balance: string;
  sent: string;
  received: string;
}

/**
 * Change addresses stay together whether used or not; only the receiving ones are split by their
 * transfers. Unless the request asks otherwise, change and unused hold just what a wallet can find
 * again within the gap.
 */
export interface AccountAddresses {
  change: AccountAddress[];
  used: AccountAddress[];
  unused: AccountAddress[];
}

export interface TokenInfo {
  type: string;
  name?: string;
  symbol?: string;
  address: string;
  balance?: string;
  decimals: number;
}

/**
 * For tokens, 'self' means that both ends belong to the account. The XRP Ledger gives 'unknown' to
 * whatever isn't a payment from or to the account, with amounts of '0' and no targets.
 */
export type TransactionType = 'sent' | 'recv' | 'self' | 'unknown';

export interface TransactionTarget {
  n: number;
  addresses?: string[];
  isAddress: boolean;
  amount?: string;
  coinbase?: string;
  isAccountTarget?: boolean;
}

export interface TokenTransfer {
  type: TransactionType;
  name?: string;
  symbol?: string;
  address: string;
  decimals: number;
  amount: string;
  from: string;
  to: string;
}

export interface EthereumSpecific {
  /** 1 done, 0 failed, -1 waiting. */
  status?: number;
  nonce?: number;
  gasLimit?: number;
  gasUsed?: number;
  gasPrice?: string;
  data?: string;
}

export interface AccountTransaction {
  type: TransactionType;
  /** The transaction moved nothing, and cost its fee all the same. Ethereum tells it by its status. */
  isFailed?: boolean;
  txid: string;
  /** Seconds; those of the XRP Ledger count from the year 2000. */
  blockTime?: number;
  blockHeight?: number;
  /**
   * For the XRP Ledger this repeats the transaction's own id.
   */
  blockHash?: string;
  lockTime?: number;
  amount: string;
  fee: string;
  /**
   * For an XRP payment, what arrived plus the fee, on the receiving side too: 1000000 and a fee of
   * 12 give 1000012.
   */
  totalSpent: string;
  targets: TransactionTarget[];
  tokens: TokenTransfer[];
  rbf?: boolean;
  ethereumSpecific?: EthereumSpecific;
  /**
   * XRP transactions have no inputs or outputs, so their lists are empty, with a size of 0 and
   * totals of '0'.
   */
  details: {
    vin: TallymoorTxEntry[];
    vout: TallymoorTxEntry[];
    size: number;
    /** Virtual bytes, of a transaction with witnesses. */
    vsize?: number;
    totalInput: string;
    totalOutput: string;
  };
}

export interface AccountInfo {
  descriptor: string;
  balance: string;
  /**
   * The balance with the unconfirmed change added, and never below '0'.
   */
  availableBalance: string;
  /**
   * True only when both transaction counts were read as 0 and nothing is available. An unreadable
   * count makes it false.
   */
  empty: boolean;
  tokens?: TokenInfo[];
  addresses?: AccountAddresses;
  history: {
    /** Confirmed transactions; -1 when the server can't tell. */
    total: number;
    tokens?: number;
    unconfirmed: number;
    transactions?: AccountTransaction[];
  };
  /**
   * Absent for an indexer's account that has neither a nonce nor a contract of its own.
   */
  misc?: { nonce?: string; erc20Contract?: TokenInfo; sequence?: number; reserve?: string };
  /** Pages count from 1. */
  page?: { index: number; size: number; total: number };
  marker?: unknown;
}

export interface Utxo {
  txid: string;
  vout: number;
  amount: string;
  /**
   * -1 when the indexer gives no readable height.
   */
  blockHeight: number;
  address: string;
  path: string;
  confirmations: number;
  coinbase?: boolean;
  /** Set by callers: this output must be spent. */
  required?: boolean;
}

// What the indexer sends.

export interface TallymoorServerInfo {
  name: string;
  shortcut: string;
  testnet: boolean;
  version: string;
  decimals: number;
  bestHeight: number;
  bestHash: string;
}

/**
 * One shape for two things. With the type 'XPUBAddress' it is a derived address, whose address
 * stands in `name`; otherwise it describes a token, found by its `contract`.
 */
export interface TallymoorToken {
  type: string;
  name?: string;
  path?: string;
  transfers?: number;
  balance?: string;
  totalSent?: string;
  totalReceived?: string;
  contract?: string;
  symbol?: string;
  decimals?: number;
}

export interface TallymoorTxEntry {
  n?: number;
  txid?: string;
  vout?: number;
  addresses?: string[];
  isAddress?: boolean;
  value?: string;
  /** The script. */
  hex?: string;
  coinbase?: string;
  sequence?: number;
}

export interface TallymoorTokenTransfer {
  from: string;
  to: string;
  token: string;
  name?: string;
  symbol?: string;
  decimals?: number;
  value: string;
}

export interface TallymoorTransaction {
  txid: string;
  vin?: TallymoorTxEntry[];
  vout?: TallymoorTxEntry[];
  value?: string;
  fees?: string;
  blockTime?: number;
  blockHeight?: number;
  blockHash?: string;
  lockTime?: number;
  hex?: string;
  tokenTransfers?: TallymoorTokenTransfer[];
  ethereumSpecific?: EthereumSpecific;
}

export interface TallymoorAccount {
  address: string;
  balance: string;
  /**
   * A signed change and not a total: '-500' on a balance of '2000' leaves 1500.
   */
  unconfirmedBalance?: string;
  txs: number;
  unconfirmedTxs: number;
  nonTokenTxs?: number;
  /**
   * The three page fields count only together; if one can't be read, the account has no page.
   */
  page?: number;
  itemsOnPage?: number;
  totalPages?: number;
  nonce?: string;
  erc20Contract?: Omit<TallymoorToken, 'type'> & { type?: string };
  tokens?: TallymoorToken[];
  transactions?: TallymoorTransaction[];
}

export interface TallymoorUtxo {
  txid: string;
  vout: number;
  value: string;
  height: number;
  address: string;
  path: string;
  confirmations: number;
  coinbase?: boolean;
}
