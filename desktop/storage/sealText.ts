import { spawn } from 'node:child_process';
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { existsSync } from 'node:fs';
import { join } from 'node:path';

/** The system's store of user secrets; it may ask the user to unlock it. */
export interface Keyring {
  /** The secret with all these attributes, or nothing. */
  find(attributes: Record<string, string>): Promise<string | undefined>;
  save(attributes: Record<string, string>, secret: string): Promise<void>;
}

/** The user has left the keyring locked, or its question unanswered. */
export class Dismissal extends Error {}

const TIMEOUT = 120_000;
/** A keyring that has failed is left alone for so long: many texts may be waiting. */
const PAUSE = 10_000;

/** Without the session's own bus the tool would start an empty one, with a keyring that is nobody's. */
const hasSessionBus = () =>
  Boolean(process.env.DBUS_SESSION_BUS_ADDRESS) ||
  existsSync(join(process.env.XDG_RUNTIME_DIR || '/nonexistent', 'bus'));

const secretTool = (args: string[], input = '') =>
  new Promise<{ code: number | null; output: string; errors: string }>((resolve, reject) => {
    if (!hasSessionBus()) throw new Error('There is no session bus');
    const child = spawn('secret-tool', args, { timeout: TIMEOUT, env: { ...process.env, LC_ALL: 'C' } });
    let output = '';
    let errors = '';
    child.stdout.setEncoding('utf8').on('data', (text) => {
      output += text;
    });
    child.stderr.setEncoding('utf8').on('data', (text) => {
      errors += text;
    });
    child.stdin.on('error', () => {});
    child.stdin.end(input);
    child.on('error', reject);
    child.on('close', (code) => resolve({ code, output, errors }));
  });

export const systemKeyring: Keyring = {
  async find(attributes) {
    const wanted = Object.entries(attributes).flat();
    const { code, output, errors } = await secretTool(['lookup', ...wanted]);
    if (code === 0) return output;
    if (code === null) throw new Dismissal('The keyring does not answer');
    // The tool says nothing when there is no such secret, and why when there is no keyring.
    if (errors) throw new Error(errors);
    // Nor does it say that the user has left the keyring locked; a search finds the secret there, and asks nobody.
    if ((await secretTool(['search', ...wanted])).output) throw new Dismissal('The keyring is locked');
    return undefined;
  },
  async save(attributes, secret) {
    const args = ['store', '--label=Vexlon Orvel labels', ...Object.entries(attributes).flat()];
    const { code, errors } = await secretTool(args, secret);
    if (code === null || /locked|dismissed/i.test(errors)) throw new Dismissal(errors);
    if (code !== 0) throw new Error(errors);
  },
};

const APPLICATION = { application: typeof __DEMO__ === 'object' ? 'orvel-demo' : 'orvel' };
const CIPHER = 'aes-256-gcm';
const IV_LENGTH = 12;
const TAG_LENGTH = 16;

interface Key {
  id: string;
  bytes: Buffer;
}

const parseKey = (secret: string): Key => {
  const [id = '', hex = ''] = secret.trim().split('.');
  return { id, bytes: Buffer.from(hex, 'hex') };
};

export type SecretAnswer = { success: true; payload: string } | { success: false; error: string };

/**
 * Seals texts with a key that lives in the keyring. Each key has an id, which the sealed texts carry: a keyring that
 * seems empty gets another key beside the old one, and never in its place.
 */
export const createSealer = (keyring: Keyring) => {
  // Whatever the keyring answers holds for the run. A failure doesn't.
  let current: Promise<Key> | undefined;
  const found = new Map<string, Promise<Key | undefined>>();
  let lastAnswer: Promise<unknown> = Promise.resolve();
  let failure: { error: unknown; until: number } | undefined;

  /** One question after the other: a user who has dismissed one is asked no more. */
  const ask = <Answer>(question: () => Promise<Answer>): Promise<Answer> => {
    const answer = lastAnswer.then(async () => {
      if (failure && Date.now() < failure.until) throw failure.error;
      try {
        return await question();
      } catch (error) {
        const until = error instanceof Dismissal ? Number.POSITIVE_INFINITY : Date.now() + PAUSE;
        failure = { error, until };
        throw error;
      }
    });
    lastAnswer = answer.catch(() => {});
    return answer;
  };

  const findOrMakeKey = async (): Promise<Key> => {
    const secret = await ask(() => keyring.find(APPLICATION));
    if (secret) return parseKey(secret);
    const id = randomBytes(8).toString('hex');
    const bytes = randomBytes(32);
    await ask(() => keyring.save({ ...APPLICATION, id }, `${id}.${bytes.toString('hex')}`));
    return { id, bytes };
  };

  const getKey = (): Promise<Key> => {
    current ??= findOrMakeKey().catch((error) => {
      current = undefined;
      throw error;
    });
    return current;
  };

  const findKey = async (id: string): Promise<Key | undefined> => {
    const known = await current?.catch(() => undefined);
    if (known?.id === id) return known;
    const find = async () => {
      const secret = await ask(() => keyring.find({ ...APPLICATION, id }));
      return secret ? parseKey(secret) : undefined;
    };
    const key =
      found.get(id) ??
      find().catch((error) => {
        found.delete(id);
        throw error;
      });
    found.set(id, key);
    return key;
  };

  return {
    async seal(text: unknown): Promise<SecretAnswer> {
      if (typeof text !== 'string') return { success: false, error: 'Only a text can be sealed' };
      try {
        const { id, bytes } = await getKey();
        const iv = randomBytes(IV_LENGTH);
        const cipher = createCipheriv(CIPHER, bytes, iv);
        const sealed = Buffer.concat([iv, cipher.update(text, 'utf8'), cipher.final(), cipher.getAuthTag()]);
        return { success: true, payload: `${id}.${sealed.toString('base64')}` };
      } catch {
        return { success: false, error: 'not available' };
      }
    },

    async unseal(sealed: unknown): Promise<SecretAnswer> {
      const [id = '', content = ''] = typeof sealed === 'string' ? sealed.split('.') : [];
      let key: Key | undefined;
      try {
        key = await findKey(id);
      } catch {
        return { success: false, error: 'not available' };
      }
      try {
        const data = Buffer.from(content, 'base64');
        const decipher = createDecipheriv(CIPHER, key!.bytes, data.subarray(0, IV_LENGTH), {
          authTagLength: TAG_LENGTH,
        });
        decipher.setAuthTag(data.subarray(-TAG_LENGTH));
        const text = decipher.update(data.subarray(IV_LENGTH, -TAG_LENGTH));
        return { success: true, payload: Buffer.concat([text, decipher.final()]).toString('utf8') };
      } catch {
        return { success: false, error: 'This text was not sealed with a key of this keyring' };
      }
    },
  };
};
