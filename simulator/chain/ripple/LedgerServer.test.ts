/*
 * Checks the simulated XRP chain from both ends: a client submits signed payments and reads
 * accounts, while chain.control funds accounts, sets the fee and closes ledgers. A payment shows
 * in the "current" state once it is submitted and in the "validated" one only after a ledger is
 * mined. The tests share one chain and one connection, so each draws new accounts and counts
 * ledgers from the height it is given.
 */
import { encode, encodeForSigning } from 'ripple-binary-codec';
import { deriveAddress, deriveKeypair, generateSeed, sign } from 'ripple-keypairs';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { connect } from '../client.ts';
import { type StartedChain, startChain } from '../startChain.ts';

let chain: StartedChain;
let client: Awaited<ReturnType<typeof connect>>;
beforeAll(async () => {
  chain = await startChain();
  client = await connect(`${chain.url}/xrp`, 'command');
});
afterAll(async () => {
  client.close();
  await chain.stop();
});

const newAccount = () => {
  const { privateKey, publicKey } = deriveKeypair(generateSeed());
  const address = deriveAddress(publicKey);
  // Amounts are in drops, as texts. The fields in `more` come last, so they can add to the payment
  // or replace a part of it.
  const pay = (Destination: string, Amount: string, Sequence: number, more = {}) => {
    const tx = {
      TransactionType: 'Payment' as const,
      Account: address,
      Destination,
      Amount,
      Fee: '12',
      Sequence,
      SigningPubKey: publicKey,
      ...more,
    };
    // The signature covers the payment without its TxnSignature, which is why that field is only
    // added for the final encoding.
    return encode({ ...tx, TxnSignature: sign(encodeForSigning(tx), privateKey) });
  };
  return { address, pay };
};

/**
 * Gives the error's code in place of the account when the request fails, so that one helper serves
 * both kinds of expectation.
 */
const balance = async (account: string, ledger_index = 'validated') => {
  const { result, error } = await client.ask('account_info', { account, ledger_index });
  return error ?? result.account_data;
};

test('an account is opened, pays and is told of both', async () => {
  const [own, other] = [newAccount(), newAccount()];
  expect(await balance(own.address)).toBe('actNotFound');
  // One drop below the 10000000 that opens an account, so the payment must fail and leave the
  // account unknown.
  await expect(chain.control('xrp', 'pay', { address: own.address, amount: '9999999' })).rejects.toThrow();
  await client.ask('subscribe', { streams: ['ledger'], accounts_proposed: [own.address] });
  await chain.control('xrp', 'pay', { address: own.address, amount: '50000000' });
  expect(await balance(own.address)).toBe('actNotFound');
  const { height } = await chain.control('xrp', 'mine', 1);
  const { Balance, Sequence } = await balance(own.address);
  expect(Balance).toBe('50000000');

  const submit = async (blob: string) => (await client.ask('submit', { tx_blob: blob })).result;
  const blob = own.pay(other.address, '20000000', Sequence);
  // Changes a single hex digit and keeps the length. The destination field takes the last 44
  // digits, so this one falls in the sender's account, which the signature covers.
  const broken = `${blob.slice(0, -50)}${blob.at(-50) === '0' ? '1' : '0'}${blob.slice(-49)}`;
  expect((await submit(broken)).engine_result).not.toBe('tesSUCCESS');
  // Would leave 50000000 - 45000000 - 12 = 4999988, less than the reserve. The refusal uses up
  // neither fee nor sequence, as the next payment has the same Sequence and succeeds.
  expect((await submit(own.pay(other.address, '45000000', Sequence))).engine_result).toBe(
    'tecUNFUNDED_PAYMENT',
  );
  const { engine_result, tx_json } = await submit(blob);
  expect(engine_result).toBe('tesSUCCESS');
  expect((await submit(blob)).engine_result).toBe('tefPAST_SEQ');
  expect(await balance(own.address, 'current')).toMatchObject({
    Balance: '29999988',
    Sequence: Sequence + 1,
  });
  expect(await balance(own.address)).toMatchObject({ Balance: '50000000' });

  await chain.control('xrp', 'mine', 1);
  expect(await balance(own.address)).toMatchObject({ Balance: '29999988' });
  // The whole list is compared, so it also shows that refused payments cause no notice. Each
  // accepted one is told twice, first as proposed without a ledger and then as validated, ahead of
  // the close of its ledger.
  expect(client.notices.map(({ type, validated, ledger_index }) => [type, validated, ledger_index])).toEqual([
    ['transaction', false, undefined],
    ['transaction', true, height],
    ['ledgerClosed', undefined, height],
    ['transaction', false, undefined],
    ['transaction', true, height + 1],
    ['ledgerClosed', undefined, height + 1],
  ]);

  // The newest payment comes first. The marker leads on to the older one, and is absent after that
  // as nothing is left.
  const first = (await client.ask('account_tx', { account: own.address, limit: 1 })).result;
  expect(first.transactions).toMatchObject([{ tx: { hash: tx_json.hash }, validated: true }]);
  const { marker } = first;
  const second = (await client.ask('account_tx', { account: own.address, limit: 1, marker })).result;
  expect(second).toMatchObject({ transactions: [{ tx: { Amount: '50000000' } }] });
  expect(second.marker).toBeUndefined();
});

