/*
 * Drives the whole send page in a browser, against a test store whose calls to the core get
 * scripted answers. Each test opens the page with some accounts, acts through the visible fields,
 * and then checks what is shown or which requests were recorded. The expected totals rest on one
 * setting: a balance of 1 BTC and transactions of 100 bytes, so that a rate of 10 satoshis per
 * byte costs 0.00001 BTC. Most bitcoin totals are therefore the amount plus 0.00001.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { fillSendForm, saveCoinProtocol } from '../../actions/protocol/protocolActions.ts';
import type { AppState } from '../../state/AppState.ts';
import { createDeferred } from '../../state/createDeferred.ts';
import type { Account } from '../../state/wallet/Account.ts';
import type { SendFormValues } from '../../state/wallet/SendState.ts';
import type { Patch } from '../../testing/createState.ts';
import { type Answer, failure, success } from '../../testing/createTestStore.ts';
import { createAccount } from '../../testing/records.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { selecting, sendState } from '../../testing/sendState.ts';
import { EMPTY_PAYMENT_OUTPUT, SEND_FORM_DEFAULTS } from '../../utils/send/SEND_FORM_DEFAULTS.ts';
import { SendPage } from './SendPage.tsx';

const A = 'bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4';
const B = '1BvBMSEYstWetqTFn5Au4m4GFg7xJaNVN2';
const ETH = '0x1E0d28fa2d6e1Cc9D7e02F99224008b7E10Ba524';
const DAI = '0x6B175474E89094C44Da98b954EedeAC495271d0F';
/**
 * In satoshis, so this is 1 BTC.
 */
const BALANCE = 100_000_000;
const BYTES = 100;

const funds = { availableBalance: `${BALANCE}`, utxo: [], addresses: { used: [], unused: [], change: [] } };
const bitcoin = createAccount(funds);
const second = createAccount({ ...funds, descriptor: 'second', index: 1 });
const ethereum = createAccount({
  symbol: 'eth',
  networkType: 'ethereum',
  descriptor: '0x9858EfFD232B4033E47d90003D41EC34EcaEda94',
  balance: '1000000000000000000',
  availableBalance: '1000000000000000000',
  misc: { nonce: '0' },
  tokens: [{ type: 'ERC20', address: DAI, symbol: 'dai', decimals: 18, balance: '50' }],
});
const ripple = createAccount({
  symbol: 'xrp',
  networkType: 'ripple',
  descriptor: 'rHsMGQEkVNJmpGWs8XUBoTBiAAbwxZN5v3',
  misc: { sequence: 1, reserve: '10000000' },
});

/** Every transaction has 100 bytes. */
const composeTransaction: Answer = ({ outputs, feeLevels }) =>
  success(
    (feeLevels as { feePerUnit: string }[]).map(({ feePerUnit }) => {
      // One answer is made for each fee level asked for, in the same order. A level that can't be
      // paid gives an error entry and leaves the others as they are.
      const asked = outputs as { type: string; address?: string; amount?: string }[];
      const fee = Number(feePerUnit) * BYTES;
      // What is left after the fee and all given amounts; an output without an amount counts as 0.
      // Two outputs of 0.6 BTC at rate 10 give 100000000 - 1000 - 120000000, which is below zero
      // and so a lack of funds.
      const rest = asked.reduce((left, { amount = 0 }) => left - Number(amount), BALANCE - fee);
      if (rest < 0) return { type: 'error', error: 'NOT-ENOUGH-FUNDS' };
      // A send-max output gets the whole rest, so the transaction then spends the entire balance.
      const max = asked.some(({ type }) => type.startsWith('send-max')) ? `${rest}` : undefined;
      // An output without an address still gets a fee and a total, but the result is marked as not
      // final. The default in the output mapping gives the send-max output its amount, as it came
      // without one.
      return {
        type: asked.some(({ type }) => type.endsWith('noaddress')) ? 'nonfinal' : 'final',
        totalSpent: `${max ? BALANCE : BALANCE - rest}`,
        fee: `${fee}`,
        feePerByte: feePerUnit,
        bytes: BYTES,
        max,
        transaction: { inputs: [], outputs: asked.map(({ address, amount = max }) => ({ address, amount })) },
      };
    }),
  );

