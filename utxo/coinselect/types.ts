/** One spendable output as the selection sees it. */
export interface CoinSelectInput {
  /** Account type, the same for every input of one request. */
  type: string;
  /** Position in the list that the caller handed over. */
  i: number;
  script: { length: number };
  value: string;
  own: boolean;
  coinbase: boolean;
  confirmations: number;
  /** The caller insists on spending it. */
  required?: boolean;
  weight?: number;
}

export interface CoinSelectOutput {
  /** Absent while it is the share of whatever remains. */
  value?: string;
  script: { length: number };
  weight?: number;
}

export interface CoinSelectOptions {
  txType: string;
  /** Outputs below this many base units are dust for the coin. */
  dustThreshold?: number;
  /** What the coin's transactions have beyond the fields of Bitcoin's. */
  extraBytes?: number;
  /** Fixed fee on top of the fee for the size. */
  baseFee?: number;
  /** The rate that `baseFee` has paid already: of it, the size is charged only the difference, or else the whole. */
  baseRate?: number;
  /** Makes the whole fee a multiple of `baseFee`. */
  floorBaseFee?: boolean;
  /** Surcharge for each output that is dust. */
  dustOutputFee?: number;
  /** Keeps the inputs in the order they are given. */
  skipPermutation?: boolean;
  /** Confirmations that own, other and coinbase outputs should have. */
  own?: number;
  other?: number;
  coinbase?: number;
}

export type CoinSelectSuccess = { inputs: CoinSelectInput[]; outputs: CoinSelectOutput[]; fee: number };
export type CoinSelectFailure = { inputs?: undefined; outputs?: undefined; fee: number };
export type CoinSelectResult = CoinSelectSuccess | CoinSelectFailure;

export type Algorithm = (
  inputs: CoinSelectInput[],
  outputs: CoinSelectOutput[],
  feeRate: number,
  options: CoinSelectOptions,
) => CoinSelectResult;
