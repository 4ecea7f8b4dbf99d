import { DEVICE, UI } from '../constants/index.ts';
import { DeviceMessage, UiMessage } from '../message/index.ts';
import type { AbstractMethod } from './AbstractMethod.ts';
import type { UiRequests } from './UiRequests.ts';

/**
 * Turns what the device asks during a call into questions to the host.
 * @param popup the host's questions are shown in a window that may have to be opened first
 */
export const listenToDevice = (method: AbstractMethod, ui: UiRequests, popup: boolean) => {
  const { device } = method;

  const ask = (request: string, answer: string, question: object = {}) =>
    method.ask(request, answer, { device: device.toMessageObject(), ...question });

  device.on(DEVICE.BUTTON, async (_device, request) => {
    const isSilent = request.code === 'ButtonRequest_Address' && !method.useUi;
    // Without popup the window is there, and the order of the events is kept.
    if (!isSilent && popup) await method.getPopupPromise().promise;
    const data = (request.code && method.getButtonRequestData?.(request.code)) || null;
    const payload = { ...request, device: device.toMessageObject() };
    ui.restartInteractionTimeout();
    method.postMessage(DeviceMessage(DEVICE.BUTTON, payload));
    method.postMessage(UiMessage(UI.REQUEST_BUTTON, { ...payload, data }));
    if (isSilent) method.postMessage(UiMessage(UI.ADDRESS_VALIDATION, data));
  });

  device.on(DEVICE.PIN, async (_device, type, answer) => {
    answer(null, await ask(UI.REQUEST_PIN, UI.RECEIVE_PIN, { type }));
  });

  device.on(DEVICE.WORD, async (_device, type, answer) => {
    answer(null, await ask(UI.REQUEST_WORD, UI.RECEIVE_WORD, { type }));
  });

  device.on(DEVICE.PASSPHRASE, async (_device, answer) => {
    if (method.useEmptyPassphrase) {
      answer({ passphrase: '' });
      return;
    }
    const { value, passphraseOnDevice, save } =
      (await ask(UI.REQUEST_PASSPHRASE, UI.RECEIVE_PASSPHRASE)) ?? {};
    // No passphrase is a refusal: the empty one would open another wallet.
    if (typeof value !== 'string' && !passphraseOnDevice) answer(null);
    else answer({ passphrase: (value ?? '').normalize('NFKD'), passphraseOnDevice, cache: save });
  });

  device.on(DEVICE.PASSPHRASE_ON_DEVICE, () => {
    const question = { device: device.toMessageObject() };
    method.postMessage(UiMessage(UI.REQUEST_PASSPHRASE_ON_DEVICE, question));
  });
};