const open = async (
  accounts: Account[] = [bitcoin],
  wallet?: Patch<AppState['wallet']>,
  answers?: Record<string, Answer>,
) => {
  // A test's own answers are spread last and so replace the defaults for the same method.
  const screen = await renderScreen(<SendPage />, sendState(accounts, wallet), {
    answers: {
      composeTransaction,
      // Gas depends on data alone: 21000 for a plain payment, 50000 for a call, which includes a
      // token transfer.
      blockchainEstimateFee: ({ request }) =>
        success({ levels: [{ feeLimit: request.specific.data ? '50000' : '21000' }] }),
      // Signing ends as cancelled, so a test can look at the parameters of the request and then go
      // on with the same form.
      signTransaction: () => failure('tx-cancelled'),
      ethereumSignTransaction: () => failure('tx-cancelled'),
      ...answers,
    },
  });
  const { store } = screen;
  // Reads the recorded calls at the moment it is called and doesn't wait, so a test must first
  // wait for something on the page that shows the request was made.
  const asked = (method: string) =>
    store.calls.filter((call) => call.method === method).map(({ params }) => params);
  const select = (account: Account) =>
    store.dispatch({ type: '@account/update-selected-account', payload: selecting(account) });
  // Plays the user's answer to the open dialog by resolving its decision. Without such a dialog
  // the value is dropped silently, so the step that opens it has to come first.
  const answer = (value: unknown) => {
    const { modal } = store.getState();
    if (modal.context === '@modal/context-user' && 'decision' in modal.payload)
      modal.payload.decision.resolve(value as never);
  };
  // The drafts come from a function because a value read here would be the state at opening.
  return { ...screen, asked, select, answer, drafts: () => store.getState().wallet.send.drafts };
};

/**
 * Rows count from 0, and the index follows the position: when a row is removed, the ones after it
 * move up.
 */
const field = (name: string, index = 0) => page.getByTestId(`outputs[${index}].${name}`);
const total = () => page.getByTestId('@send/total');
const review = () => page.getByTestId('@send/review-button');
const level = (name: string) => page.getByRole('radio', { name });
/** A field's worth repeats what is wrong with its amount. */
const see = (text: string) => expect.element(page.getByText(text).first()).toBeVisible();
/**
 * The name of the select is matched exactly, that of the option only in part, so "DAI" also finds
 * a longer label.
 */
const choose = async (select: string, option: string) => {
  await page.getByRole('combobox', { name: select, exact: true }).click();
  await page.getByRole('option', { name: option }).click();
};
const menu = async (item: string) => {
  await page.getByTestId('@send/header-dropdown').click();
  await page.getByText(item).click();
};

/** A core whose answers wait until the test lets them go. */
const slowCore = () => {
  // One resolver for each request, in order of arrival; released ones stay in the list, so an
  // index always means the same request.
  const waiting: (() => void)[] = [];
  const slow: Answer = async (params) => {
    const { promise, resolve } = createDeferred<void>();
    waiting.push(resolve);
    await promise;
    // Worked out from the request's own parameters, so an old request gets its old amount even
    // when it is released last.
    return composeTransaction(params);
  };
  // The two frames give the page time to take the answer in, so a late answer that wrongly showed
  // would be there when the test looks.
  const release = async (index: number) => {
    waiting[index]!();
    await new Promise(requestAnimationFrame);
    await new Promise(requestAnimationFrame);
  };
  return {
    answers: { composeTransaction: slow },
    release,
    // Counts all requests so far. Waiting for it between two edits makes sure that the first edit
    // has sent its own request.
    has: (count: number) => expect.poll(() => waiting.length).toBe(count),
  };
};

test('of two answers in reverse order only the later request shows, and is what is signed', async () => {
  const core = slowCore();
  const { asked } = await open([bitcoin], {}, core.answers);
  await field('address').fill(A);
  await field('amount').fill('0.1');
  await core.has(1);
  await field('amount').fill('0.2');
  await core.has(2);
  // The answer for 0.2 comes first, then the outdated one for 0.1. The total must stay at 0.2 plus
  // 1000 satoshis, which is 0.20001; level High costs 2000 and gives 0.20002 from the same answer.
  await core.release(1);
  await core.release(0);
  await expect.element(total()).toHaveTextContent('0.20001');
  await level('High').click();
  await expect.element(total()).toHaveTextContent('0.20002');
  await review().click();
  expect(asked('signTransaction')).toMatchObject([{ outputs: [{ address: A, amount: '20000000' }] }]);

  await field('amount').fill('0.3');
  // The request for 0.3 never gets an answer here. The check doesn't retry, so the button has to
  // be disabled at once, not only when a new result arrives.
  expect(review().element()).toBeDisabled();
});

