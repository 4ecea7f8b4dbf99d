/// <reference path="../../../simulator/device/signing/bitcore-lib.d.ts" />
import { p2pkh, p2sh, p2wpkh } from '@scure/btc-signer';
import bitcore from 'bitcore-lib';
import { getBytes, verifyMessage } from 'ethers';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type StartedWallet, startWallet } from '../../testing/startWallet.ts';
import { goto } from '../router/goto.ts';
import { signMessageAction, verifyMessageAction } from './signMessageActions.ts';

/**
 * The line break has the test cover a message of more than one line.
 */
const MESSAGE = 'This address is mine.\nAnna';

let wallet: StartedWallet;
// One wallet serves all tests of the file. Its accounts have to be discovered before a test can
// look them up.
beforeAll(async () => {
  wallet = await startWallet({ networks: ['btc', 'eth', 'xrp'] });
  await wallet.discover();
});
afterAll(() => wallet.stop());

/**
 * The actions take the coin from the selected account, so a test has to open one first. The path
 * to sign with is passed separately, which is why the bitcoin rows can share one page.
 */
const open = (symbol: 'btc' | 'eth' | 'xrp') =>
  wallet.dispatch(goto('wallet-sign-verify', { symbol, accountIndex: 0 }));
/**
 * Toasts pile up over the tests, so only the newest tells about the last call.
 */
const lastToast = () => wallet.toasts.at(-1)?.entry;

// The number is the lowest header byte of a signature for that address type with a compressed key.
test.each([
  ['legacy', 31, (key: Uint8Array) => p2pkh(key)],
  ['segwit', 35, (key: Uint8Array) => p2sh(p2wpkh(key))],
  ['normal', 39, (key: Uint8Array) => p2wpkh(key)],
] as const)(
  'other libraries verify the signature of a %s bitcoin account',
  async (type, firstHeader, pay) => {
    await open('btc');
    const { path, address } = wallet.account('btc', 0, type).addresses!.unused[1]!;
    const signature = (await wallet.dispatch(signMessageAction(path, MESSAGE)))!;

    // The first byte tells the address type, and the library knows only the oldest.
    const bytes = Buffer.from(signature, 'base64');
    // For example, a segwit header of 40 becomes 40 - (39 - 31) = 32, the legacy header with the
    // same recovery id of 1.
    bytes[0]! -= firstHeader - 31;
    const { ECDSA, Signature } = bitcore.crypto;
    const key = ECDSA.recoverPublicKey(
      new bitcore.Message(MESSAGE).magicHash(),
      Signature.fromCompact(bytes),
    );
    // Recovery gives some key for almost any signature. Only the address built from it proves that
    // the key of this path signed this message.
    expect(pay(key.toBuffer()).address).toBe(address);

    await wallet.dispatch(verifyMessageAction(address, MESSAGE, signature));
    expect(lastToast()?.type).toBe('verify-message-success');
    await wallet.dispatch(verifyMessageAction(address, `${MESSAGE}!`, signature));
    expect(lastToast()?.type).toBe('verify-message-error');
  },
);

// The last column is what ethers hashes: a string as its UTF-8 text, an array as raw bytes. So
// 0xc0ffee counts as eight characters in one row and as three bytes in the other.
test.each([
  ['text', MESSAGE, false, MESSAGE],
  ['text that looks like data', '0xc0ffee', false, '0xc0ffee'],
  ['data', '0xc0ffee', true, getBytes('0xc0ffee')],
])('another library verifies an Ethereum signature of %s', async (_, message, hex, signed) => {
  await open('eth');
  const { path, descriptor } = wallet.account('eth');
  const signature = (await wallet.dispatch(signMessageAction(path, message, hex)))!;
  // The device's signature comes without the 0x that ethers needs.
  expect(verifyMessage(signed, `0x${signature}`)).toBe(descriptor);
  await wallet.dispatch(verifyMessageAction(descriptor, message, signature, hex));
  expect(lastToast()?.type).toBe('verify-message-success');
});

// The refusal comes from callDevice, before any method of the device is chosen.
test('an XRP account signs nothing', async () => {
  await open('xrp');
  expect(await wallet.dispatch(signMessageAction(wallet.account('xrp').path, MESSAGE))).toBeUndefined();
  expect(lastToast()).toMatchObject({ type: 'sign-message-error', error: 'Signing not supported' });
});
