import { type MessageFormatElement, parse, TYPE } from '@formatjs/icu-messageformat-parser';
import { describe, expect, test } from 'vitest';
import { translationChunkMap } from '../languages/translationChunkMap.ts';
import { english, type MessageId } from './english.ts';

/** What every caller of a message passes although its English text has no use for it. */
const CALLERS_VALUES: Partial<Record<MessageId, string[]>> = {
  TR_CONFIRM_ACTION_ON_YOUR: ['deviceLabel'],
};

const getNames = (elements: MessageFormatElement[]): string[] =>
  elements.flatMap((element) => {
    switch (element.type) {
      case TYPE.literal:
        return [];
      case TYPE.argument:
        return [element.value];
      case TYPE.tag:
        return [`<${element.value}>`, ...getNames(element.children)];
      case TYPE.plural:
        return [element.value, ...Object.values(element.options).flatMap(({ value }) => getNames(value))];
      default:
        throw new Error(`No message uses elements of type ${element.type}`);
    }
  });

/** An apostrophe there makes plain text of an argument or a tag. */
const QUOTE = /'[{}<]/;

const ids = Object.keys(english) as MessageId[];

test('every English text parses, and no id stands in two files', () => {
  for (const id of ids) {
    expect(() => getNames(parse(english[id])), id).not.toThrow();
    expect(english[id]).not.toMatch(QUOTE);
  }

  const files = import.meta.glob<Record<string, object>>(
    ['./*.ts', './unshown/*.ts', '!./*.{test,bench}.ts', '!./{english,messageDescriptors}.ts'],
    { eager: true },
  );
  const keys = Object.values(files).flatMap((file) => Object.values(file).flatMap(Object.keys));
  expect(keys.filter((key, index) => keys.indexOf(key) !== index)).toEqual([]);
  expect(keys.sort()).toEqual([...ids].sort());
});

describe.each(Object.entries(translationChunkMap))('catalogue %s', (_, load) => {
  test('has texts for known ids only, with the arguments and tags that their callers pass', async () => {
    const faults = Object.entries(await load!()).flatMap(([id, text]) => {
      const original = english[id as MessageId];
      if (original === undefined) return [`${id}: no such message`];
      if (QUOTE.test(text)) return [`${id}: an apostrophe stands before a brace or a tag`];
      const known = [...getNames(parse(original)), ...(CALLERS_VALUES[id as MessageId] ?? [])];
      return getNames(parse(text))
        .filter((name) => !known.includes(name))
        .map((name) => `${id}: ${name}`);
    });
    expect(faults).toEqual([]);
  });
});
