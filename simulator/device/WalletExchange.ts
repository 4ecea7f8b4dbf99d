/*
 * Gets the wallet's seed within a running exchange: refuses a device without words, awaits
 * `unlock`, then settles the passphrase.
 */
import type { Conversation } from './conversation.ts';
import { Exchange } from './Exchange.ts';
import { askPassphrase } from './management/askPassphrase.ts';
import { unlock } from './management/pin.ts';

/** An exchange that opens the wallet for the methods that use its keys. */
export class WalletExchange extends Exchange implements Conversation {
  async seed(): Promise<Uint8Array> {
    const { stored, sessions } = this.device;
    if (!stored.words) this.fail('Failure_NotInitialized', 'Device not initialized');
    await unlock(this);
    // An empty passphrase kept by the session counts as known, so `??` asks only while it is
    // undefined; `sessions.seed` stores the answer.
    const passphrase = stored.passphrase_protection
      ? (sessions.passphrase ?? (await askPassphrase(this)))
      : '';
    return sessions.seed(stored.words!, passphrase);
  }
}
