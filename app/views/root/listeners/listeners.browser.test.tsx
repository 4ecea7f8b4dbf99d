/*
 * Renders the listeners one at a time in a real browser and checks what they do to the page or the
 * store. The tests spy on the browser's own properties, raise window events or dispatch actions.
 * Results that need another render or a promise are polled for.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { DesktopApi } from '../../../services/DesktopApi.ts';
import { renderScreen } from '../../../testing/renderScreen.tsx';
import { SystemThemeAndLanguageListener } from './SystemThemeAndLanguageListener.tsx';
import { TorFetchSwitch } from './TorFetchSwitch.tsx';
import { WorkLock } from './WorkLock.tsx';
import { OnlineStatus } from './windowListeners.tsx';

// Without this, a faked fetch, onLine or languages would leak into the next test.
afterEach(() => void vi.restoreAllMocks());

test('requests go to onion addresses only while Tor runs', async () => {
  const ownFetch = vi.spyOn(window, 'fetch').mockResolvedValue(new Response());
  let tell = (_isRunning: boolean) => {};
  // This fake shell keeps the listener given to "on" and answers getStatus at once with true, so
  // it works only if the component listens before it asks.
  const desktop = { on: (_: string, hear: typeof tell) => (tell = hear), getStatus: () => tell(true) };
  await renderScreen(<TorFetchSwitch desktop={desktop as unknown as DesktopApi} />);
  // Returns a function, so that each poll sends a new request and reads the address that reached
  // the fetch beneath the replacement.
  const getTarget = (url: string) => async () => {
    await fetch(url);
    return ownFetch.mock.lastCall?.[0];
  };
  await expect.poll(getTarget('https://news.vexlon.example/posts')).toBe('http://news.vexlon.onion/posts');
  await expect.poll(getTarget('https://other.example/')).toBe('https://other.example/');
  tell(false);
  await expect.poll(getTarget('https://news.vexlon.example/posts')).toBe('https://news.vexlon.example/posts');
});

test('going offline is noticed', async () => {
  const { store } = await renderScreen(<OnlineStatus />);
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  dispatchEvent(new Event('offline'));
  // No polling is needed: dispatchEvent runs the listener before it returns.
  expect(store.getState().orvel.online).toBe(false);
});

test("the system's language is followed, while a chosen palette stays", async () => {
  const languages = vi.spyOn(navigator, 'languages', 'get').mockReturnValue(['cs-CZ', 'en-US']);
  const { store } = await renderScreen(<SystemThemeAndLanguageListener />, {
    orvel: { storageLoaded: true, settings: { theme: { variant: 'dark' }, autodetect: { theme: false } } },
  });
  await expect.poll(() => document.documentElement.lang).toBe('cs');
  languages.mockReturnValue(['fr-FR']);
  dispatchEvent(new Event('languagechange'));
  // French isn't taken over here: 'fr-FR' alone ends in English, where 'cs-CZ' gave 'cs'.
  await expect.poll(() => document.documentElement.lang).toBe('en');
  expect(store.getState().orvel.settings.theme.variant).toBe('dark');
});

test('the shell sees that an application is open, or a device at work', async () => {
  const { store } = await renderScreen(<WorkLock />);
  const isHeld = async () =>
    (await navigator.locks.query()).held!.some(({ name }) => name === 'unfinished-work');
  // The two kinds of lock are set and cleared in turn, so each has to hold the browser's lock by
  // itself.
  for (const type of ['@orvel/lock-router', '@orvel/lock-device'] as const) {
    for (const payload of [true, false]) {
      store.dispatch({ type, payload });
      await expect.poll(isHeld).toBe(payload);
    }
  }
});
