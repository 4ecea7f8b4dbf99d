/*
 * Checks every message catalogue against the English texts. The first suite loads each catalogue,
 * parses each text with the ICU parser, flattens the nested elements into one list and compares
 * the names used there with those in the English text of the same id. Faults are gathered as
 * strings, so one run reports them all instead of stopping at the first. Ids that a catalogue
 * lacks pass that suite; the second one demands the full set, but only of locales marked complete.
 */
import {
  type MessageFormatElement,
  type PluralElement,
  parse,
  TYPE,
} from '@formatjs/icu-messageformat-parser';
import { describe, expect, test } from 'vitest';
import { english, type MessageId } from '../messages/english.ts';
import { isCompleteLocale } from './isCompleteLocale.ts';
import { LANGUAGE_TABLE } from './LANGUAGE_TABLE.ts';
import { translationChunkMap } from './translationChunkMap.ts';

/** What every caller of a message passes although its English text has no use for it. */
const CALLERS_VALUES: Partial<Record<MessageId, string[]>> = {
  TR_CONFIRM_ACTION_ON_YOUR: ['deviceLabel'],
};

/** An apostrophe there makes plain text of an argument or a tag. */
const QUOTE = /'[{}<]/;

/**
 * Lists each element ahead of those nested in it, so arguments inside a tag or a plural branch are
 * checked like those at the top level.
 */
const flatten = (elements: MessageFormatElement[]): MessageFormatElement[] =>
  elements.flatMap((element) => {
    if (element.type === TYPE.tag) return [element, ...flatten(element.children)];
    if (element.type !== TYPE.plural) return [element];
    // The plural itself stays in the list because its own name counts as used and its options are
    // examined later. The texts of all its branches follow it.
    return [element, ...Object.values(element.options).flatMap(({ value }) => flatten(value))];
  });

/**
 * Tags come back in angle brackets, so a tag `<a>` and an argument `{a}` can't be taken for each
 * other. A name is listed as often as it occurs.
 */
const getNames = (elements: MessageFormatElement[]) =>
  elements.flatMap((element) => {
    if (element.type === TYPE.literal) return [];
    if (element.type === TYPE.tag) return [`<${element.value}>`];
    if (element.type === TYPE.argument || element.type === TYPE.plural) return [element.value];
    // Select, date and number elements end here, and so does a "#" inside a plural. The test below
    // catches the error and reports it under the id of the text.
    throw new Error(`No message uses elements of type ${element.type}`);
  });

/** The forms that counts take. Spanish has one more, for whole millions, which may fall back to "other". */
const getMissingForms = ({ options }: PluralElement, locale: string) => {
  const rules = new Intl.PluralRules(locale);
  // Whole counts from 0 to 199 don't reach every form, so a fraction joins them: Czech uses "many"
  // for 1.5 and for none of the whole counts, while Russian uses "other" for 1.5 only.
  const forms = new Set([1.5, ...Array(200).keys()].map((count) => rules.select(count)));
  return [...forms].filter((form) => !(form in options));
};

/**
 * Gives the faults of one text, or an empty list. The first three checks return at once, as the
 * comparison below needs a known id and a text whose braces and tags really are syntax.
 */
const findFaults = (id: MessageId, text: string, locale: string) => {
  if (!(id in english)) return ['no such message'];
  if (text.trim() === '') return ['empty'];
  // This has to be tested on the raw text: the parser accepts such an apostrophe and silently
  // turns the argument into literal words.
  if (QUOTE.test(text)) return ['an apostrophe stands before a brace or a tag'];

  const elements = flatten(parse(text));
  const used = getNames(elements);
  // The English text is parsed anew for each catalogue, so an English text that doesn't parse
  // shows up as a fault in every catalogue that has its id.
  const passed = getNames(flatten(parse(english[id])));
  const known = [...passed, ...(CALLERS_VALUES[id] ?? [])];
  // The pseudo-locale leaves out tags and all that stands in them.
  const needed = locale === 'lol' ? [] : passed;
  // An extra name is a fault even if the locale is the pseudo-locale; only the check for dropped
  // names is lifted there. A name that the English text repeats, as in `{count} {count, plural,
  // ...}`, is reported once per occurrence when it is dropped.
  return [
    ...used.filter((name) => !known.includes(name)).map((name) => `nobody passes ${name}`),
    ...needed.filter((name) => !used.includes(name)).map((name) => `drops ${name}`),
    ...elements
      .flatMap((element) => (element.type === TYPE.plural ? getMissingForms(element, locale) : []))
      .map((form) => `lacks the plural form "${form}"`),
  ];
};

/**
 * English has no loader in the map and is added by hand, which puts its own texts through the same
 * checks. The slice turns "./cs.json" into "cs".
 */
const catalogues = [
  { locale: 'en', load: async () => english },
  ...Object.entries(translationChunkMap).map(([file, load]) => ({
    locale: file.slice('./'.length, -'.json'.length),
    load: load!,
  })),
];

describe.each(catalogues)('catalogue $locale', ({ locale, load }) => {
  test("every text parses, keeps its arguments and tags, and has its language's plurals", async () => {
    // A catalogue that fails to load rejects here, outside the try, and fails the whole test
    // rather than adding a fault.
    const faults = Object.entries(await load()).flatMap(([id, text]) => {
      try {
        return findFaults(id as MessageId, text, locale).map((fault) => `${id}: ${fault}`);
      } catch (error) {
        return [`${id}: ${error}`];
      }
    });
    // Comparing with an empty list makes the failure message print every fault with its id.
    expect(faults).toEqual([]);
  });
});

test.each(Object.keys(LANGUAGE_TABLE).filter(isCompleteLocale))(
  '%s is offered as complete, and has every text',
  async (locale) => {
    // A complete locale without a catalogue finds no entry, and the call on undefined fails the
    // test.
    const catalogue = await catalogues.find((entry) => entry.locale === locale)!.load();
    // Only the presence of each id is checked here; an empty text is caught by the suite above.
    expect(Object.keys(english).filter((id) => !(id in catalogue))).toEqual([]);
  },
);
