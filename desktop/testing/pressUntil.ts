import { until } from './startDesktop.ts';
import type { Display } from './startDisplay.ts';

/** In milliseconds, after which a user who sees nothing happen would press again. */
const TIMEOUT = 2000;

/** The browser drops a key that comes before its page is drawn, which takes a busy machine a while. */
export const pressUntil = async (
  display: Display,
  key: string,
  what: string,
  hasHappened: () => boolean,
): Promise<void> => {
  let pressedAt = 0;
  const check = () => {
    if (hasHappened()) return true;
    if (Date.now() - pressedAt > TIMEOUT) {
      pressedAt = Date.now();
      display.xdotool('key', key);
    }
    return false;
  };
  await until(what, check, 30_000);
};
