/*
 * Plays payments from form to block on a started wallet with simulated chains of Bitcoin,
 * Ethereum, Ethereum Classic and XRP. The helpers build on each other: an account is opened and
 * funded, a form is composed and signed up to the review, the review is confirmed, and blocks are
 * mined until the history shows the payment. Signed bytes are decoded by other libraries, so the
 * wallet isn't judged by its own reading. One wallet serves the whole run, so balances and pending
 * payments carry over, and tests undo the server habits and clocks that they change.
 */
import { hexToBytes } from '@noble/hashes/utils.js';
import { CONTRACTS, RECEIVERS, TOKENS } from '@orvel/simulator';
import { Transaction } from '@orvel/utxo';
import { Transaction as BitcoinTx } from '@scure/btc-signer';
import { Transaction as EthereumTx, Interface } from 'ethers';
import { decode } from 'ripple-binary-codec';
import { afterAll, beforeAll, describe, expect, onTestFinished, test, vi } from 'vitest';
import { connect } from '../../../simulator/chain/client.ts';
import type { FormFeeLevel } from '../../state/wallet/FeesState.ts';
import type { FinalTx, SendFormValues } from '../../state/wallet/SendState.ts';
import type { AccountType, NetworkSymbol } from '../../tables/NETWORKS.ts';
import { createDrives } from '../../testing/createDrives.ts';
import { createPayer, fillForm as form, type Payer, payTo as to } from '../../testing/createPayer.ts';
import { type StartedWallet, startWallet } from '../../testing/startWallet.ts';
import { Decimal } from '../../utils/amount/Decimal.ts';
import { getReviewOutputs } from '../../utils/send/getReviewOutputs.ts';
import { getTxid } from '../../utils/send/getTxid.ts';
import { findAccountToken } from '../../utils/send/singleOutput.ts';
import { selectTrade } from '../../utils/trade/tradeSelectors.ts';
import { changeAccountVisibility } from '../account/accountActions.ts';
import { adoptRecentPayments } from '../account/loadFirstPage.ts';
import { refreshAccount } from '../account/refreshAccount.ts';
import { addMetadata } from '../labeling/addMetadata.ts';
import { initMetadata } from '../labeling/initMetadata.ts';
import { connectProvider } from '../labeling/providerActions.ts';
import { goto } from '../router/goto.ts';
import { createTrade, updateTrade } from '../trade/tradeActions.ts';
import { watchTrade } from '../trade/watchTrade.ts';
import { cancelSignTx } from './cancelSignTx.ts';
import { pushRawTransaction, saveDraft } from './sendFormActions.ts';
import { signAction } from './signAction.ts';

const OTHER = '1BvBMSEYstWetqTFn5Au4m4GFg7xJaNVN2';

let w: StartedWallet;
let payer: Payer;
let drives: ReturnType<typeof createDrives>;
beforeAll(async () => {
  // The drives need the services of the started world, so they are made after the wallet. This
  // closure reads the variable when a provider is asked for, and by then it is set.
  const services = { createProvider: () => drives.createProvider('fileSystem') };
  w = await startWallet({ scene: 'usual', networks: ['btc', 'eth', 'etc', 'xrp'], services });
  payer = createPayer(w);
  drives = createDrives(w.world.services);
  await w.discover();
  // Forms are composed from the fee levels, so the first test can't begin before the four coins
  // have theirs.
  await w.until(({ wallet }) => ['btc', 'eth', 'etc', 'xrp'].every((coin) => wallet.fees[coin]?.blockHeight));
  await w.world.mine('btc');
});
afterAll(() => w.stop());

const current = () => payer.current();
const history = () => payer.history();
/**
 * Entries of the history can be missing, hence the check before txid is read.
 */
const findTx = (txid: string) => history().find((tx) => tx?.txid === txid);
const lastToast = () => w.toasts.at(-1)?.entry;
const refresh = () => payer.refresh();

/**
 * Shows the account in case it is hidden, goes to its page and loads it anew. Tests call this
 * before the other helpers, as those work on whichever account is selected.
 */
const open = async (symbol: NetworkSymbol, accountType: AccountType = 'normal', accountIndex = 0) => {
  w.dispatch(changeAccountVisibility(w.account(symbol, accountIndex, accountType)));
  await w.dispatch(goto('wallet-index', { symbol, accountIndex, accountType }));
  // The helpers read the selected account, which must not be the previous one any more when they
  // do.
  await w.until(
    ({ wallet }) => wallet.selectedAccount.account?.key === w.account(symbol, accountIndex, accountType)?.key,
  );
  await refresh();
};

/**
 * The amount is in the coin's smallest unit: '5000000' is 0.05 BTC. It must be above zero, or the
 * wait for another balance wouldn't end.
 */
const fund = async (amount: string) => {
  const { symbol, addresses, descriptor, balance } = current();
  // A Bitcoin account is paid at its first unused address. Accounts without a list of addresses
  // are paid at their descriptor, which is the address itself.
  await w.world.chain.control(symbol, 'pay', {
    address: addresses?.unused[0]?.address ?? descriptor,
    amount,
  });
  await w.world.mine(symbol);
  await w.until(() => current().balance !== balance);
  await refresh();
};

/** Up to the review's question. */
const sign = async (values: SendFormValues, composed?: FinalTx) => {
  // Takes the given transaction, or composes the form and picks the level that the form selects,
  // "normal" if it selects none.
  const tx = composed ?? ((await payer.compose(values))?.[values.selectedFee ?? 'normal'] as FinalTx);
  // An error, a payment without an amount or no result at all stops here, before the device is
  // asked for anything.
  expect(tx).toMatchObject({ type: 'final' });
  // An account's first payment starts the discovery of the next one, as long as which the button is disabled.
  await w.until(({ orvel }) => !orvel.locks.length);
  // Earlier payments have left button events too. Counting from here leaves those of this one.
  const asked = w.host.events.length;
  const done = w.dispatch(signAction(values, tx));
  // A signing that fails early opens no review. The second promise then ends the wait with the
  // last toast's type and error as the message.
  const { decision } = await Promise.race([
    w.until(({ modal }) =>
      modal.context === '@modal/context-user' && modal.payload.type === 'review-transaction'
        ? modal.payload
        : undefined,
    ),
    done.then(() => Promise.reject(new Error(JSON.stringify(lastToast(), ['type', 'error'])))),
  ]);
  const { signedTx, precomposedTx } = w.getState().wallet.send;
  const rows = getReviewOutputs(precomposedTx!, values, current());
  // The device asks for one confirmation for each row of the review, so a row that the review
  // lacks or has too many shows up as another count.
  expect(w.host.events.slice(asked).filter(({ type }) => type === 'ui-button')).toHaveLength(rows.length);
  return { tx, hex: signedTx!.tx, rows, decision, done, reviewed: precomposedTx! };
};

/** The ledgers of XRP follow each other by themselves. */
const passTime = async <Result>(done: Promise<Result>): Promise<Result> => {
  let isDone = current().networkType !== 'ripple';
  const stop = () => {
    isDone = true;
  };
  // A rejection stops the loop as well, or it would mine forever. The caller still gets the
  // rejection from the promise that is returned.
  done.then(stop, stop);
  while (!isDone) {
    await w.world.mine('xrp');
    await new Promise((resolve) => setTimeout(resolve, 100));
  }
  return done;
};

const send = async (values: SendFormValues, composed?: FinalTx) => {
  const signed = await sign(values, composed);
  signed.decision.resolve(true);
  // Derived from the signed bytes before the push has answered, so that the answer is checked
  // against something independent of it.
  const txid = getTxid(signed.hex, current());
  expect(await passTime(signed.done)).toMatchObject({ success: true, payload: { txid } });
  return { ...signed, txid };
};

