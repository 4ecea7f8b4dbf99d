import { mnemonicToSeedSync } from '@scure/bip39';
import type { Cheat, Conversation, DeviceMessage } from '../conversation.ts';
import { signingMethods } from './index.ts';

export const words =
  'abandon abandon abandon abandon abandon abandon abandon abandon abandon abandon abandon about';

export class Failure extends Error {
  constructor(
    public code: string,
    text: string,
  ) {
    super(text);
  }
}

type Answer = (asked: DeviceMessage) => DeviceMessage | Promise<DeviceMessage>;

interface Options {
  model?: 'ilvar' | 'sorn';
  firmware?: readonly [number, number, number];
  passphrase?: string;
  cheat?: Cheat;
  /** What the host says when the device asks. */
  answer?: Answer;
}

/** A device in memory: every question is confirmed and kept in `shown`. */
export const testDevice = ({
  model = 'sorn',
  firmware = [2, 5, 3],
  passphrase = '',
  cheat,
  answer,
}: Options = {}) => {
  const seed = mnemonicToSeedSync(words, passphrase);
  const shown: string[][] = [];
  let armed = cheat;
  const device: Conversation = {
    model,
    firmware,
    seed: async () => seed,
    confirm: async (...lines) => {
      shown.push(lines);
    },
    ask: async (type, message, ...expected) => {
      const reply = await answer!({ type, message });
      if (!expected.includes(reply.type))
        throw new Failure('Failure_UnexpectedMessage', 'Unexpected message');
      return reply;
    },
    takeCheat: () => {
      const taken = armed;
      armed = undefined;
      return taken;
    },
    fail: (code, text) => {
      throw new Failure(code, text);
    },
  };
  const call = async (type: string, message: DeviceMessage['message']) =>
    (await signingMethods[type]!(device, message)).message;
  return { device, call, shown };
};

/** A host that has its messages ready and sends one whenever the device asks; the last questions are kept. */
export const script = (...messages: DeviceMessage[]) => {
  const asked: DeviceMessage[] = [];
  const answer = (question: DeviceMessage): DeviceMessage => {
    asked.push(question);
    return messages.shift() ?? { type: 'nothing', message: {} };
  };
  return { asked, answer };
};

/** Levels of a path such as m/44'/1'/0'/0/0. */
export const path = (text: string): number[] =>
  text
    .split('/')
    .slice(1)
    .map((level) => Number.parseInt(level, 10) + (level.endsWith("'") ? 0x80000000 : 0));
