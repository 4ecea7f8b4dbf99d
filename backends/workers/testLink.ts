import { onTestFinished, vi } from 'vitest';
import type { LinkSettings } from '../messages.ts';
import { Veskar } from '../Veskar.ts';

/** A link that ends with its test, and all that it has told. */
export const openLink = (settings: LinkSettings) => {
  const veskar = new Veskar(settings);
  onTestFinished(() => veskar.dispose());
  const heard: unknown[][] = [];
  for (const event of ['connected', 'disconnected', 'block', 'notification', 'fiatRates'] as const) {
    veskar.on(event, (...values: unknown[]) => heard.push([event, ...values]));
  }
  return { veskar, heard };
};

/** The machine may be busy. */
export const eventually = (check: () => void) => vi.waitFor(check, 10_000);

/** Workers that give their server little time, while their own start may take as long as ever on a busy machine. */
export const impatient = (startWorker: () => Worker) => (): Worker => {
  const worker = startWorker();
  const post = worker.postMessage.bind(worker);
  worker.postMessage = (message: { settings?: object }) =>
    post(message.settings ? { ...message, settings: { ...message.settings, timeout: 1500 } } : message);
  return worker;
};
