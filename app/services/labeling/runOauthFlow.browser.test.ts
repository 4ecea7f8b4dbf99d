/*
 * Checks that, without a desktop shell, runOauthFlow passes over messages with a foreign origin or
 * another key.
 */
import { expect, test } from 'vitest';
import { runOauthFlow } from './runOauthFlow.ts';

test('in a plain browser only the receiver’s own message ends the sign-in', async () => {
  const host = { fetch, openWindow: () => ({ closed: false }) };
  const answer = runOauthFlow(new URL('https://drive.example/?state=s'), host, new AbortController().signal);
  // All three carry the right state, so only origin and key tell them apart; the valid one comes
  // last.
  for (const [origin, key, code] of [
    ['https://other.example', 'brenik-oauth', 'foreign'],
    [location.origin, 'other', 'unmarked'],
    [location.origin, 'brenik-oauth', 'a=b'],
  ])
    window.dispatchEvent(
      new MessageEvent('message', { origin, data: { key, hash: `#state=s&code=${code}` } }),
    );
  expect((await answer).get('code')).toBe('a=b');
});
