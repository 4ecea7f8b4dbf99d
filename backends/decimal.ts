import { BigNumber } from 'bignumber.js';

// A constructor of our own: what servers send may be no number at all, and that must not throw.
const Decimal = BigNumber.clone({ STRICT: false, DECIMAL_PLACES: 40 });

export const decimal = (value: unknown): BigNumber => new Decimal(value as string);
