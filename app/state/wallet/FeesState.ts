export interface FeeLevel {
  label: 'low' | 'economy' | 'normal' | 'high';
  feePerUnit: string;
  /** Until the confirmation, about. */
  blocks: number;
  feeLimit?: string;
  feePerTx?: string;
}

/** A level as the user chose it in a form. */
export interface FormFeeLevel extends Omit<FeeLevel, 'label'> {
  label: FeeLevel['label'] | 'custom';
}

export interface NetworkFees {
  /** The backend's height at the estimate. */
  blockHeight: number;
  /** In minutes. */
  blockTime: number;
  minFee: number;
  maxFee: number;
  dustLimit?: number;
  levels: FeeLevel[];
}

/** By network symbol. */
export type FeesState = Record<string, NetworkFees>;