/**
 * Mines on the chain of the selected account, so that account has to be the one that paid. Each
 * look mines another block, for up to 30 seconds, until the history has a height for the payment.
 */
const mine = async (txid: string) => {
  // A block that falls into the moment after a cut is only seen with the next one.
  const mineAndLook = async () => {
    await w.world.mine(current().symbol);
    await refresh();
    // A payment that is missing and one that is pending both count as height 0, which keeps the
    // poll going.
    return findTx(txid)?.blockHeight ?? 0;
  };
  await expect.poll(mineAndLook, { timeout: 30_000 }).toBeGreaterThan(0);
  await refresh();
};

/**
 * Reads a raw transaction with a second library. Its strict checks are off because data outputs
 * have no address and are no known kind of payment.
 */
const readBitcoin = (hex: string) => {
  const tx = BitcoinTx.fromRaw(hexToBytes(hex), { allowUnknownOutputs: true, disableScriptCheck: true });
  const outputs = Array.from({ length: tx.outputsLength }, (_, i) => ({
    ...tx.getOutput(i),
    address: tx.getOutput(i).amount ? tx.getOutputAddress(i) : undefined,
  }));
  // Gives the first output to that address in satoshis, or undefined when there is none, which
  // differs from an output of zero.
  const paid = (address: string) => outputs.find((output) => output.address === address)?.amount;
  return { outputs, paid, lockTime: tx.lockTime, sequence: tx.getInput(0).sequence };
};

/**
 * Returns the form and the transaction in the order of the parameters of sign and send, so that
 * the pair can be spread into either. The original must already be in the history.
 */
const composeBump = async (
  txid: string,
  level: FormFeeLevel['label'] | number,
  more?: Partial<SendFormValues> & { finalize?: boolean },
) => {
  const { values, tx } = await payer.composeBump(findTx(txid)!, level, more);
  return [values, tx as FinalTx] as const;
};

/**
 * Leaves the payment unmined but waits until the history has it, since a bump starts from that
 * entry.
 */
const sendPending = async (values: SendFormValues, composed?: FinalTx) => {
  const sent = await send(values, composed);
  await refresh();
  await w.until(() => findTx(sent.txid));
  return sent;
};

describe('Bitcoin', () => {
  test.each(['normal', 'taproot', 'segwit', 'legacy'] as const)(
    'a %s account pays two and keeps the change',
    async (type) => {
      await open('btc', type);
      await fund('5000000');
      const before = BigInt(current().balance);
      const { hex, txid, tx } = await send(form([to(RECEIVERS.btc, '0.01234567'), to(OTHER, '0.00000547')]));
      const { paid, outputs, sequence } = readBitcoin(hex);
      // Two receivers and the change make three outputs. The sequence 0xfffffffd marks the payment
      // as replaceable, which the bumps further down depend on.
      expect([paid(RECEIVERS.btc), paid(OTHER), outputs.length, sequence]).toEqual([
        1234567n,
        547n,
        3,
        0xfffffffd,
      ]);
      // 1234567 and 547 satoshis are 1235114, which is 0.01235114 BTC: the receivers' sum without
      // the fee.
      expect(lastToast()).toMatchObject({ type: 'tx-sent', formattedAmount: '0.01235114 BTC' });
      const after = String(before - 1235114n - BigInt(tx.fee));
      // A pending payment is taken off what is available at once. The balance itself has the same
      // value after the block.
      expect(current().availableBalance).toBe(after);
      await mine(txid);
      expect(current().balance).toBe(after);
    },
  );

  test('send-max beside data and another receiver empties the account', async () => {
    await open('btc', 'legacy');
    const balance = BigInt(current().balance);
    // The byte ff can't occur in UTF-8 text, so this output shows that the hex goes into the
    // script as it is, without a detour through text.
    const data = { type: 'opreturn', dataAscii: '', dataHex: 'ff00c3a9' } as const;
    const { hex, txid, tx } = await send(
      form([data, to(OTHER, '0.0001'), to(RECEIVERS.btc)], { setMaxOutputId: 2 }),
    );
    const { paid, outputs } = readBitcoin(hex);
    // Output 2 gets what the others leave: the balance less 10000 satoshis for the second
    // receiver, less the fee.
    expect(paid(RECEIVERS.btc)).toBe(balance - 10000n - BigInt(tx.fee));
    // 6a is OP_RETURN, 04 the length of the data, and the four bytes follow.
    expect(outputs[0]?.script).toEqual(hexToBytes('6a04ff00c3a9'));
    await mine(txid);
    expect(current().balance).toBe('0');
  });

  test('a payment with a lock time is signed without broadcast, and sent raw later', async () => {
    await open('btc');
    // Empty options leave out the broadcast, so the signed hex stays in the review.
    const { hex, done, decision } = await sign(
      form([to(OTHER, '0.001')], { options: [], bitcoinLockTime: '100' }),
    );
    // A sequence below 0xffffffff is needed for the lock time to count, and 0xfffffffe is the
    // highest one that does. It doesn't mark the payment as replaceable.
    expect(readBitcoin(hex)).toMatchObject({ lockTime: 100, sequence: 0xfffffffe });
    w.dispatch(cancelSignTx());
    decision.resolve(false);
    expect(await done).toBeUndefined();
    // Neither the server nor the history knows the payment at this point, so its later appearance
    // comes from the raw push alone.
    expect((await w.world.mine('btc')).pending).toEqual([]);
    expect(findTx(getTxid(hex, current()))).toBeUndefined();
    expect(await w.dispatch(pushRawTransaction(hex, current()))).toBe(true);
    await mine(getTxid(hex, current()));
  });

  test('where no level fits, the highest rate that does is found in a few calls', async () => {
    await open('btc', 'legacy');
    // An earlier test has emptied this account, which makes this its one coin. The numbers below
    // rest on that.
    await fund('100000');
    const calls = w.calls.length;
    // One input and one output are 192 bytes.
    const levels = await payer.compose(form([to(OTHER, '0.00099400')]));
    // The dearest preset fails, and the custom level that the search has found is appended after
    // it.
    expect(
      Object.values(levels!)
        .map(({ type }) => type)
        .slice(-2),
    ).toEqual(['error', 'final']);
    // 100000 less 99400 leaves 600 satoshis. Divided by 192 bytes that is 3.125, so 3 is the
    // highest whole rate that fits. It needs 576, and the other 24 go to the fee too, being too
    // little for change.
    expect(levels?.custom).toMatchObject({ feePerByte: '3', fee: '600' });
    // Trying the rates one by one would take more calls the higher the presets are. The bound
    // holds the search to a few steps.
    expect(w.calls.slice(calls).filter(({ method }) => method === 'composeTransaction').length).toBeLessThan(
      12,
    );
    await mine((await send(form([to(OTHER)], { setMaxOutputId: 0 }))).txid);
  });

  test('a receiver without an amount keeps the payment from being signed', async () => {
    await open('btc');
    // Beside an amount, the open receiver still gives a transaction, though not a final one.
    // Beside data alone, as in the next check, there is nothing to compose.
    expect(await payer.compose(form([to(OTHER, '0.001'), to(RECEIVERS.btc)]))).toMatchObject({
      normal: { type: 'nonfinal' },
    });
    expect(
      await payer.compose(form([{ type: 'opreturn', dataAscii: 'a', dataHex: '61' }, to(OTHER)])),
    ).toBeUndefined();
  });
});

