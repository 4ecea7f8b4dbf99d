import { randomInt } from 'node:crypto';
import { wordlist } from '@scure/bip39/wordlists/english.js';
import type { Exchange } from '../Exchange.ts';

/** However short the seed, this many words are asked for, so that the host can't tell how many there are. */
const ASKED = 24;

/** Each word takes four keys: three from the full keypad, the last from its outer columns. */
const KEYPADS = ['789456123', '789456123', '789456123', '794613'];
const BACKSPACE = '\b';

/** The words in random order, with others among them that belong to no seed. */
export async function enterMixedWords(exchange: Exchange, count: number): Promise<string[]> {
  const words: string[] = [];
  const positions = Array.from({ length: ASKED }, (_, index) => (index < count ? index + 1 : 0));
  // No false word comes twice, so that whoever watches the screen sees each new request.
  const decoys = [...wordlist];
  while (positions.length > 0) {
    const [position] = positions.splice(randomInt(positions.length), 1);
    const decoy = position ? undefined : decoys.splice(randomInt(decoys.length), 1)[0];
    const line = decoy ? `Enter the word "${decoy}"` : `Enter word ${position} of your seed`;
    exchange.show(
      [line, 'on the computer'],
      decoy ? { recovery_fake_word: decoy } : { recovery_word_pos: position! },
    );
    const { message } = await exchange.ask('WordRequest', { type: 'WordRequestType_Plain' }, 'WordAck');
    if (decoy && message.word !== decoy) exchange.fail('Failure_ProcessError', 'Wrong word retyped');
    if (!wordlist.includes(message.word)) exchange.fail('Failure_DataError', 'Word not found in a wordlist');
    if (position) words[position - 1] = message.word;
  }
  return words;
}

/** The words in their order, each found by the places of its beginnings on a keypad that only the device labels. */
export async function spellWords(exchange: Exchange, count: number): Promise<string[]> {
  const words: string[] = [];
  while (words.length < count) words.push(await spellWord(exchange, words.length + 1));
  return words;
}

async function spellWord(exchange: Exchange, position: number): Promise<string> {
  /** The words that are left after each key. */
  const choices = [wordlist];
  while (choices.length <= KEYPADS.length) {
    const keypad = KEYPADS[choices.length - 1]!;
    const groups = divide(choices.at(-1)!, keypad);
    const keys = Object.fromEntries([...groups].map(([key, group]) => [key, group[0]!]));
    const labels = [...groups].map(([key, group]) => `${key}: ${group[0]}`);
    exchange.show([`Word ${position}`, ...labels], { recovery_word_pos: position, keys });
    const type = `WordRequestType_Matrix${keypad.length}`;
    const { message } = await exchange.ask('WordRequest', { type }, 'WordAck');
    const group = groups.get(message.word);
    if (group) choices.push(group);
    else if (message.word === BACKSPACE && choices.length > 1) choices.pop();
  }
  return choices.at(-1)![0]!;
}

/** Shares the words out among the keys, in list order and as evenly as they go. */
function divide(words: string[], keys: string): Map<string, string[]> {
  const groups = [...keys].map((key, index): [string, string[]] => {
    const [start, end] = [index, index + 1].map((part) => Math.ceil((part * words.length) / keys.length));
    return [key, words.slice(start, end)];
  });
  return new Map(groups.filter(([, group]) => group.length > 0));
}

export async function enterWordsOnDevice(exchange: Exchange): Promise<string[]> {
  const count = Number(
    await exchange.enter('count', 'ButtonRequest_MnemonicWordCount', ['How many words has your seed?']),
  );
  if (![12, 18, 24].includes(count)) exchange.fail('Failure_DataError', 'Invalid word count');
  const words: string[] = [];
  while (words.length < count) {
    const position = words.length + 1;
    const lines = [`Enter word ${position} of ${count}`];
    const word = await exchange.enter('word', 'ButtonRequest_MnemonicInput', lines, {
      recovery_word_pos: position,
    });
    // The device's own keyboard offers only words of the list; another text is asked for again.
    if (wordlist.includes(word)) words.push(word);
  }
  return words;
}
