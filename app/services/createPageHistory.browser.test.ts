/*
 * Runs createPageHistory on an iframe, so that its pushes and steps leave the test's own page
 * alone.
 */
import { expect, test, vi } from 'vitest';
import { createPageHistory } from './createPageHistory.ts';

test('the history of a page tells of pushes and of steps back', async () => {
  const frame = document.createElement('iframe');
  frame.src = '/accounts';
  await new Promise((resolve) => {
    frame.onload = resolve;
    document.body.append(frame);
  });
  const history = createPageHistory(frame.contentWindow!);
  const listener = vi.fn();
  const stop = history.listen(listener);

  history.push('/accounts/send#/btc/0');
  expect(history.location).toEqual({ pathname: '/accounts/send', hash: '#/btc/0' });
  expect(listener).toHaveBeenLastCalledWith(false);

  history.go(-1);
  // The browser steps back asynchronously, so the listener has to be polled.
  await expect.poll(() => listener).toHaveBeenLastCalledWith(true);
  expect(history.location).toEqual({ pathname: '/accounts', hash: '' });

  stop();
  history.push('/settings');
  // One call for the first push and one for the step; the push after stop adds none.
  expect(listener).toHaveBeenCalledTimes(2);
  frame.remove();
});
