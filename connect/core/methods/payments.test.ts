/*
 * Pays from accounts of each purpose to four kinds of address on a regtest chain, over three kinds
 * of connection. A case funds its account, composes, signs and pushes a transaction, then mines a
 * block and reads the account again. Purposes have separate paths, so cases that share a wallet
 * don't change each other's balance.
 */
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { startWallet, succeed, type Wallet } from '../../test/startWallet.ts';

const coin = 'regtest';
/** Somebody's, of every kind. */
const RECEIVERS = [
  'mipcBbFg9gMiCh81Kj8tqqdgoZub1ZJRfn',
  '2MzQwSSnBHWHqSAqtTVQ6v47XtaisrJa1Vc',
  'bcrt1q2r7v422gsjl4lw99jvasqmm65qc3dqeqdrx3vk',
  'bcrt1p0xlxvlhemja6c4dqv22uapctqupfhlxm9h8z3k2e72q4k9hcz7vqc8gma6',
];

describe.each([
  ['the current protocol', {}, [44, 49, 84, 86]],
  ['the older protocol', { model: 'ilvar', firmware: '1.9.3' }, [44, 49, 84]],
  ['direct USB', { transport: 'usb' }, [84]],
] as const)('with %s', (_, options, purposes) => {
  let wallet: Wallet;
  beforeAll(async () => {
    wallet = await startWallet(options);
  });
  afterAll(() => wallet.stop());

  test.each(purposes)(
    'an account of purpose %i pays to every kind of address',
    async (purpose) => {
      const { connect, chain, getAccount } = wallet;
      const path = `m/${purpose}'/1'/0'`;
      const account = await wallet.fund(path, ['300000', '70000']);
      const outputs = RECEIVERS.map((address) => ({ address, amount: '80000' }));
      const { transaction, fee } = await wallet.compose(account, outputs);
      const { txid } = await succeed(connect.signTransaction({ coin, ...transaction, push: true }));

      // The server has checked the scripts and the signatures.
      expect(await chain.state(coin)).toMatchObject({ pending: [txid] });
      await chain.control(coin, 'mine', 1);
      const { balance, addresses } = await getAccount(path);
      // The account held 300000 + 70000 = 370000. Four payments take 320000, which leaves 50000
      // less the fee, paid back to the first change address.
      expect(balance).toBe(String(370_000 - 4 * 80_000 - Number(fee)));
      expect(addresses!.change[0]).toMatchObject({ transfers: 1 });
    },
    60_000,
  );
});