test.each(['a reset', 'another account'])('%s drops an answer that is on its way', async (change) => {
  const core = slowCore();
  const { select } = await open([bitcoin, second], {}, core.answers);
  await field('amount').fill('0.1');
  await core.has(1);
  await (change === 'a reset' ? page.getByTestId('clear-form').click() : select(second));
  // Released only after the form has changed hands, so the answer belongs to values that are gone.
  await core.release(0);
  await expect.element(field('amount')).toHaveValue('');
  expect(total().element()).not.toHaveTextContent('0.1');
});

// Each 0.6 fits into the balance of 1, but both together don't. The error belongs to the row
// edited last, and lowering the other row has to remove it as well: 0.3 + 0.6 + 0.00001 gives
// 0.90001.
test('a lack of funds shows on the field that asked', async () => {
  await open();
  await field('amount').fill('0.6');
  await page.getByTestId('add-output').click();
  await field('amount', 1).fill('0.6');
  await expect.element(field('amount', 1)).toHaveAccessibleDescription('Not enough funds');
  await expect.element(field('amount')).not.toHaveAttribute('aria-invalid');
  await field('amount').fill('0.3');
  await expect.element(total()).toHaveTextContent('0.90001');
});

test('each mistake has its own words, and nothing is composed or signed', async () => {
  const { asked, picture } = await open();
  // The tb1 prefix belongs to the test network, so the address is well formed but wrong for this
  // coin.
  await field('address').fill('tb1qw508d6qejxtdg4y5r3zarvary0c5xw7kxpjzsx');
  await see('Address is not valid');
  // The first amount is the dust limit itself, 546 satoshis, and is refused too. The last is more
  // than the whole balance, which is found without asking the core, as the check for requests
  // below shows.
  for (const [amount, words] of [
    ['0.00000546', 'Amount is below the dust limit (0.00000546 BTC)'],
    ['0.123456789', 'Maximum 8 decimals allowed'],
    ['1.1', 'Not enough funds'],
  ] as const) {
    await field('amount').fill(amount);
    await see(words);
    await expect.element(review()).toBeDisabled();
  }
  // With the address in capitals, the valid 0.5 alone must not start a request. The first one
  // comes after the conversion to lowercase.
  await field('address').fill(A.toUpperCase());
  await picture('send-errors');
  await field('amount').fill('0.5');
  expect(asked('composeTransaction')).toEqual([]);
  await page.getByRole('button', { name: 'Convert to lowercase' }).click();
  await expect.element(review()).toBeEnabled();
});

test('a level that nobody chose gives way to the first that works, a chosen one shows its error', async () => {
  await open();
  // This leaves 600 satoshis for the fee. Normal needs 1000, so the form moves to Low, which needs
  // 100. High needs 2000 and fails, but once the user has picked it, it stays checked even when
  // the amount changes.
  await field('amount').fill('0.999994');
  await expect.element(level('Low')).toBeChecked();
  await level('High').click();
  await see('Not enough funds');
  await field('amount').fill('0.999993');
  await see('Not enough funds');
  await expect.element(level('High')).toBeChecked();
});

// The settings remember "high", which this network doesn't offer, so the form falls back to
// Normal. The fee is 21000 gas at 10 gwei, or 0.00021 ether, hence 0.50021.
test('a remembered level that the network has lost gives way too', async () => {
  await open([ethereum], {
    settings: { lastUsedFeeLevel: { eth: { label: 'high', feePerUnit: '1', blocks: 1 } } },
  });
  await field('amount').fill('0.5');
  await expect.element(level('Normal')).toBeChecked();
  await expect.element(total()).toHaveTextContent('0.50021');
});

test('a custom fee starts from the level, is checked, and is remembered', async () => {
  const { store } = await open();
  await field('amount').fill('0.5');
  await level('Custom').click();
  const rate = page.getByTestId('feePerUnit');
  // The custom rate takes over the 10 of the level that was selected before. At 33 the fee is 3300
  // satoshis, which gives 0.500033.
  await expect.element(rate).toHaveValue('10');
  await rate.fill('33');
  await expect.element(total()).toHaveTextContent('0.500033');
  await rate.fill('2001');
  await see('Enter a fee between 1 and 2000');
  // The rate of 2001 is out of range and is not remembered; 33, the last valid one, remains.
  expect(store.getState().wallet.settings.lastUsedFeeLevel.btc).toMatchObject({
    label: 'custom',
    feePerUnit: '33',
  });
  await level('Economy').click();
  await expect.element(total()).toHaveTextContent('0.500005');
});

