/** A payment that another program has asked for through a coin's address scheme. */
export interface CoinProtocol {
  scheme: string;
  address: string;
  amount?: number;
}

export interface ProtocolState {
  sendForm: Partial<CoinProtocol> & { shouldFillSendForm?: boolean };
}