describe('a fee bump', () => {
  test('takes from the receiver only while the fee can be paid in no other way', async () => {
    await open('btc', 'legacy');
    await fund('250000');
    const { txid } = await sendPending(
      form([to(OTHER, '0.0001')], { selectedFee: 'custom', feePerUnit: '2' }),
    );
    // The bump is asked to take from output 0, but the change of the 250000 satoshis can bear the
    // higher fee. The receiver therefore keeps his 10000.
    const [, lowered] = await composeBump(txid, 15, { setMaxOutputId: 0 });
    expect(lowered.decreasedOutputId).toBeUndefined();
    expect(lowered.transaction.outputs[0]).toMatchObject({ address: OTHER, amount: '10000' });
    await send(...(await composeBump(txid, 15)));
    await mine(history()[0]!.txid);

    // Sending all leaves no change and no other coin, so a higher fee can come from nowhere but
    // the receiver's amount.
    const all = await sendPending(
      form([to(OTHER)], { setMaxOutputId: 0, selectedFee: 'custom', feePerUnit: '2' }),
    );
    const { hex, rows, tx, txid: next } = await send(...(await composeBump(all.txid, 20)));
    const increase = BigInt(tx.fee) - BigInt(all.tx.fee);
    const amount = readBitcoin(all.hex).paid(OTHER)! - increase;
    expect(readBitcoin(hex).paid(OTHER)).toBe(amount);
    // The review names the replaced payment, then what the receiver loses and still gets, then
    // what the fee grows by and its new total. Loss and growth are the same number here.
    expect(rows).toEqual([
      { type: 'txid', value: all.txid },
      { type: 'reduce-output', label: OTHER, value: `${increase}`, value2: `${amount}` },
      { type: 'fee-replace', value: `${increase}`, value2: tx.fee },
    ]);
    await mine(next);
  });

  test('keeps data byte for byte, and can be repeated before the backend has told of it', async () => {
    await open('btc');
    const data = { type: 'opreturn', dataAscii: '', dataHex: 'ff00c3a9' } as const;
    const first = await sendPending(form([to(OTHER, '0.002'), data], { selectedFee: 'low' }));
    // Account data comes 1.5 seconds late for four calls, so the following bumps have to be
    // composed from what the program itself remembers of the payment before.
    await w.world.chain.control('btc', 'fault', {
      fault: 'delay',
      method: 'getAccountInfo',
      ms: 1500,
      times: 4,
    });
    const second = await send(...(await composeBump(first.txid, 'normal')));
    const third = await send(...(await composeBump(second.txid, 'high', { finalize: true })));
    // Finalizing sets the sequence to 0xffffffff, which ends replaceability. The history then
    // offers no bump for it, as checked below.
    const { paid, outputs, sequence } = readBitcoin(third.hex);
    expect([paid(OTHER), outputs[0]?.script, sequence]).toEqual([
      200000n,
      hexToBytes('6a04ff00c3a9'),
      0xffffffff,
    ]);
    expect(findTx(third.txid)?.rbfParams).toBeUndefined();
    const bumped = [first, second, third].map(({ txid }) => txid);
    // Of the three payments one notification is left, that of the last. The replaced ones take
    // theirs with them.
    expect(
      w.getState().notifications.filter((entry) => 'txid' in entry && bumped.includes(entry.txid)),
    ).toMatchObject([{ type: 'tx-sent', txid: third.txid }]);
    await mine(third.txid);
    expect([findTx(first.txid), findTx(second.txid)]).toEqual([undefined, undefined]);
  });

  test('takes its place at once in the list of an own account that it pays', async () => {
    await open('btc', 'legacy');
    const receiver = current().key;
    // Taken from the receiving account while it is open, since the payer's page is opened next.
    const [target] = current().addresses!.unused;
    await open('btc');
    const old = await sendPending(form([to(target!.address, '0.001')], { selectedFee: 'low' }));
    const seen = () => w.getState().wallet.transactions.transactions[receiver]![0];
    await w.until(() => seen()?.txid === old.txid);
    // From here on the server tells nothing new, so the receiver's list can learn of the bump from
    // the program alone.
    await w.world.chain.serve('btc', { stands: true });
    const { txid } = await send(...(await composeBump(old.txid, 'high')));
    // The receiver can't bump a payment that somebody else signs, so his entry comes without the
    // data for it.
    expect(seen()).toMatchObject({ txid, type: 'recv', amount: '0.001', rbfParams: undefined });
    await w.world.chain.serve('btc');
    await mine(txid);
  });

  test('pays for the payments that it removes, and spends none of their outputs', async () => {
    await open('btc', 'legacy');
    // Sending all of an empty account would not compose, hence the check. Afterwards the one coin
    // of 100000 is all there is.
    if (current().utxo?.length) await mine((await send(form([to(OTHER)], { setMaxOutputId: 0 }))).txid);
    await fund('100000');
    const cheap = { selectedFee: 'custom', feePerUnit: '2' } as const;
    const parent = await sendPending(form([to(OTHER, '0.0009')], cheap));
    // The parent has used the account's one coin, so this payment has to spend the parent's change
    // and falls with it when the parent is replaced.
    const child = await sendPending(form([to(OTHER, '0.00001')], cheap));
    // Hangs a trade on the child, to see what becomes of it when the bump removes that payment.
    const sale = createTrade([], 'sell', { orderId: 'built on it', txid: child.txid }, current());
    w.dispatch(updateTrade({ ...sale, txid: child.txid }));
    const getSale = () => selectTrade(w.getState(), sale.key);
    const { tx, rows, txid } = await send(...(await composeBump(parent.txid, 100)));
    // The original may still be mined, and the child with it, however long the next block takes.
    const now = Date.now();
    onTestFinished(() => void vi.restoreAllMocks());
    // Looks at once and after ten minutes. In both cases the trade must keep the child's txid, as
    // no block has decided yet.
    for (const passed of [0, 600_000]) {
      vi.spyOn(Date, 'now').mockImplementation(() => now + passed);
      await refresh();
      await refresh();
      await w.dispatch(watchTrade(sale.key, 0));
      expect(getSale()).toMatchObject({ txid: child.txid, isOpen: true });
    }
    // One input means that neither the parent's change nor the child's is spent: both outputs
    // vanish with the replacement.
    expect(tx.transaction.inputs).toHaveLength(1);
    // Nodes take a replacement only if it pays more than everything that it pushes out of their
    // pools, here parent and child together.
    expect(BigInt(tx.fee)).toBeGreaterThan(BigInt(parent.tx.fee) + BigInt(child.tx.fee));
    // The review compares with the bumped payment alone, so the child's fee isn't subtracted.
    expect(rows.at(-1)?.value).toBe(String(BigInt(tx.fee) - BigInt(parent.tx.fee)));
    await mine(txid);
    // With the bump in a block the child can't be mined any more, so the trade lets go of it.
    expect(getSale()?.txid).toBeUndefined();
  });

  test('is taken whenever it is offered, and pays the rate that the review names', {
    timeout: 240_000,
  }, async () => {
    await open('btc', 'segwit');
    await mine((await send(form([to(OTHER)], { setMaxOutputId: 0 }))).txid);
    // A fixed start gives the same rounds in each run, so a failure can be repeated.
    let seed = 3;
    const random = (below: number) => {
      // The product stays below 2^53, so it is exact. The remainder is below the modulus, which
      // keeps the result between 0 and one less than the given bound.
      seed = (seed * 48271) % 0x7fffffff;
      return Math.floor((seed / 0x7fffffff) * below);
    };
    const receive = async (amounts: number[]) => {
      const time = Math.floor(Date.now() / 1000);
      const past = amounts.map((amount) => ({ to: current().descriptor, time, amount: `${amount}` }));
      await w.world.chain.control('btc', 'past', past);
      await refresh();
    };
    // Counts bumps that added inputs, that took from the receiver, and that paid for a follow-up
    // payment.
    const seen = { added: 0, decreased: 0, chained: 0 };
    for (let round = 0; round < 7; round++) {
      // Odd rounds add five coins of 600 satoshis. An input takes more than 60 bytes, so from a
      // rate of 10 on such a coin costs more to spend than it brings.
      await receive([50_000 + random(200_000), ...(round % 2 ? new Array(5).fill(600) : [])]);
      const rate = { selectedFee: 'custom', feePerUnit: String(1 + random(60)) } as const;
      const isMax = random(2) === 0;
      let { txid, tx } = await sendPending(
        isMax ? form([to(OTHER)], { ...rate, setMaxOutputId: 0 }) : form([to(OTHER, '0.0002')], rate),
      );
      // A second payment at rate 3 may spend the change of the first, whose bump then has to pay
      // for both.
      if (!isMax && random(2))
        await sendPending(form([to(RECEIVERS.btc, '0.0001')], { ...rate, feePerUnit: '3' }));
      // New coins arrive after the payment, one tiny and one useful, and give the bump something
      // to add.
      if (random(2)) await receive([600, 20_000 + random(20_000)]);
      for (const _ of [1, 2]) {
        // Either the preset or the old rate plus 1 to 30: from a rate of 12 that is 13 to 42.
        const level = random(2) ? 'normal' : Number(findTx(txid)!.rbfParams!.feeRate) + 1 + random(30);
        const [values, offered] = await composeBump(txid, level);
        // Not each rate can be paid from what is there. The test judges the bumps that are
        // offered, so the round ends without one.
        if (offered?.type !== 'final') break;
        const chosen = Number(typeof level === 'number' ? level : offered.feePerByte);
        const inputs = tx.transaction.inputs.length;
        const next = await sendPending(values, offered);
        // The size is taken from the signed bytes, so the rate below is the one that nodes see and
        // not the estimate made before signing.
        const size = Transaction.fromHex(next.hex).virtualSize();
        const paid = Number(next.tx.fee) / size;
        // The rate named in the review may be rounded, so it can be off by less than 1. The chosen
        // rate is a lower bound without such slack.
        expect(Math.abs(paid - Number(next.reviewed.feePerByte))).toBeLessThan(1);
        expect(paid).toBeGreaterThanOrEqual(chosen);
        seen.added += Number(next.tx.transaction.inputs.length > inputs);
        seen.decreased += Number(next.tx.decreasedOutputId !== undefined);
        seen.chained += Number(!!values.rbfParams?.chainedFee);
        ({ txid, tx } = next);
      }
      await mine(txid);
    }
    // A counter at zero would mean that the random rounds had missed one of the three cases, and
    // the checks above would have passed without testing it.
    expect(Object.values(seen)).not.toContain(0);
  });

  test.each([
    ['btc', [to(OTHER, '0.002'), to(RECEIVERS.btc, '0.001')]],
    ['eth', [to(RECEIVERS.eth, '0.001')]],
  ] as const)("of %s keeps each receiver's label", async (coin, outputs) => {
    await open(coin);
    await w.dispatch(connectProvider('fileSystem', new AbortController().signal));
    await w.dispatch(initMetadata());
    const old = await sendPending(form([...outputs]));
    // Labels each output with its own receiver's address, so that a label that ends up at the
    // wrong output can be told from the right one.
    for (const { n: outputIndex, addresses } of findTx(old.txid)!.targets) {
      const output = { accountKey: current().key, txid: old.txid, outputIndex, defaultValue: '' };
      await w.dispatch(addMetadata({ type: 'outputLabel', ...output, value: addresses![0] }));
    }
    const { txid } = await send(...(await composeBump(old.txid, 'normal')));
    await mine(txid);
    // A bump may order its outputs differently. The expected labels are therefore built from the
    // new positions: wherever an address stands now, its label must be the same address.
    const labels = Object.fromEntries(findTx(txid)!.targets.map(({ n, addresses }) => [n, addresses![0]]));
    expect(Object.keys(labels)).toHaveLength(outputs.length);
    await expect.poll(() => current().metadata.outputLabels[txid]).toEqual(labels);
  });

  test.each([
    ['that counts what waits for a block', {}],
    ['that counts only blocks', { countsBlocks: true }],
  ])(
    'of Ethereum keeps the nonce, pays a tenth more, and has the old amount back on a server %s',
    async (_, habits) => {
      await w.world.chain.serve('eth', habits);
      // The habits belong to the server and would outlast the test, so the usual ones are put back
      // even when it fails.
      onTestFinished(async () => void (await w.world.chain.serve('eth')));
      await open('eth');
      await fund('9000000000000000000');
      // Leaves 0.005 ETH for the fee. At 201 gwei and 21000 gas the payment costs 0.004221, and
      // the bump at 221.1 gwei 0.0046431, so both fit.
      const nearlyAll = new Decimal(current().balance).shiftedBy(-18).minus('0.005').toFixed();
      const old = await sendPending(
        form([to(RECEIVERS.eth, nearlyAll)], { selectedFee: 'custom', feePerUnit: '201', feeLimit: '21000' }),
      );
      // What is on its way in can't pay for it, and doesn't stand in its way.
      const { availableBalance, descriptor } = current();
      // Another 5 ETH are on their way in. They raise what is shown as available but can't be
      // spent before a block has them.
      await w.world.chain.control('eth', 'pay', { address: descriptor, amount: '5000000000000000000' });
      await w.until(() => current().availableBalance !== availableBalance);
      const { hex, txid } = await send(...(await composeBump(old.txid, 'normal')));
      const { nonce, value } = EthereumTx.from(old.hex);
      // Nonce and value are those of the original, so just one of the two can be mined. A tenth
      // more than 201 gwei is 221.1 gwei.
      expect(EthereumTx.from(hex)).toMatchObject({ nonce, value, gasPrice: 221_100_000_000n });
      await mine(txid);
    },
  );
});

