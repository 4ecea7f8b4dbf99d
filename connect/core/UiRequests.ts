import { POPUP, UI } from '../constants/index.ts';
import type { Device } from '../device/index.ts';
import { type CoreEventMessage, type Payload, UiMessage } from '../message/index.ts';
import { type Deferred, deferred, InteractionTimeout } from '../utils/index.ts';
import type { UiPromise } from './AbstractMethod.ts';

interface Entry {
  wait: UiPromise;
  /** The call that asks. */
  owner: object;
}

/** What the calls have asked the host and not been answered yet. */
export class UiRequests {
  private popupPromise?: Deferred<unknown>;
  private entries: Entry[] = [];
  private readonly timeout: InteractionTimeout;

  constructor(
    private readonly post: (message: CoreEventMessage) => void,
    seconds: number,
    private readonly onTimeout: () => void,
  ) {
    this.timeout = new InteractionTimeout(seconds);
  }

  restartInteractionTimeout() {
    this.timeout.start(this.onTimeout);
  }

  getPopupPromise(requestWindow = true): Deferred<unknown> {
    if (requestWindow) {
      // The window may never come: a call must not hold its device for ever.
      this.restartInteractionTimeout();
      // Without popup the page answers this message before the next line.
      this.post(UiMessage(UI.REQUEST_UI_WINDOW));
    }
    this.popupPromise ??= deferred.create();
    return this.popupPromise;
  }

  /** The window is there. */
  openWindow() {
    this.getPopupPromise(false).resolve(undefined);
  }

  createUiPromise(owner: object, id: string, device?: Device): UiPromise {
    const wait: UiPromise = deferred.create(id, device);
    this.entries.push({ wait, owner });
    this.restartInteractionTimeout();
    return wait;
  }

  findUiPromise(id: string): UiPromise | undefined {
    return this.entries.find(({ wait }) => wait.id === id)?.wait;
  }

  removeUiPromise(wait: UiPromise) {
    this.entries = this.entries.filter((entry) => entry.wait !== wait);
  }

  /** Gives an answer to the first who has asked for its type; nobody may have. */
  answer(event: string, payload: Payload) {
    const wait = this.findUiPromise(event);
    if (!wait) return;
    this.removeUiPromise(wait);
    wait.resolve({ event, payload });
  }

  /** Ends the waits that concern an unplugged device, and tells whether there were any. */
  endForDevice(path: string): boolean {
    const concerned = this.entries.filter(({ wait }) => wait.device?.getDevicePath() === path);
    for (const { wait } of concerned) {
      this.removeUiPromise(wait);
      if (wait.id === 'device-disconnect') wait.resolve({ event: wait.id, payload: undefined });
    }
    return concerned.length > 0;
  }

  /** A call is over: only its own waits go with it. */
  endForCall(owner: object, isLast: boolean) {
    this.entries = this.entries.filter((entry) => entry.owner !== owner);
    if (!isLast) return;
    this.popupPromise = undefined;
    this.timeout.stop();
  }

  closeWindow() {
    if (this.popupPromise) this.post(UiMessage(POPUP.CANCEL_POPUP_REQUEST));
    this.post(UiMessage(UI.CLOSE_UI_WINDOW));
  }
}
