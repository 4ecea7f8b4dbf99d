import { encode } from 'cborg';
import type { DeviceMessage, Method } from '../../conversation.ts';
import { isAtLeast } from '../../isAtLeast.ts';
import { openEd25519 } from '../ed25519.ts';
import { confirmTransaction } from './confirmTransaction.ts';
import { type CardanoTransaction, encodeBody, hash256, signRegistration } from './transactionBody.ts';
import { signWitness, stakePaths, type Witness } from './witness.ts';

type Fields = DeviceMessage['message'];

const noAttributes = encode(new Map());

/** Signatures by the chain's numbers of their kinds, which are left out when empty. */
const witnessSet = (witnesses: Witness[]) => {
  const byron = witnesses.filter(({ chain_code }) => chain_code);
  const shelley = witnesses.filter(({ chain_code }) => !chain_code);
  const kinds: [number, unknown[]][] = [
    [0, shelley.map(({ pub_key, signature }) => [pub_key, signature])],
    [2, byron.map(({ pub_key, signature, chain_code }) => [pub_key, signature, chain_code, noAttributes])],
  ];
  return new Map(kinds.filter(([, list]) => list.length > 0));
};

const chunkSize = 512;

/** Before 2.4.2 the whole transaction came in one message and went back signed, in chunks. */
export const cardanoSignTx: Method = async (device, request) => {
  if (isAtLeast(device.firmware, [2, 0, 0], [2, 4, 2])) {
    device.fail('Failure_UnexpectedMessage', 'Unexpected message');
  }
  const keys = await openEd25519(device);
  const list = (name: string): Fields[] => request[name] ?? [];
  const parameters = request.auxiliary_data?.catalyst_registration_parameters;
  const registration = parameters && signRegistration(device, keys, parameters, request);
  const certificates = list('certificates').map((certificate) => ({
    certificate,
    owners: (certificate.pool_parameters?.owners ?? []) as Fields[],
    relays: (certificate.pool_parameters?.relays ?? []) as Fields[],
  }));
  const tx: CardanoTransaction = {
    head: request,
    inputs: list('inputs'),
    outputs: list('outputs').map((output) => ({ output, groups: output.token_bundle ?? [] })),
    certificates,
    withdrawals: list('withdrawals'),
    mint: [],
    auxiliaryHash: registration?.hash,
  };
  const body = encodeBody(device, keys, tx);
  const tx_hash = hash256(encode(body));
  await confirmTransaction(device, tx);

  const inputPaths = tx.inputs.map(({ address_n }) => address_n as number[]).filter((path) => path?.length);
  const paths = [...inputPaths, ...stakePaths(certificates, tx.withdrawals)];
  const distinct = new Map(paths.map((path) => [path.join('/'), path]));
  const witnesses = [...distinct.values()].map((path) => signWitness(keys, path, tx_hash));
  const signed = encode([body, witnessSet(witnesses), registration?.data ?? null]);
  let sent = 0;
  for (; signed.length - sent > chunkSize; sent += chunkSize) {
    const signed_tx_chunk = signed.slice(sent, sent + chunkSize);
    await device.ask('CardanoSignedTxChunk', { signed_tx_chunk }, 'CardanoSignedTxChunkAck');
  }
  return { type: 'CardanoSignedTx', message: { tx_hash, serialized_tx: signed.slice(sent) } };
};
