/*
 * Checks, row by row, that an error keeps its code and ends up with the right message.
 */
import { expect, test } from 'vitest';
import { ERRORS } from './index.ts';

// TypedError falls back on an empty message as on a missing one, while Runtime stays empty because
// its default is.
test.each([
  [ERRORS.TypedError('Method_Cancel'), 'Method_Cancel', 'Cancelled'],
  [ERRORS.TypedError('Method_Cancel', 'tx-cancelled'), 'Method_Cancel', 'tx-cancelled'],
  [ERRORS.TypedError('Method_Cancel', ''), 'Method_Cancel', 'Cancelled'],
  [ERRORS.TypedError('Runtime', ''), 'Runtime', ''],
  [new ERRORS.BrenikError('Failure_PinInvalid', 'PIN invalid'), 'Failure_PinInvalid', 'PIN invalid'],
])('%s carries its code and its message', (error, code, message) => {
  expect(error).toBeInstanceOf(Error);
  expect({ code: error.code, message: error.message }).toEqual({ code, message });
});
