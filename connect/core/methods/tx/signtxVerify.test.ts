/*
 * Checks that a signed transaction passes only if it matches the request. Transactions are built
 * by hand with `sign`, and keys come from a fixed seed through `getHDNode`, which answers as the
 * device would. The tests compare payments, change and data one output at a time, then the inputs
 * and the number of outputs, and finally the three outputs of a ticket.
 */
import { address, bip32, networks, payments, Transaction } from '@orvel/utxo';
import { expect, test } from 'vitest';
import type { BitcoinCoinInfo } from '../../../data/index.ts';
import { pathUtils } from '../../../utils/index.ts';
import { verifyTicketTx, verifyTx } from './signtxVerify.ts';
import type { TxInputType, TxOutputType } from './types.ts';

const wallet = bip32.fromSeed(new Uint8Array(32).fill(1));
const keyOf = (path: number[]) => path.reduce((node, index) => node.derive(index), wallet);
/**
 * Gives public keys only, as the verifier needs no more. For a five-step path it asks for the
 * first four steps and derives the last itself. The network is set before encoding because the
 * verifier decodes the text with that same network.
 */
const getHDNode = async (path: number[], { network }: BitcoinCoinInfo) => {
  const node = keyOf(path).neutered();
  node.network = network;
  return { xpub: node.toBase58() };
};
const change = (purpose: number) => pathUtils.getHDPath(`m/${purpose}'/0'/0'/1/3`);
const hash = keyOf(change(84)).identifier;
const somebody = '1BoatSLRHtKNngkdXEeobR76b53LETtpyT';
const inputs = [{ prev_hash: `${'00'.repeat(31)}01`, prev_index: 2 }] as TxInputType[];

const sign = (network: BitcoinCoinInfo['network'], outs: [value: string, script?: Uint8Array][]) => {
  const tx = new Transaction({ network });
  // A transaction stores the hash in reverse of the id as shown: the id ends in 01, so the 1 goes
  // into the first byte.
  const spent = new Uint8Array(32);
  spent[0] = 1;
  tx.ins = [{ hash: spent, index: 2, script: new Uint8Array(), sequence: 0, witness: [] }];
  tx.outs = outs.map(([value, script = new Uint8Array()]) => ({ value, script }));
  return tx.toHex();
};

const toSomebody = address.toOutputScript(somebody);
// Each row has the requested output, then the signed value and script, then the error, if one is
// due. A missing script is signed as an empty one, which passes for multisig because no script is
// expected there. The script type follows from the path, so a claimed PAYTOADDRESS under purpose
// 84 still has to be p2wpkh. The data row reads as opcode, push length 1, byte 9.
test.each<[string, TxOutputType, string, Uint8Array | undefined, string | undefined]>([
  ['a payment', { address: somebody, amount: '9' }, '9', toSomebody, undefined],
  ['data', { op_return_data: '09', amount: '0' }, '0', Uint8Array.of(0x6a, 1, 9), undefined],
  [
    'change, whatever script type it claims',
    { address_n: change(84), script_type: 'PAYTOADDRESS', amount: '9' },
    '9',
    payments.p2wpkh({ hash }).output,
    undefined,
  ],
  [
    'change to another kind of script',
    { address_n: change(84), amount: '9' },
    '9',
    payments.p2pkh({ hash }).output,
    'verifyTx: Output 0 scripts differ',
  ],
  [
    'what others sign too',
    { address: somebody, multisig: {} as never, amount: '9' },
    '9',
    undefined,
    undefined,
  ],
  [
    'another amount',
    { address: somebody, amount: '9' },
    '8',
    toSomebody,
    'verifyTx: Wrong output amount at output 0. Requested: 9, signed: 8',
  ],
  [
    'a shared account without its keys',
    { address_n: change(48), amount: '9' },
    '9',
    undefined,
    'deriveOutputScript: Unknown script type PAYTOMULTISIG',
  ],
])('%s', async (_, output, value, script, error) => {
  const { bitcoin: network } = networks;
  const verifying = verifyTx(getHDNode, inputs, [output], sign(network, [[value, script]]), {
    network,
  } as BitcoinCoinInfo);
  if (error) await expect(verifying).rejects.toMatchObject({ code: 'Runtime', message: error });
  else await verifying;
});

test('other inputs or more outputs than asked for are noticed without the device', async () => {
  const coinInfo = { network: networks.bitcoin } as BitcoinCoinInfo;
  const outputs = [{ address: somebody, amount: '9' }];
  // Fails if a key is asked for, so the errors below prove that inputs and output count are
  // compared first.
  const noDevice = () => Promise.reject(new Error('asked'));
  const verify = (spent: TxInputType[], serializedTx: string) =>
    verifyTx(noDevice, spent, outputs, serializedTx, coinInfo);
  const signed = sign(networks.bitcoin, [['9', toSomebody]]);
  for (const other of [{ prev_index: 1 }, { prev_hash: '02'.repeat(32) }]) {
    await expect(verify([{ ...inputs[0]!, ...other }], signed)).rejects.toThrow(
      'Input 0 spends another output',
    );
  }
  // Two outputs are signed where one was requested; the extra one must not slip through, whatever
  // it pays.
  const more = sign(networks.bitcoin, [['9', toSomebody], ['1']]);
  await expect(verify(inputs, more)).rejects.toThrow('verifyTx: Signed transaction outputs invalid length');
});

test('a ticket is what was asked for, output by output', async () => {
  // As in the records of coins
  const network = { ...networks.decred, wif: 0 };
  const coinInfo = { network } as BitcoinCoinInfo;
  const path = pathUtils.getHDPath("m/44'/42'/0'/0/0");
  const node = keyOf(path);
  node.network = network;
  const voter = node.identifier;
  const receiver = payments.p2pkh({ hash: voter, network }).address!;
  const outputs: TxOutputType[] = [
    { address: receiver, amount: '90' },
    { address_n: path, amount: '100' },
    { address: receiver, amount: '0' },
  ];
  // The commitment has a value of 0 and carries the requested amount inside its script instead.
  const signed = (amount: string) =>
    sign(network, [
      ['90', payments.sstxpkh({ hash: voter, network }).output],
      ['0', payments.sstxcommitment({ hash: voter, amount, network }).output],
      ['0', payments.sstxchange({ hash: voter, network }).output],
    ]);
  const verify = (requested: TxOutputType[], amount = '100') =>
    verifyTicketTx(getHDNode, inputs, requested, signed(amount), coinInfo);
  await verify(outputs);
  // With 101 in place of 100 only that script changes, hence an error about scripts and not about
  // the amount.
  await expect(verify(outputs, '101')).rejects.toThrow('verifyTicketTx: Output 1 scripts differ');
  // The submission still matches here, so the check gets as far as output 1, which must name a
  // path of the device and no address.
  await expect(verify([outputs[0]!, outputs[0]!, outputs[2]!])).rejects.toThrow(
    'verifyTicketTx: Output 1 should not have address.',
  );
});