test("fiat follows the coin's own rate, and another currency never changes the amount", async () => {
  await open();
  await field('fiat').fill('100');
  // 100 for 0.0025 BTC means 40000 per coin. In euros the rate is 20000, so the same amount is
  // worth 50.00, and only typing in the fiat field changes it again: 20.5 / 20000 is 0.001025. The
  // comma counts as a decimal point.
  await expect.element(field('amount')).toHaveValue('0.00250000');
  await choose('Currency', 'EUR');
  await expect.element(field('fiat')).toHaveValue('50.00');
  await expect.element(field('amount')).toHaveValue('0.00250000');
  await field('fiat').fill('20,5');
  await expect.element(field('amount')).toHaveValue('0.00102500');
});

test('send-max follows the level and its recipient', async () => {
  const { picture } = await open();
  await field('amount').fill('0.1');
  for (const _ of [1, 2]) await page.getByTestId('add-output').click();
  await field('amount', 1).fill('0.2');
  await field('amount', 2).click();
  await field('setMax', 2).click();
  // The third row gets 1 - 0.1 - 0.2 - 0.00001. Removing the middle row moves it to index 1, where
  // it must keep its send-max mark and grow by the freed 0.2. Level Low costs 100 satoshis and
  // gives 0.899999.
  await expect.element(field('amount', 2)).toHaveValue('0.69999');
  await field('remove', 1).click();
  await expect.element(field('amount', 1)).toHaveValue('0.89999');
  await expect.element(field('setMax', 1)).toHaveAttribute('aria-pressed', 'true');
  await level('Low').click();
  await expect.element(field('amount', 1)).toHaveValue('0.899999');
  await picture('send-max');
});

test.each(['a scanned code', 'a payment link'])('%s switches send-max off', async (source) => {
  const { store, answer } = await open();
  await field('amount').click();
  await field('setMax').click();
  await expect.element(field('amount')).toHaveValue('0.99999');
  if (source === 'a scanned code') {
    await page.getByRole('button', { name: 'Scan' }).click();
    answer({ address: A, amount: '0.25' });
  } else {
    // The request has to be saved before the form is told to fill itself from it.
    store.dispatch(saveCoinProtocol('bitcoin', A, '0.25'));
    store.dispatch(fillSendForm(true));
  }
  // Were send-max still on, the total would be the whole balance. With the amount of 0.25 it is
  // 0.25001, and the fiat value follows at 40000 per coin.
  await expect.element(total()).toHaveTextContent('0.25001');
  await expect.element(field('fiat')).toHaveValue('10000.00');
  await expect.element(review()).toBeEnabled();
});

