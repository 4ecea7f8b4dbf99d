/*
 * Shows the notification list and the toasts side by side over one store, pushes entries in
 * through the actions, and checks what a user reads and what the buttons do. A single toast host
 * links the actions to the container that draws the toasts. A table of sentences covers the entry
 * types one by one, and the tests after it follow whole paths: closing, leading to an account,
 * filling a payment form, and reading the list in its two tabs.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { addEvent, addToast } from '../../actions/notifications/addNotification.ts';
import { handleCoinUri } from '../../actions/protocol/handleCoinUri.ts';
import { goto } from '../../actions/router/goto.ts';
import { createToastHost } from '../../services/createToastHost.ts';
import type { AppState } from '../../state/AppState.ts';
import type { EventPayload, ToastPayload } from '../../state/NotificationEntry.ts';
import { DiscoveryStatus } from '../../tables/ACTION_TYPES.ts';
import type { Patch } from '../../testing/createState.ts';
import { createAccount, createDevice } from '../../testing/records.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { NotificationsPage } from './NotificationsPage.tsx';
import { ToastContainer } from './ToastContainer.tsx';

const device = createDevice({ state: 'wallet@A:1', ts: 1, remember: true, connected: false });
const other = createDevice({ id: 'B', path: '2', label: 'Spare', state: 'spare@B:1', ts: 1 });
const account = createAccount();
/**
 * The descriptor is the one the default account answers to, which is why the sentences below can
 * call it Bitcoin #1.
 */
const tx = { formattedAmount: '0.5 BTC', descriptor: 'xpub', symbol: 'btc', txid: 'ab12' };
const error = 'No answer';

/**
 * The host goes both to the container and to the services, because a toast dispatched through the
 * store has to end up in the container on the page. The given state is spread last and replaces
 * whole top-level keys: a test that passes its own wallet loses both accounts set here and must
 * name those it needs.
 */
const show = (state: Patch<AppState> = {}) => {
  const toasts = createToastHost();
  return renderScreen(
    <>
      <NotificationsPage />
      <ToastContainer host={toasts} />
    </>,
    {
      orvel: { device },
      devices: [device, other],
      metadata: { provider: { type: 'dropbox' } },
      wallet: {
        accounts: [account, createAccount({ descriptor: 'zpub', index: 2, deviceState: other.state })],
      },
      ...state,
    },
    { services: { toasts } },
  );
};

/**
 * Looks inside the toast region alone, since the page beside it may show the same entry with the
 * same text.
 */
const announced = () => page.getByRole('region', { name: 'Notifications' }).getByRole('listitem');
/**
 * Dropbox comes from the provider type dropbox in the state, with its first letter raised by
 * WithProvider.
 */
const LOGGED_OUT = 'Failed to sync labeling data with cloud provider Dropbox. User was logged out.';

/**
 * The mapped type demands a row for each event type, so a new type doesn't compile until its
 * sentence is written here. Sentences are the text content of the whole item, where neighbouring
 * elements join without a space: the header ending in send, the row 0.1 Bitcoin and the address
 * 1Abc read as send0.1 Bitcoin1Abc.
 */
