import { ManagedProcess, type ProcessStatus } from './ManagedProcess.ts';
import { probe } from './probe.ts';

const TOR_PORT = 9050;

export class TorProcess extends ManagedProcess {
  constructor() {
    super('tor', 'tor');
  }

  override start(): Promise<void> {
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
