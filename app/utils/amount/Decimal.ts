import { BigNumber } from 'bignumber.js';

/** Numbers that users type and servers send: what is none becomes NaN, where BigNumber itself would throw. */
export const Decimal = BigNumber.clone({ STRICT: false });
