/*
 * Exports the history of a simulated Bitcoin account and compares the saved files with what the
 * chain holds. Before a test, 60 payments are put on the chain and the wallet discovers them,
 * which stores just the first page; the export has to fetch the rest. Files that the wallet saves
 * gather in wallet.files, in the order of the saves. The later tests delay, break or cut off the
 * server to show that a file is either whole or not written.
 */
import { RECEIVERS, SCENE_ACCOUNTS } from '@orvel/simulator';
import { parse } from 'csv-parse/sync';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type StartedWallet, startWallet } from '../../testing/startWallet.ts';
import { updateAccount } from '../account/accountActions.ts';
import { exportTransactions } from './exportTransactions.ts';

const own = SCENE_ACCOUNTS.everyday.descriptor;
/**
 * The payments follow one per day from 100 days ago, so the last, at index 59, is 41 days old and
 * none lies in the future.
 */
const START = Math.floor(Date.now() / 1000) - 100 * 86_400;

/** Three pages, oldest first; every fourth is a payment to a stranger. */
const PAST = Array.from({ length: 60 }, (_, index) => ({
  time: START + index * 86_400,
  ...(index % 4 === 3
    ? { from: own, to: RECEIVERS.btc, amount: `${50_000 + index}` }
    : { to: own, amount: `${1_000_000 + index}` }),
}));

/**
 * Works on the digits, without the rounding of floating point: '0.0005' becomes '0' + '00050000',
 * which is 50000n. More than 8 decimals would give a wrong result.
 */
const toSatoshis = (coins: string) => {
  const [whole, fraction = ''] = coins.split('.');
  return BigInt(whole + fraction.padEnd(8, '0'));
};

let wallet: StartedWallet;
beforeEach(async () => {
  wallet = await startWallet();
  // Has to come before the discovery, which is what makes the wallet read the chain.
  await wallet.world.chain.control('btc', 'past', PAST);
  await wallet.discover();
});
afterEach(() => wallet.stop());

test('the CSV holds the whole history as the chain has it, each label at its output', async () => {
  const account = wallet.account('btc');
  const { txid, targets } = wallet.transactions('btc').find((known) => known.targets[0]?.n === 1)!;
  // The transaction was picked because its first target is output 1, so 'Rent' has to show up and
  // the label of output 0 must not.
  const outputLabels = { [txid]: { 0: 'Not ours', 1: 'Rent' } };
  await wallet.dispatch(updateAccount({ ...account, metadata: { ...account.metadata, outputLabels } }));
  // Passes the record from before the labels were set. That will do, since the export uses it just
  // to find the current account and reads the labels there.
  await wallet.dispatch(exportTransactions(account, 'Bitcoin #1', 'csv'));

  const { name, content } = wallet.files[0]!;
  expect(name).toMatch(/^export-btc-\d{13}\.csv$/);
  // The file lists the newest first; reversed, its rows line up with PAST.
  const rows = parse<Record<string, string>>(await content.text(), {
    delimiter: ';',
    columns: true,
  }).reverse();
  expect(
    rows.map(({ Type, Total, Addresses }) => [Type, toSatoshis(Total!), Addresses!.includes(RECEIVERS.btc)]),
  ).toEqual(PAST.map(({ to, amount }) => [to === own ? 'RECV' : 'SENT', BigInt(amount), to !== own]));
  // A page of 100 holds all 60 transactions, so one answer is enough to compare with. It is newest
  // first, hence the second reversal below.
  const told = await wallet.host.connect.getAccountInfo({
    coin: 'btc',
    descriptor: own,
    details: 'txs',
    pageSize: 100,
  });
  expect(
    rows.map((row) => [row['Transaction ID'], toSatoshis(row.Fee!), row['Date & Time']]).reverse(),
  ).toEqual(
    told.success &&
      told.payload.history.transactions?.map((tx) => [
        tx.txid,
        BigInt(tx.fee),
        new Date(tx.blockTime! * 1000).toLocaleString('en-US'),
      ]),
  );
  // A payment that was sent costs its total and the fee, as the total leaves the fee out. The fee
  // of one received was paid by the sender.
  const changes = rows.map(({ Type, Total, Fee }) =>
    Type === 'RECV' ? toSatoshis(Total!) : -toSatoshis(Total!) - toSatoshis(Fee!),
  );
  expect(changes.reduce((sum, change) => sum + change)).toBe(BigInt(account.balance));
  expect(rows.find((row) => row['Transaction ID'] === txid)?.Addresses).toBe(
    `${targets[0]!.addresses![0]} (${targets[0]!.amount}) - Rent`,
  );
});

test('a payment that a refresh is just bringing is in the file', async () => {
  const save = () => wallet.dispatch(exportTransactions(wallet.account('btc'), 'Bitcoin #1', 'csv'));
  await save();
  // Slows the answers about the account, so that the second save starts while the refresh is still
  // at work.
  const fault = { fault: 'delay', method: 'getAccountInfo', ms: 500 };
  await wallet.world.chain.control('btc', 'fault', fault);
  await wallet.world.pay('btc', wallet.account('btc').addresses!.unused[0]!.address);
  await wallet.until(({ notifications }) => notifications.some(({ type }) => type === 'tx-received'));
  await save();
  const [before, after] = await Promise.all(wallet.files.map(({ content }) => content.text()));
  // A transaction takes one line of the file, so one more line is the new payment.
  expect(after!.split('\n').length).toBe(before!.split('\n').length + 1);
});

test('nothing is saved when a part of the history fails to load', async () => {
  // The wallet is still connected, so a failed first page isn't excused by what is stored, and the
  // load rejects before saveFile is reached.
  await wallet.world.chain.control('btc', 'fault', { fault: 'error', method: 'getAccountInfo', times: 10 });
  await expect(
    wallet.dispatch(exportTransactions(wallet.account('btc'), 'Bitcoin #1', 'csv')),
  ).rejects.toThrow();
  expect(wallet.files).toEqual([]);
});

test('without a server, only a whole history is saved', async () => {
  const goOffline = async () => {
    await wallet.world.chain.serve('btc', { refuses: true });
    // The stored list counts as whole only while the wallet knows that it is disconnected, so the
    // test has to wait for that.
    await wallet.until(({ wallet: { blockchain } }) => !blockchain.btc!.connected);
  };
  const save = () => wallet.dispatch(exportTransactions(wallet.account('btc'), 'Bitcoin #1', 'csv'));
  await goOffline();
  // 25 of the 60 transactions are stored at this point, and the other 35 can't be fetched.
  await expect(save()).rejects.toThrow();
  await wallet.world.chain.serve('btc', {});
  await save();
  await goOffline();
  // The save before this one has stored all 60, so the failure of the first page no longer
  // matters.
  await save();
  const [online, offline] = await Promise.all(wallet.files.map(({ content }) => content.text()));
  expect(offline).toBe(online);
});
