/** A payment that another program has asked for through a coin's address scheme. */
export interface CoinProtocol {
  scheme: string;
  address: string;
  /** A decimal in the coin's own unit. */
  amount?: string;
}

export interface ProtocolState {
  sendForm: Partial<CoinProtocol> & { shouldFillSendForm?: boolean };
}