const SENTENCES: { [Type in EventPayload['type']]: [sentence: string, fields?: object] } = {
  'coin-scheme-protocol': [
    'Get to an account to send0.1 Bitcoin1Abc',
    { scheme: 'bitcoin', address: '1Abc', amount: '0.1' },
  ],
  'acquire-error': ['Acquire error No answer', { error }],
  'file-saved': ['Saved as a.csv', { file: 'a.csv' }],
  'file-not-saved': [
    "a.csv couldn't be saved. Check that your download folder can be written to and has room.",
    { file: 'a.csv' },
  ],
  'tx-lost': [
    'This payment did not go out, and its money is free again. Check your transactions before you send it again. TXID: abc',
    { txid: 'abc' },
  ],
  'tx-not-stored': [
    'This payment was not sent: it could not be stored on this computer first, perhaps because the disk is full. Free some space and send it again, or switch off "Remember" for this wallet.',
    { isTrade: false },
  ],
  'tx-push-kept': [
    'The server has not sent this payment yet, but may still do so. Check your transactions before you send it again. TXID: abc',
    { txid: 'abc' },
  ],
  'tx-push-unknown': [
    'The server did not answer, so this payment may have gone out. Check your transactions before you send it again. TXID: abc',
    { txid: 'abc' },
  ],
  'auth-failed': ['Authorization error: Your Vexlon has no recovery seed', { error: 'ui-device_seedless' }],
  'auth-confirm-error': ['Passphrase confirmation error: Invalid passphrase'],
  'discovery-error': ['Account discovery error No answer', { error }],
  'backup-failed': ['Backup failed'],
  'backup-success': ['Backup success'],
  'settings-applied': ['Settings changed successfully'],
  'pin-changed': ['PIN changed successfully'],
  'device-wiped': ['Device wiped successfully'],
  'copy-to-clipboard': ['Copied to clipboard'],
  'tx-received': ['0.5 BTC received on unknown-xpub', { ...tx, descriptor: 'unknown-xpub' }],
  'tx-sent': ['0.5 BTC sent from Bitcoin #1', tx],
  'tx-confirmed': ['Transaction 0.5 BTC on Bitcoin #1 successfully confirmed', tx],
  'raw-tx-sent': ['Transaction sent. TXID: ab12', { txid: 'ab12' }],
  'sign-tx-error': ['Sign transaction error: No answer', { error }],
  'verify-address-error': ['Verify address error: No answer', { error }],
  'sign-message-error': ['Sign message error: No answer', { error }],
  'verify-message-error': ['Verify message error: No answer', { error }],
  'sign-message-success': ['Message signing successful'],
  'verify-message-success': ['Message verification successful'],
  error: [
    'Error: The provider has yet to confirm your payment (No response from the server).',
    { error: { id: 'TR_TRADE_SENT_UNCONFIRMED', values: { error: { id: 'TR_TRADE_NO_RESPONSE' } } } },
  ],
  'clear-storage': ['Storage cleared'],
  'not-stored': [
    "Your latest changes aren't stored on this computer, perhaps because the disk is full. Free some space before you close Orvel: this message goes away once they are stored.",
  ],
  'wallet-not-removed': [
    'The wallet is still stored on this computer, perhaps because the disk is full. Free some space, start Orvel again, and eject the wallet if it is still there.',
  ],
  'bridge-dev-restart': ['Starting Vexlon Bridge on port 21324', { devMode: true }],
  'metadata-not-found-error': ['Failed to find metadata in cloud provider.'],
  'metadata-auth-error': [LOGGED_OUT],
  'metadata-unexpected-error': [LOGGED_OUT],
  'auto-updater-error': ['Auto updater error (checking)', { state: 'checking' }],
  'auto-updater-not-installed': [
    'The update couldn’t be installed. Check that you may change the program’s file, then try again.',
  ],
  'auto-updater-no-new': ['No new updates available.'],
  'auto-updater-new-version-first-run': ['New version (1.2.3) installed successfully.', { version: '1.2.3' }],
  'add-token-success': ['Token added'],
  'user-feedback-send-success': ['The message has been sent. Thank you!'],
  'user-feedback-send-error': ['A server error has occurred. Please try again later.'],
  'device-connect': ['Device Mine connected'],
  'device-connect_unacquired': ['Unrecognized device connected'],
  '@orvel/auth-device': ['New wallet created'],
};

// Without autoClose false a toast could be gone before its text is read. Object.entries loses the
// tie between a type and its fields, hence the cast.
test.each(Object.entries(SENTENCES))('%s is announced as a sentence', async (type, [sentence, fields]) => {
  const { store } = await show();
  const region = page.getByRole('region', { name: 'Notifications' });
  // Checked before the dispatch, because screen readers announce changes to a live region that is
  // already on the page.
  await expect.element(region).toHaveAttribute('aria-live', 'polite');
  store.dispatch(addToast({ type, autoClose: false, ...fields } as ToastPayload));
  await expect.element(announced()).toHaveTextContent(sentence);
});

test('a toast closes by itself and stays in the list', async () => {
  const { store } = await show();
  // Puts the pointer on the heading, so that it doesn't stay where an earlier test left it.
  await userEvent.hover(page.getByRole('heading'));
  store.dispatch(addToast({ type: 'pin-changed', autoClose: 50 }));
  // Closing only marks the entry: it leaves the toast region but stays in the notifications, where
  // the list still finds it.
  await expect.poll(() => store.getState().notifications[0]?.closed).toBe(true);
  await expect.element(announced()).not.toBeInTheDocument();
  await expect.element(page.getByText('PIN changed successfully')).toBeVisible();
});