describe.each([
  ['that counts what waits for a block', {}],
  ['that counts only blocks', { countsBlocks: true }],
])('Ethereum, on a server %s', (_, habits) => {
  // Sets the server's habits before the account is opened, so that the account is loaded under
  // them.
  const openOn = async (coin: NetworkSymbol) => {
    await w.world.chain.serve(coin, habits);
    onTestFinished(async () => void (await w.world.chain.serve(coin)));
    await open(coin);
  };

  test('pays 18 decimals with data, and counts on from pending payments', async () => {
    await openOn('eth');
    // Read before the first payment, which takes this number. The second must get the next one,
    // also from a server that doesn't count the first until it is mined.
    const nonce = Number((current().misc as { nonce: string }).nonce);
    await sendPending(form([to(RECEIVERS.eth, '0.001')]));
    const { hex, txid } = await send(
      form([to(RECEIVERS.eth, '0.123456789012345678')], { ethereumDataHex: '0xabc' }),
    );
    // The value has more digits than a floating-point number can hold, so a single conversion on
    // the way would show. Three hex digits get a leading zero to make whole bytes.
    expect(EthereumTx.from(hex)).toMatchObject({
      from: current().descriptor,
      to: RECEIVERS.eth,
      value: 123456789012345678n,
      data: '0x0abc',
      chainId: 1n,
      nonce: nonce + 1,
    });
    await mine(txid);
  });

  test('Classic signs for chain 61, and send-max leaves nothing but what is on its way', async () => {
    await openOn('etc');
    // One wei more than a whole coin: rounding anywhere on the way would leave it behind or ask
    // for too much.
    await fund('1000000000000000001');
    const { descriptor, availableBalance } = current();
    await w.world.chain.control('etc', 'pay', { address: descriptor, amount: '5000000000000000000' });
    const sum = String(BigInt(availableBalance) + 5_000_000_000_000_000_000n);
    // The incoming 5 ETC count as available although they can't pay yet. Sending all has to leave
    // them out, or the payment would be larger than the balance.
    await w.until(() => current().availableBalance === sum);
    const { hex, txid } = await send(form([to(RECEIVERS.eth)], { setMaxOutputId: 0 }));
    expect(EthereumTx.from(hex)).toMatchObject({ chainId: 61n, from: current().descriptor });
    await mine(txid);
    // Exactly the incoming amount is left, so the payment and its fee have used up the rest to the
    // last wei.
    expect(current().balance).toBe('5000000000000000000');
  });
});

