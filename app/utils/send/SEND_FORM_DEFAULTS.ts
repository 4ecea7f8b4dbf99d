/*
 * Holds the starting values of the send form and of the two kinds of output.
 */
import type { OpReturnOutput, PaymentOutput, SendFormValues } from '../../state/wallet/SendState.ts';

/**
 * These objects are shared by all who import them, so copy them, lists included, before changing
 * anything.
 */
export const SEND_FORM_DEFAULTS: SendFormValues = {
  outputs: [],
  feePerUnit: '',
  feeLimit: '',
  options: ['broadcast'],
  bitcoinLockTime: '',
  ethereumNonce: '',
  ethereumDataAscii: '',
  ethereumDataHex: '',
  rippleDestinationTag: '',
};

export const EMPTY_PAYMENT_OUTPUT: PaymentOutput = {
  type: 'payment',
  address: '',
  amount: '',
  fiat: '',
  currency: { value: 'usd', label: 'USD' },
  token: null,
};

export const EMPTY_OPRETURN_OUTPUT: OpReturnOutput = { type: 'opreturn', dataAscii: '', dataHex: '' };
