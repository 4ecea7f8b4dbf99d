import type { desktopApi } from '../desktopApi.ts';

type Api = Record<
  keyof typeof desktopApi.messages | keyof typeof desktopApi.requests | 'on' | 'once' | 'removeAllListeners',
  // biome-ignore lint/suspicious/noExplicitAny: tests also say what no caller should
  (...values: any[]) => any
>;

declare global {
  interface Window {
    desktopApi: Api;
    /** What a test's page noted. */
    notes: unknown[];
  }
}