describe('Ethereum', () => {
  test('sends all of a token, and nothing for a token that the account lacks', async () => {
    await open('eth');
    const { contract } = TOKENS.DAI;
    // The last argument names a contract that the account holds no token of, so there is nothing
    // to compose.
    expect(await payer.compose(form([to(RECEIVERS.eth, '0.1', RECEIVERS.eth)]))).toBeUndefined();
    const { hex, txid } = await send(form([to(RECEIVERS.eth, '', contract)], { setMaxOutputId: 0 }));
    const { to: target, value, data } = EthereumTx.from(hex);
    // The transaction goes to the token's contract with no ether. Receiver and amount are inside
    // the call data, which is decoded next.
    expect([target?.toLowerCase(), value]).toEqual([contract, 0n]);
    const call = new Interface(['function transfer(address, uint256)']).decodeFunctionData('transfer', data);
    expect([...call]).toEqual([RECEIVERS.eth, 412683190274518830521n]);
    expect(lastToast()).toMatchObject({ formattedAmount: '412.683190274518830521 DAI' });
    await mine(txid);
  });

  test('the next block takes a payment at the offered price, also when its base fee has risen', async () => {
    await open('eth');
    // The first block may change the base fee, so the second payment has to be priced for the new
    // one.
    for (const amount of ['0.001', '0.002']) {
      const { txid } = await send(form([to(RECEIVERS.eth, amount)]));
      // A single block must do. The mine helper would go on mining and so hide a price that is too
      // low at first.
      expect((await w.world.mine('eth')).pending).not.toContain(txid);
    }
  });

  test('a payment that the network turns down twice offers nothing to sign', async () => {
    await open('eth');
    // The estimate fails for this contract while a plain transfer gets one, so the failure is
    // blamed on the payment and not on the server.
    const failing = await payer.compose(form([to(CONTRACTS.failing, '0.001')]));
    expect(failing?.normal).toMatchObject({ errorMessage: { id: 'PAYMENT_FAILS_ON_CHAIN' } });
    // Here the estimate fails too, but the missing funds are named first, since they are checked
    // before the chain's verdict is used.
    const tooMuch = await payer.compose(form([to(CONTRACTS.failing, '999999')]));
    expect(tooMuch?.normal).toMatchObject({ errorMessage: { id: 'AMOUNT_IS_NOT_ENOUGH' } });

    // A refused estimate is asked for a second time, and the answer to that counts.
    await w.world.chain.control('eth', 'fault', { fault: 'error', method: 'estimateFee' });
    const typed = { selectedFee: 'custom', feePerUnit: '25', feeLimit: '21000' } as const;
    const levels = await payer.compose(form([to(CONTRACTS.pool, '0.001')], typed));
    const { type, feeLimit, estimatedFeeLimit } = levels!.custom as FinalTx;
    // The limit was typed before this receiver was known.
    expect([type, feeLimit]).toEqual(['final', estimatedFeeLimit]);
    // The typed 21000 is below what the contract needs, so the limit is raised to the estimate. A
    // higher typed limit would have been kept.
    expect(Number(feeLimit)).toBeGreaterThan(21_000);
  });
});

describe('XRP', () => {
  test('pays with a tag, and send-max leaves the reserve', async () => {
    await open('xrp');
    // Tag 0 is a real tag and must not be taken for a missing one. The amount is 1000001 drops, as
    // an XRP has a million.
    const tagged = await send(form([to(RECEIVERS.xrpWithTag, '1.000001')], { rippleDestinationTag: '0' }));
    expect(decode(tagged.hex)).toMatchObject({
      Destination: RECEIVERS.xrpWithTag,
      Amount: '1000001',
      DestinationTag: 0,
    });
    await mine(tagged.txid);
    const levels = await payer.compose(form([to(RECEIVERS.xrp)], { setMaxOutputId: 0 }));
    const { balance, misc } = current();
    // The total includes the fee, so what remains after the payment is the reserve to the drop.
    expect(levels?.normal).toMatchObject({
      totalSpent: String(BigInt(balance) - BigInt((misc as { reserve: string }).reserve)),
    });
  });

  test('a new account has to get its reserve', async () => {
    await open('xrp');
    // The receiver's address isn't on the ledger yet. The ledger opens an account only with its
    // reserve, and 0.5 XRP is less than that.
    const levels = await payer.compose(form([to('rPT1Sjq2YGrBMTttX4GZHjKu9dyfzbpAYe', '0.5')]));
    expect(levels?.normal).toMatchObject({ errorMessage: { id: 'AMOUNT_IS_LESS_THAN_RESERVE' } });
  });

  test('what the ledger turns down is told as failed, and never made later', async () => {
    await open('xrp');
    const { decision, done } = await sign(form([to(RECEIVERS.xrp, '1')]));
    // Raised after signing, so the signed fee is too low by the time of the push.
    await w.world.chain.control('xrp', 'fee', '5000');
    decision.resolve(true);
    expect(await done).toMatchObject({ success: false });
    expect(lastToast()).toMatchObject({ type: 'sign-tx-error' });
    // With the old fee back, the ledger would take the payment if it were pushed again.
    await w.world.chain.control('xrp', 'fee', '10');
    await w.world.mine('xrp');
    expect((await w.world.chain.state('xrp')).pending).toEqual([]);
  });

  test("the ledger's refusal is no success", async () => {
    await open('xrp');
    // The receiver of the first test, but without a tag this time, which the ledger turns down.
    const { decision, done } = await sign(form([to(RECEIVERS.xrpWithTag, '1')]));
    decision.resolve(true);
    expect(await done).toMatchObject({ success: false });
    expect(lastToast()).toMatchObject({ type: 'sign-tx-error' });
    await w.world.mine('xrp');
  });
});