test("a transaction's toast leads to its account, also in another wallet", async () => {
  const { store } = await show();
  // The descriptor zpub belongs to the account with index 2 in the other wallet, while the first
  // device is selected.
  store.dispatch(addToast({ type: 'tx-sent', ...tx, descriptor: 'zpub', autoClose: false }));
  await announced().getByRole('button', { name: 'View details' }).click();
  await expect.poll(() => store.getState().router.url).toBe('/accounts#/btc/2');
  // No polling is needed, because the wrapper waits for the device to be selected before it
  // changes the route.
  expect(store.getState().orvel.device?.id).toBe('B');
});

test('a payment link is offered to the send form only, and forgotten with its toast', async () => {
  const { store, picture } = await show({
    wallet: {
      accounts: [account],
      discovery: [
        {
          deviceState: device.state,
          status: DiscoveryStatus.COMPLETED,
          failed: [],
          networks: ['btc'],
        } as never,
      ],
    },
  });
  store.dispatch(handleCoinUri('litecoin:LAbc'));
  expect(store.getState().notifications).toEqual([]);
  const link = 'bitcoin:bc1qar0srrr7xfkvy5l643lydnw9re59gtzzwf5mdq?amount=0.00000001';
  store.dispatch(handleCoinUri(link));
  await expect.element(announced()).toHaveTextContent('0.00000001 Bitcoin');
  const fill = page.getByRole('button', { name: 'Autofill send form' });
  // The link is shown on this page too, but the button needs both a send route and a selected
  // account of the link's coin.
  await expect.element(fill).not.toBeInTheDocument();

  await store.dispatch(goto('wallet-send', { symbol: 'btc', accountIndex: 0 }));
  await expect.element(fill).toBeVisible();
  await picture('payment-link');
  await fill.click();
  // The announcement would lie over the review of the payment, and ask for another one after that.
  await expect.element(announced()).not.toBeInTheDocument();
  // The toast was closed by its action and not cancelled, so the link's data must still be in the
  // state.
  expect(store.getState().protocol.sendForm).toMatchObject({
    amount: '0.00000001',
    shouldFillSendForm: true,
  });
  // The same link once more, now turned down: Close runs the toast's onCancel, which empties the
  // form data.
  store.dispatch(handleCoinUri(link));
  await announced().getByRole('button', { name: 'Close' }).click();
  expect(store.getState().protocol.sendForm).toEqual({});

  // In a payment link a parameter that begins with req- is one the wallet must understand or
  // refuse the link, so the toast has to name it.
  store.dispatch(handleCoinUri(`${link}&req-lock=1`));
  await expect.element(announced()).toHaveTextContent('asks for "req-lock", which');
  store.dispatch(handleCoinUri('bitcoin:Your wallet is at risk'));
  await expect.element(page.getByText('Address is not valid')).toBeVisible();
  // Text from a link could pass for a message of the wallet itself, so this part of it may not
  // appear.
  await expect.element(page.getByText('at risk')).not.toBeInTheDocument();
  await expect.element(page.getByText('No notifications yet')).toBeVisible();
});

test('the list puts unread entries first, and keeps the lesser ones for its second tab', async () => {
  const { store, picture } = await show();
  store.dispatch(addEvent({ type: 'tx-received', ...tx }));
  store.dispatch(addEvent({ type: 'device-connect', device: other }));
  store.dispatch(addToast({ type: 'tx-sent', ...tx }));
  store.dispatch(addToast({ type: 'sign-tx-error', error }));
  const list = page.getByTestId('@notifications');
  // The received payment is the single unread entry, and the sent one, added as a toast, already
  // counts as read. The device entry isn't counted, as it belongs to the second tab.
  await expect.element(list).toHaveTextContent(/1 Unread0.5 BTC received.*All read0.5 BTC sent/);
  await expect.element(list).not.toHaveTextContent('Spare');

  await page.getByRole('button', { name: 'All activity' }).click();
  await expect.element(list).toHaveTextContent('2 UnreadDevice Spare connected');
  await picture('notification-list');
  // The list offers the same action as a toast while the entry is unread.
  await page.getByRole('button', { name: 'Select device' }).click();
  await expect.poll(() => store.getState().orvel.device?.id).toBe('B');
});
