/*
 * Renders the guide panel in a browser with a patched state and replaced services, and drives it
 * by clicks and typing. The tests cover navigation, the fallback to English, search, the drawing
 * of Markdown and the two feedback forms. The locator helpers wait for what they look for, whereas
 * texts reads the document once, so it has to follow an awaited step or be polled.
 */
import { guideIndex } from '@orvel/content';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { Services } from '../../services/Services.ts';
import type { AppState } from '../../state/AppState.ts';
import type { GuideIndexNode } from '../../state/GuideState.ts';
import type { Patch } from '../../testing/createState.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { findNodeById } from '../../utils/guide/findNodeById.ts';
import { findRouteByName } from '../../utils/router/findRoute.ts';
import { GuideMarkdown } from './GuideMarkdown.tsx';
import { GuidePanel } from './GuidePanel.tsx';

/**
 * The box bounds the panel's height; if it could grow with its article, nothing would need to
 * scroll and a scrollTop of 0 would prove little.
 */
const show = (state: Patch<AppState> = {}, services?: Partial<Services>) =>
  renderScreen(
    <div style={{ height: 400 }}>
      <GuidePanel />
    </div>,
    state,
    { services, size: [350, 400] },
  );
/**
 * Without exact a name matches as a part of a longer one and in either case, so 'Tor' could hit
 * other buttons.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const see = (name: string) => expect.element(page.getByRole('heading', { name, exact: true })).toBeVisible();
const texts = (selector: string) => [...document.querySelectorAll(selector)].map((e) => e.textContent);

test('categories lead to articles, links to the top of others, and the breadcrumb back', async () => {
  await show();
  await button('Orvel Basics').click();
  expect(texts('h3')).toEqual(['Articles', 'Accounts', 'Send']);
  await button('Send overview').click();
  await button('Taproot upgrade').click();
  await see('BIP 341');
  // ViewWrapper takes the focus only when it mounts, so this also shows that the linked article
  // got a view of its own.
  expect(document.activeElement).toMatchObject({ scrollTop: 0, dataset: { test: '@guide/view' } });
  expect(texts('[data-test*=headerBreadcrumb]')).toEqual(['Orvel Basics', 'Accounts']);
  await button('Accounts').click();
  await button('Back').click();
  await button('Privacy').click();
  await button('Tor').click();
  await see('Tor');
  // Tor lies one level deep, so Dashboard stands where a grandparent would be.
  await button('Dashboard').click();
  await see('Categories');
});

test('an article that has no translation is shown in English, and a missing one says so', async () => {
  const currentNode = findNodeById('/privacy/tor.md', guideIndex as GuideIndexNode)!;
  const { store } = await show({
    guide: { view: 'GUIDE_PAGE', currentNode },
    orvel: { settings: { language: 'es' } },
  });
  // The heading is English though the language is Spanish: the first load fails and the second
  // asks for no language.
  await see('Switch Tor on');
  // Silences the one message that useGuidePageMarkdown logs when the load in English fails too. A
  // further error would still be printed.
  vi.spyOn(console, 'error').mockImplementationOnce(() => {});
  store.dispatch({ type: '@guide/open-node', payload: { ...currentNode, id: '/privacy/gone.md' } });
  await expect.element(page.getByRole('alert')).toBeInTheDocument();
  store.dispatch({ type: '@guide/open-node', payload: currentNode });
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
});

test('search finds words of titles and of bodies', async () => {
  await show();
  const field = page.getByRole('textbox');
  await field.fill('op_return');
  // Polled, as the search starts only after a pause in typing. The mark keeps the case of the
  // article, not that of the query.
  await expect.poll(() => texts('mark')).toEqual(['OP_Return']);
  await field.fill('nowhere at all');
  await expect.element(page.getByText('No results')).toBeVisible();
  await field.fill('');
  await see('Categories');
  await field.fill('inheritance');
  // A pattern, because the name of a result may go on after the title.
  await page.getByRole('button', { name: /^Locktime/ }).click();
  await see('Set a locktime');
});

test('HTML stays text, references are resolved once, and only web addresses become links', async () => {
  const markdown =
    '<img src=x>\n\na <b>b</b>&#x20;&amp;lt; `&amp;` [c](javascript:alert) [d](https://d.example)';
  const { container } = await renderScreen(<GuideMarkdown markdown={markdown} />);
  // The doubly written reference comes out as a reference in plain text, not as a less-than sign,
  // and the one inside code stays as it was written. Line breaks are removed so that the gap
  // between the blocks doesn't matter.
  expect(container.textContent?.replace(/\n/g, '')).toBe('<img src=x>a <b>b</b> &lt; &amp; c d');
  expect(container.querySelector('img, b')).toBeNull();
  expect(texts('a')).toEqual(['d']);
});

test.each([
  ['wallet-send', 'send'],
  ['wallet-coinmarket-buy', 'trade'],
  ['wallet-details', 'account'],
  ['settings-coins', 'settings'],
] as const)('a bug on the page %s is reported under "%s", cut to the limit', async (name, category) => {
  const route = findRouteByName(name)!;
  const deliverFeedback = vi.fn(async () => {});
  // The cast lets the test give just the two router fields it sets.
  await show(
    { guide: { view: 'FEEDBACK_BUG' }, router: { route, app: route.app } as never },
    { deliverFeedback },
  );
  await expect.element(button('Submit')).toBeDisabled();
  await page.getByLabelText("What's the issue?").fill('a'.repeat(1500));
  await button('Submit').click();
  // Arrays must match in length too, so this also proves a single delivery. Of the 1500 letters
  // 1000 arrive.
  expect(deliverFeedback.mock.calls).toMatchObject([
    [
      {
        type: 'BUG',
        payload: { category, description: 'a'.repeat(1000), device_type: '', firmware_type: '' },
      },
    ],
  ]);
});

test('a suggestion needs a rating, and its late delivery leaves the user where they have gone', async () => {
  // Replaced by the promise's resolve function once the service is called, so the test decides
  // when the delivery ends.
  let deliver = () => {};
  const { store } = await show(
    { guide: { view: 'FEEDBACK_SUGGESTION' } },
    {
      deliverFeedback: () =>
        new Promise((resolve) => {
          deliver = resolve;
        }),
    },
  );
  await userEvent.fill(page.getByRole('textbox'), 'More coins');
  await expect.element(button('Submit')).toBeDisabled();
  await button('😊').click();
  await button('Submit').click();
  await button('Back').click();
  deliver();
  // The toast shows that the end of the delivery has been handled; before that the check of the
  // view would prove nothing.
  await expect.poll(() => store.toasts.length).toBe(1);
  expect(store.getState().guide.view).toBe('FEEDBACK_TYPE_SELECTION');
});
