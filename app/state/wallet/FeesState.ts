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

/** With the levels that a form offers: in the unit that it shows, and with "custom" last. */
export interface FormFeeInfo extends Omit<NetworkFees, 'levels'> {
  levels: FormFeeLevel[];
}

/** By network symbol. */
export type FeesState = Record<string, NetworkFees>;
