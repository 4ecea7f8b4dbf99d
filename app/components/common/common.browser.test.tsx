/*
 * Tests shared components and helpers in a real browser, where computed styles, focus, pointer and
 * clipboard can be checked. `renderScreen` mounts an element, with some state where the test needs
 * it, and gives back queries and the store, so that a test can change the state from outside or
 * read what a click did to it. Results that arrive later are polled for.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { setDiscreetMode } from '../../actions/wallet/walletSettingsActions.ts';
import { useDebounce } from '../../hooks/useDebounce.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { copyToClipboard } from '../../utils/env/copyToClipboard.ts';
import { OpenGuideFromTooltip } from '../guide/OpenGuideFromTooltip.tsx';
import { DropZone } from './DropZone.tsx';
import { FormattedCryptoAmount } from './FormattedCryptoAmount.tsx';
import { InputError } from './InputError.tsx';
import { QuestionTooltip } from './QuestionTooltip.tsx';
import { ExternalLink } from './TorAwareLink.tsx';

test('discreet mode blurs an amount until the pointer is over it', async () => {
  const { store, getByText } = await renderScreen(
    <div style={{ padding: 200 }}>
      <FormattedCryptoAmount value="0.5" symbol="btc" />{' '}
      <FormattedCryptoAmount value="7" disableHiddenPlaceholder />
      <span style={{ fontSize: 40 }}>
        <FormattedCryptoAmount value="3" />
      </span>
    </div>,
  );
  // The text sits in an inner element, while the blur lies on its parent.
  const getFilter = (text: string) => getComputedStyle(getByText(text).element().parentElement!).filter;
  expect(getByText('0.5').element().parentElement?.textContent).toBe('0.5\u00A0btc');
  expect(getFilter('0.5')).toBe('none');
  store.dispatch(setDiscreetMode(true));
  // The blur grows with the text: 40 pixels × 0.35 = 14, and the usual 16 pixels × 0.35 = 5.6.
  await expect.poll(() => getFilter('0.5')).toBe('blur(5.6px)');
  await expect.poll(() => getFilter('3')).toBe('blur(14px)');
  // Checked after the other two have blurred, so that a change still under way can't make it pass.
  expect(getFilter('7')).toBe('none');
  await getByText('0.5').hover();
  await expect.poll(() => getFilter('0.5')).toBe('none');
});

// The last column is the onion address. It is expected only with Tor on, the setting on and a host
// that has such an address; where it is undefined, the link must keep its href.
test.each([
  [true, true, 'https://wiki.vexlon.example/pin', 'http://wiki.vexlon.onion/pin'],
  [true, false, 'https://wiki.vexlon.example/pin', undefined],
  [false, true, 'https://wiki.vexlon.example/pin', undefined],
  [true, true, 'https://other.example/', undefined],
])('with Tor %s and onion links %s, %s leads to %s', async (tor, torOnionLinks, href, onion) => {
  await renderScreen(<ExternalLink href={href}>Help</ExternalLink>, {
    orvel: { tor, settings: { torOnionLinks } },
  });
  await expect.element(page.getByRole('link')).toHaveAttribute('href', onion ?? href);
});

test('a drop zone takes files by their last extension, chosen or dropped', async () => {
  const onSelect = vi.fn();
  await renderScreen(<DropZone accept="text/csv, .csv" onSelect={onSelect} />);
  // Builds a drop by hand with empty files, since only their names matter to the check.
  const drop = (...names: string[]) => {
    const dataTransfer = new DataTransfer();
    for (const name of names) dataTransfer.items.add(new File([], name));
    page
      .getByRole('button')
      .element()
      .dispatchEvent(new DragEvent('drop', { bubbles: true, dataTransfer }));
  };
  // The name contains `.csv` but ends in `.exe`, so a check for the mere presence of the extension
  // would wrongly let it through.
  drop('pay.csv.exe');
  await expect.element(page.getByRole('alert')).toHaveTextContent('Incorrect file type');
  // Without names the transfer has no files, which is an error of its own.
  drop();
  await expect.element(page.getByRole('alert')).toHaveTextContent('No file selected');
  // Upper case passes, the first of several files is taken, and a good file clears the earlier
  // error.
  drop('PAY.CSV', 'other.csv');
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  await userEvent.upload(page.getByTestId('@dropzone/input'), new File(['a'], 'chosen.csv'));
  await expect.element(page.getByRole('button')).toHaveTextContent('chosen.csv');
  // Neither the rejected drops nor the second file of the pair reached `onSelect`.
  expect(onSelect.mock.calls.map(([file]) => file.name)).toEqual(['PAY.CSV', 'chosen.csv']);
});

// A message can be an id, an element or an id with values. Anything else, such as 7, falls back to
// a text that names the error's type.
test.each([
  ['TR_CLOSE', 'Close'],
  [<b key="message">Own</b>, 'Own'],
  [{ id: 'TR_VERSION', values: { version: 2 } }, 'Version 2'],
  [7, 'Unknown InputError: validate'],
])('the error of a field, case %#', async (message, text) => {
  const { container } = await renderScreen(<InputError error={{ type: 'validate', message }} />);
  expect(container.textContent).toBe(text);
});

test('a tooltip without a label can be read too', async () => {
  await renderScreen(<QuestionTooltip tooltip="TR_WARNING" />);
  // Focus from the keyboard has to open the tooltip, because the question mark alone gives no text
  // to read.
  await userEvent.tab();
  await expect.element(page.getByRole('tooltip')).toHaveTextContent('Warning');
});

test('the link of a tooltip opens the guide at its article', async () => {
  const node = { locales: ['en'], title: { en: '' } };
  const article = { ...node, type: 'page', id: '/security/pin.md' } as const;
  // The article lies inside a category, so it has to be found by its id below the root of the
  // index.
  const children = [{ ...node, type: 'category' as const, id: '/security', children: [article] }];
  const { store } = await renderScreen(<OpenGuideFromTooltip id={article.id} />, {
    guide: { indexNode: { type: 'category', children } },
  });
  await page.getByRole('button').click();
  expect(store.getState().guide).toMatchObject({ open: true, view: 'GUIDE_PAGE', currentNode: article });
});

test('a copy reaches the clipboard and leaves the focus where it was', async () => {
  await renderScreen(<input onClick={() => copyToClipboard('bc1q')} />);
  // The click focuses the field and copies. A paste goes to whatever has the focus, so the value
  // that appears proves both the copy and the kept focus.
  await page.getByRole('textbox').click();
  await userEvent.paste();
  await expect.element(page.getByRole('textbox')).toHaveValue('bc1q');
});

/**
 * Makes three debounced calls in one click, each with its own number, so that the test can tell
 * which of them ran.
 */
const Burst = ({ work }: { work(call: number): void }) => {
  const debounce = useDebounce();
  const burst = () => [1, 2, 3].map((call) => debounce(() => work(call)));
  return <button type="button" onClick={burst} />;
};

test('of calls that follow each other closely only the last one runs', async () => {
  const work = vi.fn();
  await renderScreen(<Burst work={work} />);
  await page.getByRole('button').click();
  // One call with the argument 3: the first two were replaced before their turn came.
  await expect.poll(() => work.mock.calls).toEqual([[3]]);
});