describe('on a server that has heard nothing for a while', () => {
  // Opens the account before the server falls silent, so that it starts from current data.
  // Afterwards the server is caught up and the account loaded again for the next test.
  const stand = async (coin: NetworkSymbol) => {
    await open(coin);
    await w.world.chain.serve(coin, { stands: true });
    onTestFinished(async () => {
      await w.world.chain.serve(coin);
      await refresh();
    });
  };
  // Lets the server hear of everything, mines the payments and checks that the program's own
  // records of them are marked as taken.
  const catchUp = async (...txids: string[]) => {
    await w.world.chain.serve(current().symbol);
    for (const txid of txids) await mine(txid);
    expect(current().recent?.every(({ isTaken }) => isTaken)).toBe(true);
  };
  const inputs = ({ tx }: Awaited<ReturnType<typeof send>>) =>
    tx.transaction.inputs.map(({ prev_hash, prev_index }) => `${prev_hash}:${prev_index}`);

  test('bitcoin payments, a raw one and a bump take neither coins nor change addresses of each other', async () => {
    await open('btc', 'segwit');
    // Two coins, so that the second payment has one left that the first doesn't use.
    for (const _ of [1, 2]) await fund('100000');
    const { hex, decision, done, tx: rawTx } = await sign(form([to(OTHER, '0.0005')]));
    w.dispatch(cancelSignTx());
    decision.resolve(false);
    await done;
    await stand('btc');
    // The helper above has opened the normal account, so the one with the signed payment has to be
    // selected again.
    await open('btc', 'segwit');
    const before = BigInt(current().availableBalance);

    expect(await w.dispatch(pushRawTransaction(hex, current()))).toBe(true);
    await refresh();
    // The server still reports the old balance. The program subtracts the raw payment itself,
    // although it came without a form.
    expect(current().availableBalance).toBe(String(before - BigInt(rawTx.totalSpent)));
    const second = await send(form([to(OTHER, '0.0004')], { selectedFee: 'low' }));
    await refresh();
    const bump = await send(...(await composeBump(second.txid, 'normal')));
    await refresh();
    const third = await send(form([to(OTHER, '0.0001')]));
    await refresh();
    // The second payment is left out, because its bump may well spend the same coins. Among the
    // other three, a coin that occurs twice would make one of them invalid.
    const spent = [rawTx.transaction.inputs.map(({ prev_hash, prev_index }) => `${prev_hash}:${prev_index}`)];
    spent.push(inputs(bump), inputs(third));
    expect(new Set(spent.flat()).size).toBe(spent.flat().length);
    // A payment that happens to use up its inputs has none.
    const change = [hex, bump.hex, third.hex].flatMap((raw) =>
      readBitcoin(raw).outputs.flatMap(({ address }) => (address === OTHER ? [] : [address])),
    );
    expect(change.length).toBeGreaterThan(1);
    expect(new Set(change).size).toBe(change.length);
    // The bump stands for the second payment here too: counting both would subtract the same money
    // twice.
    const cost = [rawTx.totalSpent, bump.tx.totalSpent, third.tx.totalSpent].reduce(
      (sum, amount) => sum + BigInt(amount),
      0n,
    );
    expect(current().availableBalance).toBe(String(before - cost));
    expect(findTx(second.txid)).toBeUndefined();
    await catchUp(getTxid(hex, current()), bump.txid, third.txid);
    // Once the server knows the payments, its own count agrees with what the program had worked
    // out alone.
    expect(current().balance).toBe(String(before - cost));
  });

  test('another wallet of the same seed knows the coins that were spent', async () => {
    await open('btc', 'segwit');
    await fund('100000');
    await stand('btc');
    // Has the same addresses under another key, like a second wallet of the same seed. It starts
    // without recent payments, so what it knows later has come from the sender.
    const twin = { ...current(), deviceState: 'again', key: 'again', recent: undefined };
    w.dispatch({ type: '@account/create', payload: twin });
    const { txid, tx } = await send(form([to(OTHER, '0.0005')]));
    const later = { ...twin, deviceState: 'later', key: 'later' };
    w.dispatch({ type: '@account/create', payload: later });
    // Created after the payment, this wallet has missed the moment when others were told, and
    // takes over the recent payments on its own.
    w.dispatch(adoptRecentPayments(later));
    const [spent] = tx.transaction.inputs;
    for (const account of [twin, later]) {
      await w.dispatch(refreshAccount(account));
      const { utxo, recent } = w.getState().wallet.accounts.find(({ key }) => key === account.key)!;
      expect(recent?.map((payment) => payment.tx.txid)).toContain(txid);
      // The server still offers the spent coin to both. Keeping it would let them build a payment
      // that conflicts with the first.
      expect(utxo?.some((coin) => coin.txid === spent!.prev_hash && coin.vout === spent!.prev_index)).toBe(
        false,
      );
    }
    // Removed before the blocks are mined, so that later tests don't find two more owners of the
    // same addresses.
    w.dispatch({
      type: '@account/remove',
      payload: w.getState().wallet.accounts.filter(({ key }) => ['again', 'later'].includes(key)),
    });
    await catchUp(txid);
  });

  test('Ethereum payments count on, and tokens are gone once they are sent', async () => {
    await stand('eth');
    const { contract } = TOKENS.USDT;
    const balance = () => findAccountToken(current().tokens, contract)!.balance;
    const all = form([to(RECEIVERS.eth, '', contract)], { setMaxOutputId: 0 });
    const first = await send(all);
    await refresh();
    // The server still reports the tokens. The pending transfer is subtracted, so the same form
    // now lacks funds instead of being signed again.
    expect([balance(), (await payer.compose(all))?.normal?.type]).toEqual(['0', 'error']);
    const second = await send(form([to(RECEIVERS.eth, '0.001')]));
    const [one, two] = [first, second].map(({ hex }) => EthereumTx.from(hex).nonce);
    expect(two).toBe(one! + 1);
    await catchUp(first.txid, second.txid);
    expect(balance()).toBe('0');
  });

  test.each([
    ['btc', 'sendTransaction'],
    ['eth', 'sendTransaction'],
  ] as const)('a %s payment that nobody has after ten minutes is free again', async (coin, method) => {
    await open(coin);
    const { availableBalance } = current();
    const values = form([to(RECEIVERS[coin], '0.001')]);
    w.dispatch(saveDraft(current().key, values));
    // The line is cut on each push, so nobody learns whether the server has the payment. Sending
    // still ends as a success, with the payment in doubt.
    await w.world.chain.control(coin, 'fault', { fault: 'close', method, times: 20 });
    const { txid } = await send(values);
    await refresh();
    expect(w.getState().wallet.send.drafts[current().key]).toBeUndefined();
    // As long as there is doubt, the money counts as spent, or a second payment could use it too.
    expect(current().availableBalance).not.toBe(availableBalance);
    const now = Date.now();
    // Moves the clock on by ten minutes instead of waiting. The real time is read first, as the
    // mock replaces it.
    vi.spyOn(Date, 'now').mockImplementation(() => now + 600_000);
    onTestFinished(() => void vi.restoreAllMocks());
    await refresh();
    await expect.poll(lastToast).toMatchObject({ type: 'tx-lost', txid });
    await w.world.chain.control(coin, 'heal');
    await refresh();
    // Amount, recent payments and history are as they were before the payment.
    expect([current().availableBalance, current().recent, findTx(txid)]).toEqual([
      availableBalance,
      [],
      undefined,
    ]);
    // The form returns as a draft, equal to the one that was sent, so the user can try again.
    expect(w.getState().wallet.send.drafts[current().key]).toEqual(values);
    expect((await w.world.mine(coin)).pending).toEqual([]);
  });
});

