import { type BrenikConnectClient, METHOD_NAMES, type Response } from '@orvel/connect';
import type { AppStore } from '../actions/Thunk.ts';
import type { PageHistory } from '../services/createPageHistory.ts';
import { FileSystemProvider } from '../services/labeling/FileSystemProvider.ts';
import { PriceService } from '../services/PriceService.ts';
import type { Services, ToastHost } from '../services/Services.ts';
import { SwapryAPI } from '../services/SwapryAPI.ts';
import type { AppState } from '../state/AppState.ts';
import { createAppStore } from '../store/createAppStore.ts';

// biome-ignore lint/suspicious/noExplicitAny: tests answer for any method
export type Answer = (params: any) => Response<any> | Promise<Response<any>>;

export interface Toast {
  entry: Parameters<ToastHost['show']>[0];
  options: Parameters<ToastHost['show']>[1];
}

export interface TestStoreOptions {
  state?: AppState;
  services?: Partial<Services>;
}

export const success = <Payload>(payload: Payload): Response<Payload> => ({ success: true, payload });
export const failure = (error: string): Response<never> => ({ success: false, payload: { error } });

const createHistory = (): PageHistory & { urls: string[] } => {
  // Starts with one entry, so the current location, which is the last one, always exists.
  const urls = ['/'];
  const listeners = new Set<(isStep: boolean) => void>();
  return {
    urls,
    get location() {
      // "/accounts#/btc" gives the pathname "/accounts" and the hash "#/btc"; without a hash it is
      // an empty string.
      const [pathname = '', hash] = urls.at(-1)!.split('#');
      return { pathname, hash: hash ? `#${hash}` : '' };
    },
    push: (url) => {
      urls.push(url);
      // As "go" does nothing, listeners never hear true from this history.
      for (const listener of listeners) listener(false);
    },
    go: () => {},
    guard: () => {},
    listen: (listener) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
};

/** The real store, with a core that answers as the test says, and records of what reaches the world. */
export const createTestStore = (
  answers: Record<string, Answer> = {},
  { state, services }: TestStoreOptions = {},
) => {
  const calls: { method: string; params: unknown }[] = [];
  const toasts: Toast[] = [];
  const dismissed: number[] = [];
  const files: { name: string; content: Blob }[] = [];
  const history = createHistory();

  const connect = new Proxy({} as BrenikConnectClient, {
    // The target is empty, so without this list a copy of the client by spread or Object.keys
    // would have no methods.
    ownKeys: () => [
      ...new Set([...METHOD_NAMES, 'on', 'off', 'uiResponse', 'cancel', ...Object.keys(answers)]),
    ],
    // Keys without an enumerable descriptor are skipped when copying. It has to be configurable
    // too, since a proxy may not report a fixed property that its target lacks.
    getOwnPropertyDescriptor: () => ({ enumerable: true, configurable: true }),
    get: (_, method: string) => async (params: unknown) => {
      // Recorded before the answer, so calls that fail are in the list as well.
      calls.push({ method, params });
      // A method without an answer doesn't throw: "cancel" resolves to a failure that says "cancel
      // has no answer".
      return answers[method]?.(params) ?? failure(`${method} has no answer`);
    },
  });

  const store: AppStore = createAppStore(
    {
      connect,
      history,
      // Nothing listens there.
      partner: new SwapryAPI('http://127.0.0.1:9'),
      prices: new PriceService(async () => undefined),
      createProvider: () => new FileSystemProvider({ fetch, openWindow: () => null }),
      toasts: {
        // push returns the new length, which serves as the id: 1 for the first toast, 2 for the
        // second.
        show: (entry, options) => toasts.push({ entry, options }),
        dismiss: (id) => dismissed.push(id),
      },
      saveFile: (name, content) => files.push({ name, content }),
      locale: 'en-US',
      // Rejects, so a test that needs a PDF has to bring its own renderer.
      renderPdf: () => Promise.reject(new Error('No PDF builder')),
      deliverFeedback: () => Promise.reject(new Error('No feedback server')),
      ...services,
    },
    state,
  );
  return { ...store, calls, toasts, dismissed, files, history };
};

export type TestStore = ReturnType<typeof createTestStore>;
