import { setTimeout as wait } from 'node:timers/promises';
import { ManagedProcess, type ProcessStatus } from './ManagedProcess.ts';
import { probe } from './probe.ts';

const TOR_PORT = 9050;
/** How long Tor may take to open its port. */
const START_LIMIT = 15_000;
const POLL = 100;
/** A shell's exit code for a program that it can't find. */
const NOT_FOUND = 127;

export class TorProcess extends ManagedProcess {
  #isMissing = false;

  /** @param onCrash it has ended unasked, and is about to be started again */
  constructor(private readonly onCrash: () => void) {
    super('tor', 'tor');
  }

  override onExit(code: number | null): void {
    this.#isMissing = code === NOT_FOUND;
    super.onExit(code);
    if (!this.stopped) this.onCrash();
  }

  /** Waits until Tor answers, or is no longer wanted; gives the reason when it doesn't come. */
  async findFailure(isWanted: () => boolean): Promise<string | undefined> {
    for (const end = Date.now() + START_LIMIT; Date.now() < end; await wait(POLL)) {
      if (!isWanted() || (await this.status()).service) return undefined;
      if (this.#isMissing) return 'Tor is not installed.\nInstall the package "tor" and try again.';
    }
    return `Tor did not start.\nAnother program may be using port ${TOR_PORT}.`;
  }

  override start(): Promise<void> {
    this.#isMissing = false;
    return super.start(['-f', 'torrc']);
  }

  async status(): Promise<ProcessStatus> {
    try {
      // Its SOCKS port tells a web browser what it is.
      const { status, statusText } = await probe(TOR_PORT, 'GET');
      if (status === 501 && statusText.startsWith('Tor')) return { service: true, process: true };
    } catch {
      // Nothing listens there.
    }
    return { service: false, process: this.process !== undefined };
  }
}
