import { english, type MessageCatalogue, type MessageId } from '../messages/english.ts';

/** An argument, plural or not, with the "#" that may stand before it. */
const ARGUMENT = /(#?)\{(\w+)(, plural,(?:[^{}]|\{[^{}]*\})*)?\}/g;
const FIRST_NUMBER = 22287;

const getText = (text: string, number: number) => {
  const found = [...text.matchAll(ARGUMENT)];
  const hasPlural = found.some(([, , , plural]) => plural);
  const segments = found.map(([, hash, name]) => (hasPlural ? `${name}={${name}}` : `${hash}{${name}}`));
  return `crwdns${number}:0${segments.join(`crwdnd${number}:0`)}crwdne${number}:0`;
};

/**
 * The catalogue of the translators' mode: markers with the number of the source text stand in place of the
 * words, so that a translation tool in the page finds each text and opens it for editing.
 */
export const pseudoLanguage: MessageCatalogue = Object.fromEntries(
  (Object.keys(english) as MessageId[])
    .sort()
    .map((id, index) => [id, getText(english[id], FIRST_NUMBER + 2 * index)]),
);
