/*
 * Answers debug messages straight from the device's state or by acting as the person at its
 * buttons. Nothing here is awaited, so a reply can come while another exchange still waits for
 * that person.
 */
import type { DeviceMessage } from './conversation.ts';
import type { Device } from './Device.ts';
import { Failure } from './Failure.ts';

type DebugMethod = (device: Device, request: DeviceMessage['message']) => DeviceMessage;

/** Messages that are answered at once, whatever else is under way. */
export const debugMethods: Record<string, DebugMethod> = {
  DebugLinkGetState: ({ person, screen, stored }) => ({
    type: 'DebugLinkState',
    message: {
      ...Object.fromEntries(Object.entries(person.clues).filter(([, value]) => value !== null)),
      pin: stored.pin,
      mnemonic_secret: stored.words ? Buffer.from(stored.words) : undefined,
      passphrase_protection: stored.passphrase_protection,
      layout_lines: screen,
    },
  }),
  // A non-empty `input` wins over `yes_no`, and an explicit false is needed to refuse: with both
  // fields missing, the person presses.
  DebugLinkDecision: ({ person }, { yes_no, input }) => {
    try {
      if (input) person.type(input);
      else if (yes_no === false) person.refuse();
      else person.press();
    } catch (error) {
      return new Failure('Failure_ProcessError', (error as Error).message).toMessage();
    }
    return { type: 'Success', message: {} };
  },
};
