import { pbkdf2, randomBytes } from 'node:crypto';
import { promisify } from 'node:util';

/** The oldest session is forgotten when there are more. */
const LIMIT = 10;

interface Session {
  passphrase?: string;
  seed?: Promise<Buffer>;
}

/** The wallets that the host has opened since the device was plugged in, by session id. */
export class Sessions {
  #sessions = new Map<string, Session>();
  #current = '';

  constructor() {
    this.start();
  }

  /** The wallet of a known id is open again; any other id gives a new session. */
  start(id = ''): Buffer {
    const known = this.#sessions.get(id);
    this.#current = known ? id : randomBytes(32).toString('hex');
    this.#sessions.delete(this.#current);
    this.#sessions.set(this.#current, known ?? {});
    const [oldest] = this.#sessions.keys();
    if (this.#sessions.size > LIMIT) this.#sessions.delete(oldest!);
    return Buffer.from(this.#current, 'hex');
  }

  /** Forgets the current session. */
  end(): void {
    this.#sessions.delete(this.#current);
    this.start();
  }

  clear(): void {
    this.#sessions.clear();
    this.start();
  }

  get passphrase(): string | undefined {
    return this.#session.passphrase;
  }

  set passphrase(passphrase: string) {
    this.#session.passphrase = passphrase;
  }

  /** The seed of the words under this passphrase, which the session keeps. */
  seed(words: string, passphrase: string): Promise<Buffer> {
    const session = this.#session;
    if (!session.seed || session.passphrase !== passphrase) {
      session.passphrase = passphrase;
      session.seed = deriveSeed(words, passphrase);
    }
    return session.seed;
  }

  get #session(): Session {
    return this.#sessions.get(this.#current)!;
  }
}

const stretch = promisify(pbkdf2);

const deriveSeed = (words: string, passphrase: string) =>
  stretch(words.normalize('NFKD'), `mnemonic${passphrase.normalize('NFKD')}`, 2048, 64, 'sha512');