test('a bitcoin payment that servers drop for its low fee keeps its coins, and a fee bump leads on', async () => {
  await open('btc');
  const { txid } = await sendPending(form([to(OTHER, '0.001')], { selectedFee: 'low' }));
  const { availableBalance } = current();
  const now = Date.now();
  vi.spyOn(Date, 'now').mockImplementation(() => now + 600_000);
  onTestFinished(() => void vi.restoreAllMocks());
  await refresh();
  // Takes the payment from the server's pool, as happens when a pool has no room for low fees. The
  // fault that follows has the next push refused.
  await w.world.chain.control('btc', 'drop', txid);
  await w.world.chain.control('btc', 'fault', { fault: 'error', method: 'sendTransaction' });
  const asked = w.calls.length;
  await refresh();
  // What spends its change would be refused with it.
  expect(current().utxo?.map((coin) => coin.txid)).not.toContain(txid);
  await expect
    .poll(() => w.calls.slice(asked).map(({ method }) => method))
    .toContain('blockchainGetTransactions');
  await refresh();
  // The newest toast is still that of the sending: the payment isn't told as lost, although it is
  // over ten minutes old and the server lacks it.
  expect(lastToast()).toMatchObject({ type: 'tx-sent', txid });
  expect(current().availableBalance).toBe(availableBalance);
  await expect.poll(async () => (await w.world.chain.state('btc')).pending).toContain(txid);
  await w.world.chain.control('btc', 'drop', txid);
  // The original is gone from the pool once more, and the bump works all the same, as it is built
  // from what the program remembers.
  await mine((await send(...(await composeBump(txid, 'high')))).txid);
  expect(findTx(txid)).toBeUndefined();
});

describe('money between own accounts is in one of them', () => {
  /** What both can call theirs, with the fee that is on its way. */
  const pay = async (coin: 'btc' | 'eth') => {
    // Read through a function each time, since the account in the state is replaced with every
    // change.
    const receiver = () => w.account(coin, coin === 'eth' ? 1 : 0, coin === 'eth' ? 'normal' : 'legacy');
    await open(coin);
    const free = () => BigInt(current().availableBalance) + BigInt(receiver().availableBalance);
    const address = receiver().addresses?.unused[0]?.address ?? receiver().descriptor;
    const before = free();
    const { txid, tx } = await send(form([to(address, '0.002')]));
    const rows = () => w.getState().wallet.transactions.transactions[receiver().key] ?? [];
    const isShown = () => rows().some((row) => row?.txid === txid);
    // Money that moves between own accounts costs the fee and nothing else, so that is all the sum
    // may lose.
    return { txid, receiver, free, before, after: before - BigInt(tx.fee), address, isShown };
  };

  test('while servers lack the payment for its low fee, and once a block has its bump', async () => {
    const { txid, receiver, free, before, after, address, isShown } = await pay('btc');
    // Counts how often the receiver was told. It must stay at one although the payment vanishes
    // from the server and comes back.
    const countTold = () =>
      w
        .getState()
        .notifications.filter(
          (entry) =>
            entry.type === 'tx-received' && entry.txid === txid && entry.descriptor === receiver().descriptor,
        ).length;
    await expect.poll(() => [free(), countTold()]).toEqual([after, 1]);
    const refuse = { fault: 'error', method: 'sendTransaction', times: 50 };
    await w.world.chain.control('btc', 'fault', refuse);
    await w.world.chain.control('btc', 'drop', txid);
    // Refreshes the receiver before and after the sender, so that neither order may lose the
    // amount or count it twice.
    for (const account of [receiver(), current(), receiver()]) await w.dispatch(refreshAccount(account));
    expect([free(), isShown()]).toEqual([after, true]);
    // The address has been used even though the server no longer knows by what, so it isn't
    // offered for another payment.
    expect(receiver().addresses!.unused.map((own) => own.address)).not.toContain(address);
    // A server that lacks the payment would refuse what spends it.
    expect(receiver().utxo!.map((coin) => coin.txid)).not.toContain(txid);

    await w.world.chain.control('btc', 'heal');
    await refresh();
    await expect.poll(async () => (await w.world.chain.state('btc')).pending).toContain(txid);
    await w.dispatch(refreshAccount(receiver()));
    expect([free(), countTold()]).toEqual([after, 1]);

    const bump = await send(...(await composeBump(txid, 'high')));
    const left = before - BigInt(bump.tx.fee);
    // The receiver's entry for the original is gone, and the sum now lacks the bump's fee in place
    // of the old one.
    await expect.poll(() => [free(), isShown()]).toEqual([left, false]);
    await mine(bump.txid);
    await w.dispatch(refreshAccount(receiver()));
    expect([free(), BigInt(current().balance) + BigInt(receiver().balance)]).toEqual([left, left]);
  });

  test.each(['btc', 'eth'] as const)(
    'while a payment of %s is in doubt, and once it is lost',
    async (coin) => {
      await w.world.chain.control(coin, 'fault', { fault: 'close', method: 'sendTransaction', times: 50 });
      const { txid, free, before, after, isShown } = await pay(coin);
      // In doubt, the payment counts on both sides: gone from the sender and shown at the
      // receiver.
      await expect.poll(() => [free(), isShown()]).toEqual([after, true]);
      const now = Date.now();
      vi.spyOn(Date, 'now').mockImplementation(() => now + 600_000);
      onTestFinished(() => void vi.restoreAllMocks());
      await refresh();
      await expect.poll(lastToast).toMatchObject({ type: 'tx-lost', txid });
      await refresh();
      // Once lost, it is undone on both sides. Undoing just one would make the sum too high or too
      // low by 0.002.
      await expect.poll(() => [free(), isShown()]).toEqual([before, false]);
      await w.world.chain.control(coin, 'heal');
    },
  );
});

/** As a node does whose price it doesn't pay any more. */
const dropForGood = async (txid: string) => {
  // Refuses pushes before the payment is dropped, so that it can't be brought back in between.
  // This lasts until the test heals the server.
  await w.world.chain.control('eth', 'fault', { fault: 'error', method: 'sendTransaction', times: 50 });
  await w.world.chain.control('eth', 'drop', txid);
  await refresh();
};

test('an Ethereum payment that a server drops is told as lost, until others bring it back', async () => {
  await open('eth');
  const values = form([to(RECEIVERS.eth, '0.001')]);
  const { key } = current();
  w.dispatch(saveDraft(key, values));
  const { txid, hex } = await sendPending(values);
  const sale = createTrade([], 'sell', { orderId: 'dropped', txid }, current());
  w.dispatch(updateTrade({ ...sale, txid }));
  const { availableBalance } = current();
  // Gives the four signs of a loss together: the notification, the trade's txid, the draft, and
  // whether the amount is still that of the pending payment.
  const look = () => [
    w.getState().notifications.some((entry) => entry.type === 'tx-lost' && entry.txid === txid),
    selectTrade(w.getState(), sale.key)?.txid,
    w.getState().wallet.send.drafts[key],
    current().availableBalance === availableBalance,
  ];
  const now = Date.now();
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now + 600_000);
  onTestFinished(() => void vi.restoreAllMocks());
  await refresh();
  // A node that has only just started takes it again.
  await w.world.chain.control('eth', 'drop', txid);
  await refresh();
  await expect.poll(async () => (await w.world.chain.state('eth')).pending).toContain(txid);
  await refresh();
  // The server has taken the payment again, so no loss was told and the trade and the amount are
  // unchanged.
  expect(look()).toEqual([false, txid, undefined, true]);
  clock.mockImplementation(() => now + 1_200_000);
  // Runs twice, since a payment that has come back can be lost again and must be told and undone
  // like the first time.
  for (const _ of ['its loss', 'another one']) {
    await dropForGood(txid);
    // The loss is told, the trade has no payment, the form is a draft again and the money is back,
    // which is why the last sign is false.
    await expect.poll(look).toEqual([true, undefined, values, false]);
    await w.world.chain.control('eth', 'heal');
    const others = await connect(`${w.world.chain.url}/eth/websocket`);
    // Pushed by a client other than the wallet. The next refresh finds the payment and takes back
    // each sign of its loss, the draft included.
    expect(await others.ask('sendTransaction', { hex })).toEqual({ result: txid });
    others.close();
    await refresh();
    expect(look()).toEqual([false, txid, undefined, true]);
  }
  expect(w.dismissed).toContain(w.toasts.findLast(({ entry }) => entry.type === 'tx-lost')!.entry.id);
  await mine(txid);
});

