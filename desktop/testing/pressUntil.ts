import { until } from './startDesktop.ts';
import type { Display } from './startDisplay.ts';

/** In milliseconds. A user who sees nothing happen does so, too. */
const PRESS_AGAIN_AFTER = 2000;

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
    if (Date.now() - pressedAt > PRESS_AGAIN_AFTER) {
      pressedAt = Date.now();
      display.xdotool('key', key);
    }
    return false;
  };
  await until(what, check, 30_000);
};
