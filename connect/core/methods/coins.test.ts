import { afterAll, beforeAll, expect, test } from 'vitest';
import { ZCASH_SIGN_PARAMS } from '../../constants/index.ts';
import { startWallet, succeed, type Wallet } from '../../test/startWallet.ts';

const COINS: [coin: string, path: string, options?: object][] = [
  ['bch', "m/44'/145'/0'"],
  ['btg', "m/49'/156'/0'"],
  ['dash', "m/44'/5'/0'"],
  ['dgb', "m/49'/20'/0'"],
  ['doge', "m/44'/3'/0'"],
  ['ltc', "m/84'/2'/0'"],
  ['nmc', "m/44'/7'/0'"],
  ['ppc', "m/44'/6'/0'"],
  ['vtc', "m/49'/28'/0'"],
  ['zec', "m/44'/133'/0'", ZCASH_SIGN_PARAMS],
];

let wallet: Wallet;
beforeAll(async () => {
  wallet = await startWallet({ coins: COINS.map(([coin]) => coin) });
});
afterAll(() => wallet.stop());

test.each(COINS)(
  '%s is paid with what was received',
  async (coin, path, options) => {
    const account = await wallet.fund(path, ['900000000', '900000000'], coin);
    const { address } = account.addresses!.unused[3]!;
    const payment = [{ address, amount: '1000000000' }];
    const { transaction } = await wallet.compose(account, payment, { coin, fee: '1000' });
    const signing = wallet.connect.signTransaction({ coin, ...transaction, ...options, push: true });
    const { txid } = await succeed(signing);
    expect((await wallet.chain.state(coin)).pending).toEqual([txid]);
  },
  60_000,
);
