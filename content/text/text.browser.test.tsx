/*
 * Renders the text components in a real browser and compares the resulting HTML or plain text.
 * Most cases go through show, which puts the content inside an IntlProvider with a language and a
 * catalogue; the date library's test renders by itself because it changes the language afterwards.
 * Around every test, a spy on console.error turns anything reported there into a failure, even
 * when the visible text is right.
 */
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { render } from 'vitest-browser-react';
import {
  FormattedDate,
  FormattedDateWithBullet,
  FormattedNumber,
  IntlProvider,
  type Locale,
  type MessageCatalogue,
  type MessageId,
  Translation,
  useDateLocale,
  useTranslation,
} from '../index.ts';

/**
 * Without a language, the provider falls back to its default one, and without messages to the
 * English texts.
 */
const show = async (content: ReactNode, language?: Locale, messages?: MessageCatalogue) => {
  const { container } = await render(
    <IntlProvider language={language} messages={messages}>
      {content}
    </IntlProvider>,
  );
  return container;
};

beforeEach(() => {
  // The spy only records: the calls still reach the console, so a failing test shows what was
  // reported.
  vi.spyOn(console, 'error');
});

afterEach(() => {
  // React reports missing or doubled keys there, the message library what it can't format.
  expect(console.error).not.toHaveBeenCalled();
  // Has to follow the check, which needs the spy still in place. It also takes away the spy on
  // console.warn that the last test sets.
  vi.restoreAllMocks();
});

/**
 * A component, since the hook works only while one renders. Its four texts are a translated
 * plural, a message the Czech catalogue lacks, an id missing from the table, and no id at all.
 */
const Texts = () => {
  const { translationString } = useTranslation();
  return [
    translationString('TR_COUNT_WALLETS', { count: 3 }),
    translationString('TR_BACK'),
    translationString('TR_PAYMENT_METHOD_CASH' as MessageId),
    translationString(undefined),
  ].join('|');
};

/**
 * The hook returns undefined until the locale has loaded, which shows here as "loading".
 */
const Code = () => useDateLocale()?.code ?? 'loading';

/**
 * Any other message falls back to English under this catalogue, as "Back" does below. Czech takes
 * "few" for 2 to 4, so a count of 3 gives "3 peněženky".
 */
const czech: MessageCatalogue = {
  TR_CANCEL: 'Zrušit',
  TR_COUNT_WALLETS:
    '{count} {count, plural, one {peněženka} few {peněženky} many {peněženky} other {peněženek}}',
};

interface Case {
  name: string;
  content: ReactNode;
  expected: string;
  language?: Locale;
}

// The expected HTML shows the elements too: one span around the whole text, none around a nested
// message. In the case for "zh", the English text must also be formatted by English plural rules.
// Chinese has no form for "one", so its rules would give the plural with a count of 1 instead of
// "1 token".
test.each<Case>([
  { name: 'a plain text', content: <Translation id="TR_CANCEL" />, expected: '<span>Cancel</span>' },
  {
    name: 'one',
    content: <Translation id="TR_COUNT_WALLETS" values={{ count: 1 }} />,
    expected: '<span>1 wallet</span>',
  },
  {
    name: 'none',
    content: <Translation id="TR_COUNT_WALLETS" values={{ count: 0 }} />,
    expected: '<span>0 wallets</span>',
  },
  {
    name: 'a translation',
    content: <Translation id="TR_CANCEL" />,
    expected: '<span>Zrušit</span>',
    language: 'cs',
  },
  {
    name: 'its plurals',
    content: <Translation id="TR_COUNT_WALLETS" values={{ count: 3 }} />,
    expected: '<span>3 peněženky</span>',
    language: 'cs',
  },
  {
    name: 'English, with English plurals, where a translation is missing',
    content: <Translation id="TR_TOKENS_COUNT" values={{ count: 1 }} />,
    expected: '<span>1 token</span>',
    language: 'zh',
  },
  {
    name: 'a nested message without an element of its own',
    content: (
      <Translation id="RECIPIENT_FORMAT_DEPRECATED" values={{ TR_LEARN_MORE: { id: 'TR_LEARN_MORE' } }} />
    ),
    expected: '<span>Unsupported address format. Learn more</span>',
  },
  {
    name: 'what stands inside a tag',
    content: (
      <Translation
        id="TR_TROUBLESHOOTING_TIP_BRIDGE_STATUS_DESCRIPTION"
        values={{ a: (content) => <a href="#status">{content}</a> }}
      />
    ),
    expected: '<span>Visit <a href="#status">Vexlon Bridge status page</a></span>',
  },
  {
    name: 'comparison signs beside tags',
    content: (
      <Translation id="TR_TRANSACTIONS_SEARCH_TIP_6" values={{ strong: (content) => <b>{content}</b> }} />
    ),
    expected:
      '<span>Tip: You can use greater than (&gt;) and lesser than (&lt;) symbols on date searches. For example <b>&gt; 2020-12-01</b> will show all transactions on and after December 1st, 2020.</span>',
  },
  {
    name: 'an element that occurs twice',
    content: (
      <Translation
        id="TR_EXCHANGE_DEX_OFFER_FEE_INFO"
        values={{ symbol: <i>ETH</i>, approvalFee: 1, approvalFeeFiat: 2, swapFee: 3, swapFeeFiat: 4 }}
      />
    ),
    expected:
      '<span>The fees to perform this swap are estimated at <i>ETH</i> 1 (2) for approval (if required) and <i>ETH</i> 3 (4) for the swap.</span>',
  },
  {
    name: 'the id of a message that does not exist',
    // @ts-expect-error: such an id is a type error.
    content: <Translation id="TR_NOTHING" />,
    expected: 'Unknown translation id: TR_NOTHING',
  },
  {
    name: 'a text given for it',
    // @ts-expect-error: such an id is a type error.
    content: <Translation id="TR_NOTHING" defaultMessage="{count} left" values={{ count: 2 }} />,
    expected: '<span>2 left</span>',
  },
])('Translation shows $name', async ({ content, expected, language }) => {
  // Only Czech gets a catalogue. The other languages run without one.
  expect((await show(content, language, language === 'cs' ? czech : undefined)).innerHTML).toBe(expected);
});