test('a bump of a payment that is lost meanwhile takes over its trade all the same', async () => {
  await open('eth');
  const { key } = current();
  const values = form([to(RECEIVERS.eth, '0.001')]);
  w.dispatch(saveDraft(key, values));
  const { txid } = await sendPending(values);
  const sale = createTrade([], 'sell', { orderId: 'bumped', txid }, current());
  w.dispatch(updateTrade({ ...sale, txid }));
  const getTrade = () => selectTrade(w.getState(), sale.key);
  const now = Date.now();
  vi.spyOn(Date, 'now').mockImplementation(() => now + 600_000);
  onTestFinished(() => void vi.restoreAllMocks());
  await refresh();
  // Stops at the review, so the original can be lost while its bump is signed but not sent.
  const bump = await sign(...(await composeBump(txid, 'normal')));
  await dropForGood(txid);
  // The loss has cut the tie between trade and payment before the bump is sent, so the bump can't
  // find the trade by the current txid.
  await expect.poll(() => getTrade()?.txid).toBeUndefined();
  await w.world.chain.control('eth', 'heal');
  bump.decision.resolve(true);
  await bump.done;
  await refresh();
  const next = getTxid(bump.hex, current());
  // The trade follows the bump, and the draft that the loss had brought back is gone, so the user
  // isn't led to pay twice.
  expect([getTrade()?.txid, w.getState().wallet.send.drafts[key]]).toEqual([next, undefined]);
  await mine(next);
});

describe('the push', () => {
  // The last column is the place of the transaction's hash in the answer, which the first test
  // spoils.
  const PUSHES = [
    ['btc', 'sendTransaction', 'result'],
    ['eth', 'sendTransaction', 'result'],
    ['xrp', 'submit', 'result.tx_json.hash'],
  ] as const;

  test.each(PUSHES)(
    'of %s has succeeded when only its answer is lost or spoilt',
    async (coin, method, field) => {
      await open(coin);
      // In the first case the answer doesn't arrive, in the second it names a wrong hash. The
      // server has the payment both times, so the txid from the signed bytes must be reported.
      for (const fault of [{ fault: 'lost' }, { fault: 'alter', field }]) {
        await w.world.chain.control(coin, 'fault', { ...fault, method });
        const { txid } = await send(form([to(RECEIVERS[coin], '0.001')]));
        expect(lastToast()).toMatchObject({ type: 'tx-sent', txid });
        await mine(txid);
      }
    },
  );

  test.each(PUSHES.slice(0, 2))(
    'of %s is repeated over new lines, then in doubt, and with the next refreshes',
    async (coin, method) => {
      await open(coin);
      // Two cut lines are overcome within the same push. The three cuts further down are more than
      // it tries, and the payment ends in doubt.
      await w.world.chain.control(coin, 'fault', { fault: 'close', method, times: 2 });
      await mine((await send(form([to(RECEIVERS[coin], '0.001')]))).txid);

      const { availableBalance } = current();
      const { hex, decision, done } = await sign(form([to(RECEIVERS[coin], '0.001')]));
      await w.world.chain.control(coin, 'fault', { fault: 'close', method, times: 3 });
      decision.resolve(true);
      const txid = getTxid(hex, current());
      // A doubtful push counts as a success that is still open: it isn't reported as failed,
      // because the server may have it after all.
      expect(await done).toMatchObject({ success: true, payload: { txid }, isOpen: true });
      expect(lastToast()).toMatchObject({ type: 'tx-push-unknown', txid });
      expect(findTx(txid)).toBeDefined();
      // The amount is held back although no server has confirmed the payment, so that it can't be
      // spent again.
      expect(BigInt(current().availableBalance)).toBeLessThan(BigInt(availableBalance));

      // After so many lost lines, the next one may have to wait.
      await expect
        .poll(async () => (await w.world.chain.state(coin)).pending, { timeout: 60_000 })
        .toContain(txid);
      await mine(txid);
    },
  );

  test('of a text that is no transaction has failed', async () => {
    await open('btc');
    expect(await w.dispatch(pushRawTransaction('00', current()))).toBe(false);
    expect(lastToast()).toMatchObject({ type: 'sign-tx-error' });
  });

  test("can't be cancelled, and a refresh that overtakes it is not counted twice", async () => {
    await open('btc');
    const before = BigInt(current().availableBalance);
    const { decision, done, tx } = await sign(form([to(OTHER, '0.001')]));
    // Holds the push for a second, which leaves time to try the cancelling while it is on its way.
    await w.world.chain.control('btc', 'fault', { fault: 'delay', method: 'sendTransaction', ms: 1000 });
    decision.resolve(true);
    await w.until(({ wallet }) => wallet.send.isPushing);
    w.dispatch(cancelSignTx());
    // The review is still open, so the cancelling had no effect: what is being sent can't be
    // called back.
    expect(w.getState().modal.context).toBe('@modal/context-user');
    expect(await done).toMatchObject({ success: true });
    // The amount is subtracted once, whether the server's news or the push's answer comes first.
    expect(current().availableBalance).toBe(String(before - BigInt(tx.totalSpent)));
    expect(w.getState().modal.context).toBe('@modal/context-none');
  });

  test.each(['getTransaction', 'sendTransaction'])(
    'after a refused %s, the account is looked at again',
    async (method) => {
      await open('btc');
      await fund('500000');
      // Also from the coin that has just come: the program itself remembers the payments behind others.
      const values = form([to(OTHER)], { setMaxOutputId: 0 });
      const tx = (await payer.compose(values))?.normal as FinalTx;
      await w.until(({ orvel }) => !orvel.locks.length);
      await w.world.chain.control('btc', 'fault', { fault: 'error', method, times: 20 });
      onTestFinished(async () => void (await w.world.chain.control('btc', 'heal')));
      // Confirms the review whenever one is open. Signing may fail before that, so the test can't
      // simply wait for it.
      const decide = () => {
        const { modal } = w.getState();
        if (modal.context === '@modal/context-user' && modal.payload.type === 'review-transaction')
          modal.payload.decision.resolve(true);
      };
      const deciding = setInterval(decide, 50);
      const response = await w.dispatch(signAction(values, tx)).finally(() => clearInterval(deciding));
      expect(response?.success).not.toBe(true);
      // Starts from the last attempt to sign or push, so that account requests made before the
      // failure don't count.
      const failed = w.calls.findLastIndex(({ method }) => /^(sign|push)Transaction$/.test(method));
      await expect.poll(() => w.calls.slice(failed).map(({ method }) => method)).toContain('getAccountInfo');
    },
  );

  test('never happens when the device is unplugged during the review', async () => {
    await open('btc');
    const { done } = await sign(form([to(OTHER, '0.001')]));
    const calls = w.calls.length;
    // Later steps need the device, so it is plugged in and its accounts are found again, even when
    // the test fails.
    onTestFinished(async () => {
      await w.host.device.control('plug');
      await w.discover();
    });
    await w.host.device.control('unplug');
    // The signing ends without a result and the signed payment is discarded, so nothing is left
    // that a later confirmation could send.
    expect(await done).toBeUndefined();
    expect(w.getState().wallet.send.signedTx).toBeUndefined();
    expect(w.calls.slice(calls).map(({ method }) => method)).not.toContain('pushTransaction');
  });
});
