/** What the device can want from its person: a press, or one of these texts typed on its screen. */
export type Act = 'press' | 'pin' | 'passphrase' | 'word' | 'count';

/** What the screen shows beside its lines, for whoever plays the person. */
export interface Clues {
  matrix: string | null;
  reset_word: string | null;
  reset_word_pos: number | null;
  recovery_word_pos: number | null;
  recovery_fake_word: string | null;
  keys: Record<string, string> | null;
}

const noClues: Clues = {
  matrix: null,
  reset_word: null,
  reset_word_pos: null,
  recovery_word_pos: null,
  recovery_fake_word: null,
  keys: null,
};

export class Refusal extends Error {}

/** The screen and the one who looks at it. */
export class Person {
  lines: string[] | undefined;
  clues = noClues;
  /** What the device waits for right now. */
  waits: Act | null = null;
  /** The last question was answered with a press. */
  hasAgreed = false;
  #changed: () => void;
  #settle: { resolve(text: string): void; reject(error: Error): void } | undefined;

  constructor(changed: () => void) {
    this.#changed = changed;
  }

  show(lines: string[], clues: Partial<Clues> = {}): void {
    this.lines = lines;
    this.clues = { ...noClues, ...clues };
    this.#changed();
  }

  /** Back to the home screen; whoever waits gets the error. */
  dismiss(error: Error): void {
    this.lines = undefined;
    this.clues = noClues;
    this.#finish()?.reject(error);
    this.#changed();
  }

  /** Waits for this act; gives the typed text. */
  wait(act: Act): Promise<string> {
    const answer = new Promise<string>((resolve, reject) => {
      this.#settle = { resolve, reject };
    });
    this.waits = act;
    this.hasAgreed = false;
    this.#changed();
    return answer;
  }

  press(): void {
    if (this.waits !== 'press') throw new Error('the device waits for no press');
    this.hasAgreed = true;
    this.#finish()?.resolve('');
  }

  refuse(): void {
    if (!this.waits) throw new Error('the device asks nothing');
    this.#finish()?.reject(new Refusal());
  }

  type(text: string): void {
    if (!this.waits || this.waits === 'press') throw new Error('the device waits for no text');
    this.#finish()?.resolve(text);
  }

  #finish() {
    const settle = this.#settle;
    this.#settle = undefined;
    this.waits = null;
    return settle;
  }
}
