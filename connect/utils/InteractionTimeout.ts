/*
 * Keeps at most one pending timer per instance. Starting with a time of a second or more cancels
 * the timer before it, and `stop` cancels without calling back.
 */
import { initLog } from './debug.ts';

const log = initLog('InteractionTimeout');

/** Ends what waits for a user who doesn't respond. */
export class InteractionTimeout {
  /** 0 waits for ever. */
  seconds: number;
  private timer?: ReturnType<typeof setTimeout>;

  constructor(seconds = 0) {
    this.seconds = seconds;
  }

  start(callback: () => void, seconds?: number) {
    // With `||`, a 0 given here also falls back to the instance's own time.
    const time = seconds || this.seconds;
    if (time < 1) return;
    this.stop();
    log.log(`starting interaction timeout for ${time} seconds`);
    this.timer = setTimeout(() => {
      log.log('interaction timed out');
      callback();
    }, time * 1000);
  }

  stop() {
    if (this.timer === undefined) return;
    log.log('clearing interaction timeout');
    clearTimeout(this.timer);
    this.timer = undefined;
  }
}
