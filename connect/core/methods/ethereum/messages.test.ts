/*
 * Signs Ethereum messages on a hosted device and checks each signature twice: ethers recovers the
 * signer from the content that should have been signed, then the device verifies its own work. The
 * cases share one host, which is stopped after the last.
 */
import { verifyMessage } from 'ethers';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startHost } from '../../../test/startHost.ts';
import { succeed } from '../../../test/startWallet.ts';

const path = "m/44'/60'/0'/0/0";
const OWN = '0x9858EfFD232B4033E47d90003D41EC34EcaEda94';

let host: Awaited<ReturnType<typeof startHost>>;
beforeAll(async () => {
  host = await startHost();
  await host.connected();
});
afterAll(() => host.stop());

// The third column is what ethers gets. With hex, "0xabc" stands for the two bytes 0a and bc;
// without it, the same text is signed as five characters.
test.each([
  ['text', { message: 'Grüße' }, 'Grüße'],
  ['nothing', { message: '' }, ''],
  ['text that looks like bytes', { message: '0xabc' }, '0xabc'],
  ['bytes of which the first has one digit', { message: '0xabc', hex: true }, Uint8Array.of(0x0a, 0xbc)],
  ['text said to be bytes', { message: 'hello', hex: true }, 'hello'],
])('signs %s, and the device and an independent library know the signer', async (_, request, signed) => {
  const { connect } = host;
  const { address, signature } = await succeed(connect.ethereumSignMessage({ path, ...request }));
  expect([address, verifyMessage(signed, `0x${signature}`)]).toEqual([OWN, OWN]);

  const check = { ...request, address, signature: `0x${signature}` };
  expect(await succeed(connect.ethereumVerifyMessage(check))).toEqual({ message: 'Message verified' });
  // With hex, "0xabc0" is ab c0 instead of 0a bc, so the appended digit shifts the bytes as well.
  const forged = await connect.ethereumVerifyMessage({ ...check, message: `${request.message}0` });
  expect(forged).toMatchObject({ success: false, payload: { error: 'Invalid signature' } });
});
