import { type startHost, waitFor } from './startHost.ts';

type Host = Awaited<ReturnType<typeof startHost>>;

/** Where on the keypad the digits of a PIN are at the moment. */
export const positions = (matrix: string, pin: string) =>
  [...pin].map((digit) => matrix.indexOf(digit) + 1).join('');

/** Types this PIN on the host whenever the device asks for one. */
export const typePin = ({ answer, device }: Host, pin: string) =>
  answer('ui-request_pin', 'ui-receive_pin', async () => positions((await device.state()).matrix!, pin));

/** Types a passphrase on the host whenever the device asks for one. */
export const typePassphrase = ({ answer }: Host, give: () => string) =>
  answer('ui-request_passphrase', 'ui-receive_passphrase', () => ({ value: give(), save: true }));

/**
 * Does on the device what it asks for: presses its button, or types a word of the seed.
 * @returns the words that it has shown, in their order
 */
export const handleDevice = ({ connect, device }: Host, seed: string[] = []) => {
  const shown: string[] = [];
  connect.on('ui-button', async ({ code }) => {
    if (code === 'ButtonRequest_FirmwareUpdate') return;
    const { waits, reset_word, recovery_word_pos } = await waitFor(async () => {
      const state = await device.state();
      return state.waits && state;
    });
    if (reset_word) shown.push(reset_word);
    if (waits === 'count') await device.control('type', String(seed.length));
    else if (waits === 'word') await device.control('type', seed[recovery_word_pos! - 1]);
    else await device.control('press');
  });
  return shown;
};

/** Enters the words of a seed on the host, in whatever way the device asks for them. */
export const typeWords = ({ answer, device }: Host, seed: string[]) =>
  answer('ui-request_word', 'ui-receive_word', async () => {
    const { recovery_fake_word, recovery_word_pos, keys } = await device.state();
    const word = recovery_fake_word ?? seed[recovery_word_pos! - 1]!;
    if (!keys) return word;
    // The list is in order: the word is under the last key whose first word doesn't come after it.
    const before = Object.entries(keys).filter(([, first]) => first <= word);
    return before.sort(([, a], [, b]) => (a < b ? 1 : -1))[0]![0];
  });
