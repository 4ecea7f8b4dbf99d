import { APP_ORIGIN } from '../network/domains.ts';
import { ManagedProcess, type ProcessStatus } from './ManagedProcess.ts';
import { probe } from './probe.ts';

export const BRIDGE_PORT = 21325;

/** The transport daemon, which speaks to the devices. */
export class BridgeProcess extends ManagedProcess {
  /** The port is held by a daemon of another application, such as the demo's. */
  isRefused = false;

  constructor() {
    super('bridge', 'brenikd', { startupCooldown: 3, succession: 2 });
  }

  /** Starts it with the software device beside the real ones. */
  startDev(): Promise<void> {
    return this.start(['-e', '21324']);
  }

  async status(): Promise<ProcessStatus> {
    try {
      const { status, body } = await probe(BRIDGE_PORT, 'POST', { Origin: APP_ORIGIN });
      this.isRefused = status === 403;
      if (status === 200 && JSON.parse(body).version) return { service: true, process: true };
    } catch (error) {
      this.logger.debug(this.logTopic, `Status error: ${(error as Error).message}`);
    }
    return { service: false, process: this.process !== undefined };
  }
}