test('useTranslation gives plain text', async () => {
  expect((await show(<Texts />, 'cs', czech)).textContent).toBe(
    '3 peněženky|Back|Unknown translation id: TR_PAYMENT_METHOD_CASH|Unknown translation id: ',
  );
});

// 9007199254740991 is the largest safe integer and is still formatted; one more comes out as the
// bare value and currency, unchanged. At the size of 4503599627370495.68, floats lie 0.5 apart, so
// a detour over one would end in .50: the .68 proves that the text itself is formatted.
test.each<Omit<Case, 'name'>>([
  { expected: '$1,234.50', content: <FormattedNumber value="1234.5" currency="usd" /> },
  { expected: '1.234,50 €', content: <FormattedNumber value="1234.5" currency="eur" />, language: 'de' },
  {
    expected: '$7',
    content: <FormattedNumber value={7} currency="usd" minimumFractionDigits={0} maximumFractionDigits={0} />,
  },
  { expected: '25.60%', content: <FormattedNumber value="0.256" style="percent" /> },
  {
    expected: '$9,007,199,254,740,991.00',
    content: <FormattedNumber value="9007199254740991" currency="usd" />,
  },
  { expected: '9007199254740992 usd', content: <FormattedNumber value="9007199254740992" currency="usd" /> },
  {
    expected: '$4,503,599,627,370,495.68',
    content: <FormattedNumber value="4503599627370495.68" currency="usd" />,
  },
])('the number $expected', async ({ content, expected, language }) => {
  // German puts a no-break space before the euro sign, which would look the same as the expected
  // text but not equal it.
  expect((await show(content, language)).textContent?.replaceAll('\u00A0', ' ')).toBe(expected);
});

/**
 * Months count from 0, so 11 is December. The date is made in local time and formatted in local
 * time, so 15:05 holds in every time zone.
 */
const moment = new Date(2020, 11, 4, 15, 5);

// A given field replaces the usual one (month "long"), and an undefined one removes it (day). Five
// past midnight has to read 00:05, not 24:05 or 12:05.
test.each<Omit<Case, 'name'>>([
  { expected: 'Dec 04, 2020, 15:05', content: <FormattedDate value={moment} date time /> },
  { expected: 'December 04, 2020', content: <FormattedDate value={moment.getTime()} date month="long" /> },
  { expected: 'Dec 2020', content: <FormattedDate value={moment} date day={undefined} /> },
  { expected: '00:05', content: <FormattedDate value={new Date(2020, 11, 4, 0, 5)} time /> },
  { expected: '04. 12. 2020', content: <FormattedDate value={moment} date />, language: 'cs' },
  {
    expected: 'Dec 04, 2020•15:05',
    content: <FormattedDateWithBullet value={moment} timeLightColor />,
  },
])('the date $expected', async ({ content, expected, language }) => {
  expect((await show(content, language)).textContent).toBe(expected);
});

test('the date library speaks the chosen language, or English where it lacks it', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  const { container, rerender } = await render(<IntlProvider language="zh">{<Code />}</IntlProvider>);
  // The locale loads asynchronously, so the text has to be polled.
  await expect.poll(() => container.textContent).toBe('zh-CN');
  expect(warn).not.toHaveBeenCalled();
  // The component stays mounted and keeps showing zh-CN until the next locale is there.
  await rerender(<IntlProvider language="jv">{<Code />}</IntlProvider>);
  await expect.poll(() => container.textContent).toBe('en-US');
  // The effect runs again only for a new language, not when the loaded locale renders, so there is
  // a single warning.
  expect(warn).toHaveBeenCalledOnce();
});
