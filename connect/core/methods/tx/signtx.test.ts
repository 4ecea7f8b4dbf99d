/*
 * Plays a scripted device against both signers and checks what they send back and what they
 * return. One test follows a whole signing with its pieces; the table then puts a single question
 * to a signer per case and expects either an exact answer or an exact error. Both go through
 * `play`, which records the messages and feeds the replies in order.
 */
import { describe, expect, test } from 'vitest';
import type { BitcoinCoinInfo } from '../../../data/index.ts';
import { signtx } from './signtx.ts';
import { signtxLegacy } from './signtx-legacy.ts';
import type { RefTransaction, TxInputType, TxOutputType } from './types.ts';

const inputs = [0, 1, 2].map((prev_index) => ({ prev_index })) as TxInputType[];
const outputs: TxOutputType[] = [{ address: 'A' }, { address: 'B' }];
/**
 * The two kinds of reference: the first has `bin_outputs`, the second `outputs`, and that decides
 * which questions it can answer. The first hash is in capitals while the cases ask for 'abcd', so
 * the lookup has to ignore case.
 */
const refTxs: RefTransaction[] = [
  {
    hash: 'ABCD',
    version: 4,
    lock_time: 0,
    branch_id: 7,
    extra_data: 'aabbccdd',
    inputs: [{ prev_hash: '01', prev_index: 9, script_sig: '', sequence: 0 }],
    bin_outputs: [{ amount: '5', script_pubkey: '51' }],
  },
  { hash: 'ef', version: 1, lock_time: 0, inputs, outputs },
];

/** Signs with a device that asks these questions; gives the answers and the result. */
const play = async (sign: typeof signtx, questions: object[]) => {
  const answers: unknown[] = [];
  // The closing reply ends the conversation after the last scripted question. If a script brings
  // its own TXFINISHED, this one is left over.
  const replies = [...questions, { request_type: 'TXFINISHED' }];
  const typedCall = async (type: string, _expected: string, message: object) => {
    answers.push([type, message]);
    return { type: 'TxRequest', message: replies.shift() };
  };
  const coinInfo = { name: 'Bitcoin' } as BitcoinCoinInfo;
  const signed = await sign(typedCall as never, inputs, outputs, refTxs, { lock_time: 3 }, coinInfo);
  return { signed, answers };
};

const ask = (request_type: string, tx_hash: string | null = null, more = {}) => ({
  request_type,
  details: { request_index: 0, tx_hash, ...more },
});
/**
 * Counted in bytes, not hex digits: of 'aabbccdd', offset 1 and length 2 give 'bbcc'.
 */
const chunk = { extra_data_offset: 1, extra_data_len: 2 };
const head = { version: 4, lock_time: 0, branch_id: 7, extra_data_len: 4 };

test('pieces and signatures come in any order, the last with the end', async () => {
  const serialized = (signature_index: number) => ({
    ...ask('TXINPUT'),
    serialized: { signature_index, signature: `s${signature_index}`, serialized_tx: `${signature_index}` },
  });
  const end = { request_type: 'TXFINISHED', serialized: { serialized_tx: 'ff' } };
  // Signatures are placed by their index, but the serialized pieces are joined as they arrive: 1,
  // 0, 2 and then 'ff' make '102ff'.
  const { signed, answers } = await play(signtx, [...[1, 0, 2].map(serialized), end]);
  expect(signed).toEqual({ signatures: ['s0', 's1', 's2'], serializedTx: '102ff' });
  const begin = { lock_time: 3, inputs_count: 3, outputs_count: 2, coin_name: 'Bitcoin' };
  expect(answers[0]).toEqual(['SignTx', begin]);
  // An index without a signature has to fail, or the result would lack one unnoticed.
  await expect(play(signtx, [{ serialized: { signature_index: 0 } }])).rejects.toThrow(
    'saveTxSignatures: Unexpected null in brenik:TxRequestSerialized signature.',
  );
});

/**
 * A null hash asks about the transaction being signed. A plain string is the expected error
 * message; a pair is the message type and its `tx`.
 */
type Case = [type: string, hash: string | null, expected: string | [answer: string, tx: object]];

describe.each<[typeof signtx, Case[]]>([
  [
    signtx,
    [
      ['TXMETA', 'abcd', ['TxAckPrevMeta', { ...head, inputs_count: 1, outputs_count: 1 }]],
      ['TXINPUT', 'abcd', ['TxAckPrevInput', { input: refTxs[0]!.inputs[0] }]],
      ['TXOUTPUT', 'abcd', ['TxAckPrevOutput', { output: refTxs[0]!.bin_outputs![0] }]],
      ['TXEXTRADATA', 'abcd', ['TxAckPrevExtraData', { extra_data_chunk: 'bbcc' }]],
      ['TXMETA', 'ef', ['TxAckPrevMeta', { version: 1, lock_time: 0, inputs_count: 3, outputs_count: 2 }]],
      ['TXORIGINPUT', 'ef', ['TxAckInput', { input: inputs[0] }]],
      ['TXORIGOUTPUT', 'ef', ['TxAckOutput', { output: outputs[0] }]],
      ['TXOUTPUT', null, ['TxAckOutput', { output: outputs[0] }]],
      ['TXMETA', null, 'requestSignedTxInfo: Cannot read TXMETA from signed transaction'],
      ['TXMETA', '99', 'requestPrevTxInfo: Requested unknown tx: 99'],
      ['TXINPUT', 'ef', 'requestPrevTxInfo: Requested unknown TXINPUT: ef'],
      ['TXORIGOUTPUT', 'abcd', 'requestPrevTxInfo: Requested unknown TXORIGOUTPUT: abcd'],
      ['TXEXTRADATA', 'ef', 'requestPrevTxInfo: No extra data for transaction ef'],
    ],
  ],
  [
    signtxLegacy,
    [
      ['TXMETA', 'abcd', ['TxAck', { ...head, inputs_cnt: 1, outputs_cnt: 1 }]],
      ['TXINPUT', 'abcd', ['TxAck', { inputs: [refTxs[0]!.inputs[0]] }]],
      ['TXOUTPUT', 'abcd', ['TxAck', { bin_outputs: refTxs[0]!.bin_outputs }]],
      ['TXEXTRADATA', 'abcd', ['TxAck', { extra_data: 'bbcc' }]],
      ['TXINPUT', null, ['TxAck', { inputs: [inputs[0]] }]],
      ['TXORIGINPUT', 'ef', 'requestPrevTxInfo: bin_outputs not set tx: ef'],
      ['TXORIGINPUT', 'abcd', 'requestPrevTxInfo: Unknown request type: TXORIGINPUT'],
    ],
  ],
])('%o answers', (sign, cases) => {
  test.each(cases)('%s of %s', async (type, hash, expected) => {
    const playing = play(sign, [ask(type, hash, chunk)]);
    if (typeof expected === 'string') {
      await expect(playing).rejects.toMatchObject({ code: 'Runtime', message: expected });
    } else {
      // The first message is SignTx, whose reply is the question, so the answer to it is at index
      // 1.
      expect((await playing).answers[1]).toEqual([expected[0], { tx: expected[1] }]);
    }
  });
});
