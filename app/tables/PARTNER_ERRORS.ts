import type { MessageId } from '@orvel/content';

// What the partner's client gives in the place of an answer. Other errors are in the partner's own words.

export const NO_RESPONSE = 'No response from the server';
export const INVALID_RESPONSE = 'Invalid response from the server';
export const ERROR_RESPONSE = 'Error response from the server';

/** The same in the user's language. */
export const PARTNER_ERRORS = new Map<unknown, MessageId>([
  [NO_RESPONSE, 'TR_TRADE_NO_RESPONSE'],
  [INVALID_RESPONSE, 'TR_TRADE_INVALID_RESPONSE'],
  [ERROR_RESPONSE, 'TR_TRADE_ERROR_RESPONSE'],
]);
