const CHARACTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';
/** Bytes from here on would make the first characters likelier. */
const LIMIT = 256 - (256 % CHARACTERS.length);

/** Letters and digits that nobody can guess. */
export const randomAlphanumeric = (length: number): string => {
  let text = '';
  while (text.length < length) {
    for (const byte of crypto.getRandomValues(new Uint8Array(length - text.length))) {
      if (byte < LIMIT) text += CHARACTERS[byte % CHARACTERS.length];
    }
  }
  return text;
};

export const randomId = (): string => randomAlphanumeric(10);