test("a code brings its amount and its destination tag, which go with it; the user's own stay", async () => {
  // In drops, a million to one XRP: 90 in the account, of which 80 can be spent because 10 are
  // held as reserve.
  const account = { ...ripple, balance: '90000000', availableBalance: '80000000' };
  const { answer, asked, picture, select } = await open(
    [account, bitcoin],
    { fees: { xrp: { levels: [{ label: 'normal', feePerUnit: '12', blocks: 1 }] } } },
    { rippleSignTransaction: () => failure('tx-cancelled') },
  );
  const [shop, friend] = ['rrrrrrrrrrrrrrrrrrrrrhoLvTp', 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh'];
  const scan = async (request: object) => {
    await page.getByRole('button', { name: 'Scan' }).click();
    answer(request);
  };
  const tag = page.getByTestId('rippleDestinationTag');
  await scan({ address: shop, amount: '30', destinationTag: '778899' });
  await expect.element(tag).toHaveValue('778899');
  await picture('send-scanned-tag');
  await review().click();
  // The field holds text, but the tag is signed as a number.
  expect(asked('rippleSignTransaction')).toMatchObject([
    { transaction: { payment: { destination: shop, destinationTag: 778899 } } },
  ]);
  // The same recipient again, without a tag: the one that came with the first code still belongs
  // to it and stays.
  await scan({ address: shop });
  await expect.element(tag).toHaveValue('778899');
  select(bitcoin);
  await expect.element(field('address')).toHaveValue('');
  select(account);
  await expect.element(tag).toHaveValue('778899');
  // Another recipient takes away the tag and the amount that the earlier code brought. The account
  // was switched in between, so the draft has to remember where they came from.
  await scan({ address: friend });
  await expect.element(tag).not.toBeInTheDocument();
  await expect.element(field('amount')).toHaveValue('');

  // Now the user types the amount and the tag. A later code for another address replaces the
  // address and leaves both alone.
  await page.getByRole('button', { name: 'Destination tag' }).click();
  await field('amount').fill('20');
  await tag.fill('5');
  await scan({ address: shop });
  await expect.element(field('address')).toHaveValue(shop);
  await expect.element(tag).toHaveValue('5');
  await expect.element(field('amount')).toHaveValue('20');
});

test("with several recipients, a code takes only its own recipient's last amount along", async () => {
  const { answer } = await open();
  await page.getByTestId('add-output').click();
  const scan = async (index: number, request: object) => {
    await page.getByRole('button', { name: 'Scan' }).nth(index).click();
    answer(request);
    // Waits until the address has arrived, so the next scan doesn't start while this one is still
    // being filled in.
    await expect.element(field('address', index)).toHaveValue((request as { address: string }).address);
  };
  await scan(0, { address: A, amount: '0.2' });
  await scan(1, { address: B, amount: '0.3' });
  // Row 0 loses the 0.2 that came with its code for A. Row 1 has the same address B but got its
  // 0.3 from a code of its own, so it keeps it.
  await scan(0, { address: B });
  await expect.element(field('amount', 0)).toHaveValue('');
  await expect.element(field('amount', 1)).toHaveValue('0.3');
});

test('a scanned address leaves send-max on', async () => {
  const { answer, asked } = await open();
  await field('amount').click();
  await field('setMax').click();
  await page.getByRole('button', { name: 'Scan' }).click();
  answer({ address: A });
  await level('Low').click();
  // The code had no amount, so send-max is still on and follows the level: 1 BTC less 100
  // satoshis, signed as 99999900.
  await expect.element(field('amount')).toHaveValue('0.999999');
  await review().click();
  expect(asked('signTransaction')).toMatchObject([{ outputs: [{ address: A, amount: '99999900' }] }]);
});

test('a code asks for the coin, also where a token is chosen', async () => {
  const { answer } = await open([ethereum]);
  await choose('Coin or token', 'DAI');
  await page.getByRole('button', { name: 'Scan' }).click();
  answer({ address: ETH, amount: '0.5' });
  // The code's 0.5 is paid in ether although a token was chosen: 0.5 plus 0.00021 for 21000 gas.
  await expect.element(total()).toHaveTextContent('0.50021 eth');
  await field('address').fill(DAI);
  // The token's own contract is refused as the recipient of that token. The address isn't touched
  // after the switch, so choosing the token has to check it again.
  await choose('Coin or token', 'DAI');
  await see('Address is not valid');
});

test('an address comes without the blanks around its copy', async () => {
  await open();
  await field('address').fill(` ${A}\t`);
  await field('amount').fill('0.1');
  await expect.element(review()).toBeEnabled();
});

test('OP_RETURN takes the place of a single empty recipient only', async () => {
  const { asked, picture } = await open();
  // The form has one empty recipient, which OP_RETURN replaces. Removing OP_RETURN brings an empty
  // recipient back, as the next step fills it.
  await menu('Add OP_RETURN');
  await expect.element(field('address')).not.toBeInTheDocument();
  await field('remove').click();
  await field('address').fill(A);
  await field('amount').fill('0.1');
  await page.getByTestId('add-output').click();
  // With a filled recipient and a second, empty one, nothing is replaced and OP_RETURN becomes the
  // third row.
  await menu('Add OP_RETURN');
  await field('dataAscii', 2).fill('Hi');
  await field('remove', 1).click();
  // "Hi" is 48 69 in hex. The data has to move along when the row before it is removed.
  await expect.element(field('dataHex', 1)).toHaveValue('4869');
  await expect.element(review()).toBeEnabled();
  expect(asked('composeTransaction').at(-1)).toMatchObject({
    outputs: [{ address: A }, { dataHex: '4869' }],
  });
  await picture('send-opreturn');
});

test('a lock time switches RBF and broadcast off until it is closed', async () => {
  const { asked, picture } = await open();
  await field('address').fill(A);
  await field('amount').fill('0.1');
  await page.getByRole('button', { name: 'Add locktime' }).click();
  await page.getByTestId('bitcoinLockTime').fill('800000');
  // The label changes because broadcast is off: the transaction is signed but not sent.
  await expect.element(review()).toHaveTextContent('Sign transaction');
  await review().click();
  await picture('send-locktime');
  await page.getByRole('button', { name: 'Remove' }).click();
  await review().click();
  expect(asked('signTransaction').map((params) => (params as { locktime?: number }).locktime)).toEqual([
    800000,
    undefined,
  ]);
  // A sequence of 0xfffffffe keeps the lock time in force without signalling replacement;
  // 0xfffffffd signals it. The second request shows that closing the lock time brings RBF back.
  expect(asked('composeTransaction').slice(-2)).toMatchObject([
    { sequence: 0xfffffffe },
    { sequence: 0xfffffffd },
  ]);
});

test('choosing a token empties the data, also for the way back to the coin', async () => {
  const { asked, picture } = await open([ethereum]);
  await field('address').fill(ETH);
  await page.getByTestId('send/open-ethereum-data').click();
  await page.getByTestId('ethereumDataAscii').fill('Hi');
  // Adding data fills the empty amount with 0, so a call without a payment can be sent.
  await expect.element(field('amount')).toHaveValue('0');
  await expect.element(review()).toBeEnabled();
  await picture('send-ethereum-data');
  await choose('Coin or token', 'DAI');
  await field('amount').fill('12.5');
  await expect.element(total()).toHaveTextContent('12.5');
  await level('Custom').click();
  // Too low for a token transfer, which is estimated at 50000, so the form offers the recommended
  // limit.
  await page.getByTestId('feeLimit').fill('21000');
  await picture('send-token');
  await page.getByRole('button', { name: 'Use recommended' }).click();
  await expect.element(review()).toBeEnabled();

  await choose('Coin or token', 'ETH');
  // The 12.5 stays when the form goes back to ether, where the account holds only 1.
  await see('Not enough funds');
  await field('amount').fill('0.5');
  await expect.element(page.getByTestId('feeLimit')).toHaveValue('21000');
  await review().click();
  const [{ transaction }] = asked('ethereumSignTransaction') as [{ transaction: object }];
  // Compared as a whole, so data left over from "Hi" or from the token would fail here. The value
  // is 0.5 ether in wei, the gas limit 21000 and the price 10 gwei.
  expect(transaction).toEqual({
    to: ETH,
    value: '0x6f05b59d3b20000',
    chainId: 1,
    nonce: '0x0',
    gasLimit: '0x5208',
    gasPrice: '0x2540be400',
  });
});

test("the user's own gas limit outlives new estimates, and says when it is too low for one", async () => {
  const { asked } = await open([ethereum]);
  await field('address').fill(ETH);
  await field('amount').fill('0.5');
  await expect.element(review()).toBeEnabled();
  await level('Custom').click();
  const limit = page.getByTestId('feeLimit');
  // Enough for the plain payment at 21000. The call added next is estimated at 50000, so the limit
  // is kept as typed but blocks the review.
  await limit.fill('30000');
  await page.getByTestId('send/open-ethereum-data').click();
  await page.getByTestId('ethereumDataHex').fill(CALL);
  await expect.element(page.getByRole('button', { name: 'Use recommended' })).toBeVisible();
  await expect.element(limit).toHaveValue('30000');
  await expect.element(review()).toBeDisabled();

  await limit.fill('60000');
  // Emptying and refilling the data brings new estimates, and none of them may overwrite the typed
  // 60000, which is 0xea60.
  await page.getByTestId('ethereumDataHex').fill('');
  await page.getByTestId('ethereumDataHex').fill('0xab');
  await review().click();
  expect(asked('ethereumSignTransaction')).toMatchObject([{ transaction: { gasLimit: '0xea60' } }]);
});

/**
 * 458 characters, so a field that cuts its text at 255 would show. The test above reads it only
 * when it runs, but the tables below read it while the module loads, so it has to stand before
 * them.
 */
const CALL = `0x7ff36ab5${'00c0ffee'.repeat(56)}`;

const button = (name: string) => page.getByRole('button', { name });

// The blanks must go, and nothing else may change: ".07" stays as typed and is not rewritten as
// "0.07", and the raw transaction gets no prefix.
test.each([
  ['rippleDestinationTag', '778899', ripple, () => button('Destination tag').click()],
  ['ethereumDataHex', CALL, ethereum, () => button('Add data').click()],
  ['rawTx', CALL.slice(2), bitcoin, () => menu('Send raw transaction')],
  ['feePerUnit', '.07', ethereum, () => level('Custom').click()],
])('%s takes a copy of %s with blanks around it', async (id, text, account, show) => {
  await open([account]);
  await show();
  await page.getByTestId(id).fill(` ${text} `);
  await expect.element(page.getByTestId(id)).toHaveValue(text);
});

test('the digit before the point of a rate can be replaced', async () => {
  const { asked } = await open([ethereum], { fees: { eth: { minFee: 0.1 } } });
  await field('address').fill(ETH);
  await field('amount').fill('0.1');
  await level('Custom').click();
  const rate = page.getByTestId('feePerUnit');
  await rate.fill('1.5');
  await rate.click();
  await userEvent.keyboard('{Home}{Delete}');
  // The field has to keep ".5" as it is. A rewrite to "0.5" would put another digit beside the
  // caret, and the typed 3 would not give "3.5".
  await expect.element(rate).toHaveValue('.5');
  await userEvent.keyboard('3');
  await expect.element(rate).toHaveValue('3.5');
  await userEvent.keyboard('{Home}{Delete}');
  await expect.element(review()).toBeEnabled();
  await review().click();
  // The rate ".5" counts as 0.5 gwei, which is 500000000 wei. It is allowed because this test
  // lowers the minimum fee to 0.1.
  expect(asked('ethereumSignTransaction')).toMatchObject([{ transaction: { gasPrice: '0x1dcd6500' } }]);
});

// A field must not shorten or filter what it is given, because a changed text could pass as valid.
// The fourth case lacks its last digit and so ends in half a byte; the fifth has a letter outside
// ASCII.
test.each([
  ['Add locktime', 'bitcoinLockTime', '12345678901', 'Timestamp is too big', bitcoin],
  ['Destination tag', 'rippleDestinationTag', '12345678901', 'Destination tag is not valid', ripple],
  ['Add data', 'ethereumDataHex', `0x${'00'.repeat(9000)}`, 'Data limit exceeded', ethereum],
  ['Add data', 'ethereumDataHex', CALL.slice(0, -1), 'Not valid hex', ethereum],
  ['Add data', 'ethereumDataAscii', 'č', 'Use only English letters, digits and basic symbols', ethereum],
])('%s: %s takes a text whole, or says what is wrong with it', async (option, id, text, words, account) => {
  await open([account]);
  await page.getByRole('button', { name: option }).click();
  await page.getByTestId(id).fill(text);
  await expect.element(page.getByTestId(id)).toHaveValue(text);
  await see(words);
});

// Without an estimate the form has no gas limit to propose, so the custom field starts empty and
// the review waits until the user enters one.
test('through a server that estimates nothing, ether is paid with a typed gas limit', async () => {
  const refusal = { success: false as const, payload: { error: '', code: 'veskar/websocket_error_message' } };
  await open([ethereum], {}, { blockchainEstimateFee: () => refusal });
  await field('address').fill(ETH);
  await field('amount').fill('0.1');
  await see(
    'The server can\'t tell how much gas this payment takes. Choose "Custom" and enter a gas limit, or use another server.',
  );
  await level('Custom').click();
  await expect.element(review()).toBeDisabled();
  await expect.element(page.getByTestId('feeLimit')).toHaveValue('');
  await page.getByTestId('feeLimit').fill('60000');
  await expect.element(review()).toBeEnabled();
});

test('a long call is signed as it was pasted, and a draft of a part of it never', async () => {
  const outputs = [{ ...EMPTY_PAYMENT_OUTPUT, address: ETH, amount: '0.5' }];
  const draft: SendFormValues = {
    ...SEND_FORM_DEFAULTS,
    outputs,
    options: ['broadcast', 'ethereumData'],
    ethereumDataHex: CALL.slice(0, 255),
  };
  const { asked } = await open([ethereum], { send: { drafts: { [ethereum.key]: draft } } });
  await see('Not valid hex');
  await expect.element(review()).toBeDisabled();
  await page.getByTestId('ethereumDataHex').fill(CALL);
  await review().click();
  expect(asked('ethereumSignTransaction')).toMatchObject([{ transaction: { data: CALL } }]);
});

test("a draft's token that the account has lost is not paid in the coin", async () => {
  // The account holds only DAI, so this token address matches nothing it has. An amount of 0.5
  // would fit into the 1 ether, so the error shows that the form didn't fall back to the coin.
  const outputs = [{ ...EMPTY_PAYMENT_OUTPUT, address: ETH, amount: '0.5', token: ETH }];
  await open([ethereum], { send: { drafts: { [ethereum.key]: { ...SEND_FORM_DEFAULTS, outputs } } } });
  await see('Not enough funds');
  await see('N/A');
  await expect.element(review()).toBeDisabled();
});

test('a draft is worth what it is worth now, and says at each amount that it is too much', async () => {
  // The stored fiat value is out of date and must be worked out again: 0.5 at 40000 is 20000.00
  // and 0.6 is 24000.00.
  const outputs = ['0.5', '0.6'].map((amount) => ({
    ...EMPTY_PAYMENT_OUTPUT,
    address: B,
    amount,
    fiat: '1.00',
  }));
  await open([bitcoin], { send: { drafts: { [bitcoin.key]: { ...SEND_FORM_DEFAULTS, outputs } } } });
  await expect.element(field('fiat')).toHaveValue('20000.00');
  await expect.element(field('fiat', 1)).toHaveValue('24000.00');
  // Both rows together ask for 1.1. In a loaded draft no row was edited last, so each of them
  // carries the error, at the amount and at its worth.
  for (const name of ['amount', 'fiat'])
    for (const index of [0, 1])
      await expect.element(field(name, index)).toHaveAccessibleDescription('Not enough funds');
  await field('amount', 1).fill('0.4');
  await expect.element(total()).toHaveTextContent('0.90001');
});

test('the draft of a lost payment leaves the form, too, once that has arrived', async () => {
  const outputs = [{ ...EMPTY_PAYMENT_OUTPUT, address: B, amount: '0.5' }];
  const { store } = await open([bitcoin], {
    send: { drafts: { [bitcoin.key]: { ...SEND_FORM_DEFAULTS, outputs } } },
  });
  await expect.element(field('address')).toHaveValue(B);
  // Removing the draft from the store has to empty the open form as well, or the payment could be
  // made again from it.
  store.dispatch({ type: '@send/remove-draft', key: bitcoin.key });
  await expect.element(field('address')).toHaveValue('');
});

test('each account keeps its draft, also one that is left at once, until it is cleared', async () => {
  const { select, drafts } = await open([bitcoin, second]);
  await field('address').fill(B);
  await field('amount').fill('0.4');
  // Leaving the account right after typing must still save the draft. The second account was only
  // opened, so it gets none.
  await select(second);
  await expect.element(field('amount')).toHaveValue('');
  expect(Object.keys(drafts())).toEqual([bitcoin.key]);
  await select(bitcoin);
  await expect.element(total()).toHaveTextContent('0.40001');
  await page.getByTestId('clear-form').click();
  // Clearing removes the saved draft, and an invalid address must not create a new one, so nothing
  // is left after the switch.
  await field('address').fill('x');
  await see('Address is not valid');
  await select(second);
  expect(drafts()).toEqual({});
});

test('each of 500 imported rows has its own error, and nothing composes until all are valid', async () => {
  const { asked, answer } = await open();
  const rows = Array.from({ length: 500 }, () => ({ address: A, amount: '0.001', currency: 'BTC' }));
  // Two rows are broken: one by its address, the other by an unknown currency, which marks both
  // its amount and its fiat value.
  rows[3] = { ...rows[3]!, address: 'nobody' };
  rows[499] = { ...rows[499]!, currency: 'shells' };
  await menu('Import recipients');
  answer(rows);
  const invalid = () =>
    [...document.querySelectorAll<HTMLElement>('[aria-invalid]')].map(({ dataset }) => dataset.test);
  // So many fields are drawn a slice at a time, which takes a busy machine a while.
  await expect
    .poll(invalid, { timeout: 45_000 })
    .toEqual(['outputs[3].address', 'outputs[499].amount', 'outputs[499].fiat']);
  await field('address', 3).fill(B);
  await expect.poll(invalid).toHaveLength(2);
  // Row 3 is corrected, but the last row still has errors, so no request may have gone out.
  expect(asked('composeTransaction')).toEqual([]);
  await field('amount', 499).fill('0.002');
  // 499 rows of 0.001 and one of 0.002 make 0.501, plus the fee of 0.00001. The recorded calls
  // then hold exactly one request, with all 500 outputs.
  await expect.element(total()).toHaveTextContent('0.50101');
  expect(asked('composeTransaction')).toMatchObject([{ outputs: { length: 500, 3: { address: B } } }]);
});

test('an imported row holds back the payment and the draft before its fields are there', async () => {
  const { asked, answer, drafts } = await open();
  await menu('Import recipients');
  // Installed before the import, so any timer it starts waits for the test. Animation frames stay
  // real, as the loop below needs them for the drawing to go on.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const row = { address: A, amount: '0.001', currency: 'BTC' };
  answer([...Array.from({ length: 99 }, () => row), { ...row, address: 'nobody' }]);
  // Stops as soon as the second row is drawn, while the broken row 99 is still without fields.
  while (!field('address', 1).query()) await new Promise(requestAnimationFrame);
  vi.advanceTimersByTime(1000);
  await new Promise(requestAnimationFrame);
  // The null proves that row 99 was not drawn yet. Its error has to count all the same, since a
  // second of timers brought neither a request nor a draft.
  expect([field('address', 99).query(), asked('composeTransaction'), drafts()]).toEqual([null, [], {}]);
});