test('what was turned down for now goes out later, unless its sender forbids it', async () => {
  const [own, other] = [newAccount(), newAccount()];
  await chain.control('xrp', 'pay', { address: own.address, amount: '50000000' });
  await chain.control('xrp', 'mine', 1);
  const { Sequence } = await balance(own.address);
  const submit = async (amount: string, fail_hard?: boolean) => {
    const tx_blob = own.pay(other.address, amount, Sequence);
    const { engine_result, kept } = (await client.ask('submit', { tx_blob, fail_hard })).result;
    return [engine_result, kept];
  };
  // Payments here offer a fee of 12, so 13 is just enough to have them turned down.
  await chain.control('xrp', 'fee', '13');
  expect(await submit('20000000', true)).toEqual(['telINSUF_FEE_P', false]);
  expect(await submit('10000000')).toEqual(['telINSUF_FEE_P', true]);
  await chain.control('xrp', 'mine', 1);
  // The fee stays at 10 for the later tests, whose payments offer 12 too.
  await chain.control('xrp', 'fee', '10');
  await chain.control('xrp', 'mine', 2);
  // Both payments had the same Sequence; the amount tells that the kept one arrived and not the
  // one sent with fail_hard.
  expect(await balance(other.address)).toMatchObject({ Balance: '10000000' });
});

test('a receiver may demand a tag, and owned objects raise the reserve', async () => {
  const [own, exchange] = [newAccount(), newAccount()];
  for (const { address } of [own, exchange])
    await chain.control('xrp', 'pay', { address, amount: '50000000' });
  await chain.control('xrp', 'mine', 1);
  await chain.control('xrp', 'account', { address: exchange.address, requiresTag: true });
  await chain.control('xrp', 'account', { address: own.address, ownerCount: 3 });
  const { Sequence, OwnerCount } = await balance(own.address);
  expect([OwnerCount, (await balance(exchange.address)).Flags]).toEqual([3, 0x20000]);

  const submit = async (amount: string, more?: object) =>
    (await client.ask('submit', { tx_blob: own.pay(exchange.address, amount, Sequence, more) })).result;
  expect((await submit('1')).engine_result).toBe('tecDST_TAG_NEEDED');
  // The reserve is 10000000 and 2000000 for each of 3 objects, 16000000 in all. With the fee of
  // 12, 50000000 leaves 33999988 to spend, and this is one drop more. A tag of 0 counts as a tag.
  expect((await submit('33999989', { DestinationTag: 0 })).engine_result).toBe('tecUNFUNDED_PAYMENT');
  const { engine_result, tx_json } = await submit('33999988', { DestinationTag: 0 });
  expect(engine_result).toBe('tesSUCCESS');
  // Dropping the pending payment gives back both the amount and the sequence number.
  await chain.control('xrp', 'drop', tx_json.hash);
  expect(await balance(own.address, 'current')).toMatchObject({ Balance: '50000000', Sequence });
});

test('ledgers may pass a payment over, until it is too late for it', async () => {
  const own = newAccount();
  await chain.control('xrp', 'pay', { address: own.address, amount: '50000000' });
  const { height } = await chain.control('xrp', 'mine', 1);
  const { Sequence } = await balance(own.address);
  // The payment may enter a ledger up to height + 2. It still waits after the first ledger passes
  // it over, and is forgotten after the second, as the next would be height + 3.
  const tx_blob = own.pay(newAccount().address, '20000000', Sequence, { LastLedgerSequence: height + 2 });
  const { engine_result, tx_json } = (await client.ask('submit', { tx_blob })).result;
  expect(engine_result).toBe('tesSUCCESS');
  expect((await chain.control('xrp', 'pass', 1)).pending).toEqual([tx_json.hash]);
  expect((await chain.control('xrp', 'pass', 1)).pending).toEqual([]);
  expect(await client.ask('tx', { transaction: tx_json.hash })).toMatchObject({ error: 'txnNotFound' });
});
