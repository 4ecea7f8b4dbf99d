/*
 * Checks that foreign messages are cut down to the known fields, and that errors become plain text
 * before they travel.
 */
import { expect, test } from 'vitest';
import { ERRORS } from '../constants/index.ts';
import { parseMessage, ResponseMessage, TransportMessage, UiMessage } from './index.ts';

test('takes from a foreign message only fields of the expected types', () => {
  const raw = {
    type: 'iframe-call',
    id: '7',
    success: 'false',
    payload: { method: 'getFeatures' },
    other: 1,
  };
  // `id` and `success` are dropped for being texts, `other` for being unknown. `toEqual` overlooks
  // the `event` key, which is present but undefined.
  expect(parseMessage(raw)).toEqual({ type: 'iframe-call', payload: { method: 'getFeatures' } });
  expect(parseMessage({ id: 7, success: false })).toMatchObject({ id: 7, success: false });
});

test('errors travel as text, in a response with their code', () => {
  const error = ERRORS.TypedError('Method_Cancel', 'tx-cancelled');
  expect(ResponseMessage(3, false, { error }).payload).toEqual({
    error: 'tx-cancelled',
    code: 'Method_Cancel',
  });
  expect(ResponseMessage(3, false, { error: 'plain' }).payload).toEqual({ error: 'plain' });
  expect(ResponseMessage(3, false, { error: ERRORS.TypedError('Runtime') }).payload.error).toBe('Runtime');
  // None of these has a text or a code, so the last fallback applies.
  for (const error of ['', undefined, new Error()])
    expect(ResponseMessage(3, false, { error }).payload.error).toBe('Unknown error');
  // This is the typed error from above again, not the loop's. Outside of responses its code is
  // left behind.
  expect(TransportMessage('transport-error', { error }).payload).toEqual({ error: 'tx-cancelled' });
  expect(UiMessage('iframe-error', { error }).payload).toEqual({ error: 'tx-cancelled' });
});
