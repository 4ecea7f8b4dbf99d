import { DEVICE, UI } from '../constants/index.ts';
import { DeviceMessage } from '../message/index.ts';
import type { Call } from './Call.ts';

/** Turns what the device asks during a call into questions to the host. */
export const listenToDevice = (call: Call) => {
  const { core, method } = call;
  const { device } = method;

  const ask = async (request: string, answer: string, payload: object) => {
    await call.openWindow();
    const wait = core.ui.createUiPromise(call, answer, device);
    call.post(request, { device: device.toMessageObject(), ...payload });
    return (await wait.promise).payload;
  };

  device.on(DEVICE.BUTTON, async (_device, request) => {
    const isSilent = request.code === 'ButtonRequest_Address' && !method.useUi;
    // Without popup the window is there, and the order of the events is kept.
    if (!isSilent && core.settings.popup) await call.openWindow();
    const data = (request.code && method.getButtonRequestData?.(request.code)) || null;
    const payload = { ...request, device: device.toMessageObject() };
    core.ui.restartInteractionTimeout();
    core.postMessage(DeviceMessage(DEVICE.BUTTON, payload));
    call.post(UI.REQUEST_BUTTON, { ...payload, data });
    if (isSilent) call.post(UI.ADDRESS_VALIDATION, data);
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
      (await ask(UI.REQUEST_PASSPHRASE, UI.RECEIVE_PASSPHRASE, {})) ?? {};
    // No passphrase is a refusal: the empty one would open another wallet.
    if (typeof value !== 'string' && !passphraseOnDevice) answer(null);
    else answer({ passphrase: (value ?? '').normalize('NFKD'), passphraseOnDevice, cache: save });
  });

  device.on(DEVICE.PASSPHRASE_ON_DEVICE, () => {
    call.post(UI.REQUEST_PASSPHRASE_ON_DEVICE, { device: device.toMessageObject() });
  });
};
