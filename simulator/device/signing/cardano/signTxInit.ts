import { encode } from 'cborg';
import type { Conversation, DeviceMessage, Method } from '../../conversation.ts';
import { isAtLeast } from '../../isAtLeast.ts';
import { openEd25519 } from '../ed25519.ts';
import { confirmTransaction } from './confirmTransaction.ts';
import { type AssetGroup, encodeBody, hash256, signRegistration } from './transactionBody.ts';
import { signWitness, stakePaths } from './witness.ts';

type Fields = DeviceMessage['message'];

/** The host sends the items in a fixed order; each is acknowledged with the answer that it waits for. */
const openItems = (device: Conversation) => {
  const acknowledge: DeviceMessage = { type: 'CardanoTxItemAck', message: {} };
  let reply = acknowledge;
  return {
    next: async (expected: string): Promise<Fields> => {
      const { type, message } = reply;
      reply = acknowledge;
      return (await device.ask(type, message, expected)).message;
    },
    answer: (type: string, message: Fields) => {
      reply = { type, message };
    },
  };
};

type Items = ReturnType<typeof openItems>;

const readMany = async <T>(count: number, read: () => Promise<T>): Promise<T[]> => {
  const list: T[] = [];
  while (list.length < count) list.push(await read());
  return list;
};

const readGroups = (device: Conversation, items: Items, count: number, wanted: 'amount' | 'mint_amount') =>
  readMany(count, async (): Promise<AssetGroup> => {
    const { policy_id, tokens_count } = await items.next('CardanoAssetGroup');
    const tokens = await readMany(tokens_count, () => items.next('CardanoToken'));
    const unwanted = wanted === 'amount' ? 'mint_amount' : 'amount';
    if (tokens.length === 0 || tokens.some((token) => token[wanted] == null || token[unwanted] != null)) {
      device.fail('Failure_DataError', 'Invalid token bundle');
    }
    return { policy_id, tokens };
  });

const readCertificate = async (items: Items) => {
  const certificate = await items.next('CardanoTxCertificate');
  const { owners_count = 0, relays_count = 0 } = certificate.pool_parameters ?? {};
  const owners = await readMany(owners_count, () => items.next('CardanoPoolOwner'));
  return {
    certificate,
    owners,
    relays: await readMany(relays_count, () => items.next('CardanoPoolRelayParameters')),
  };
};

export const cardanoSignTxInit: Method = async (device, head) => {
  if (!isAtLeast(device.firmware, [2, 0, 0], [2, 4, 2])) {
    device.fail('Failure_UnexpectedMessage', 'Unexpected message');
  }
  const keys = await openEd25519(device);
  const items = openItems(device);
  const inputs = await readMany(head.inputs_count, () => items.next('CardanoTxInput'));
  const outputs = await readMany(head.outputs_count, async () => {
    const output = await items.next('CardanoTxOutput');
    return { output, groups: await readGroups(device, items, output.asset_groups_count, 'amount') };
  });
  const certificates = await readMany(head.certificates_count, () => readCertificate(items));
  const withdrawals = await readMany(head.withdrawals_count, () => items.next('CardanoTxWithdrawal'));

  let auxiliaryHash: Uint8Array | undefined;
  if (head.has_auxiliary_data) {
    const { hash, catalyst_registration_parameters: parameters } = await items.next('CardanoTxAuxiliaryData');
    if ((hash == null) === (parameters == null)) device.fail('Failure_DataError', 'Invalid auxiliary data');
    const registration = parameters && signRegistration(device, keys, parameters, head);
    auxiliaryHash = hash ?? registration.hash;
    items.answer(
      'CardanoTxAuxiliaryDataSupplement',
      registration
        ? {
            type: 'CATALYST_REGISTRATION_SIGNATURE',
            auxiliary_data_hash: registration.hash,
            catalyst_signature: registration.signature,
          }
        : { type: 'NONE' },
    );
    await items.next('CardanoTxHostAck');
  }

  const mintCount: number = head.minting_asset_groups_count;
  if (mintCount > 0 && (await items.next('CardanoTxMint')).asset_groups_count !== mintCount) {
    device.fail('Failure_DataError', 'Invalid mint');
  }
  const mint = await readGroups(device, items, mintCount, 'mint_amount');

  const tx = { head, inputs, outputs, certificates, withdrawals, mint, auxiliaryHash };
  const hash = hash256(encode(encodeBody(device, keys, tx)));
  await confirmTransaction(device, tx);

  const signers: string[] = [];
  for (let i = 0; i < head.witness_requests_count; i += 1) {
    const { path } = await items.next('CardanoTxWitnessRequest');
    if (signers.includes(path.join('/'))) device.fail('Failure_DataError', 'Witness requested twice');
    signers.push(path.join('/'));
    items.answer('CardanoTxWitnessResponse', signWitness(keys, path, hash));
  }
  const missing = stakePaths(certificates, withdrawals).some((path) => !signers.includes(path.join('/')));
  if (missing && head.signing_mode !== 'MULTISIG_TRANSACTION') {
    device.fail('Failure_DataError', 'Missing witness request');
  }
  await items.next('CardanoTxHostAck');
  items.answer('CardanoTxBodyHash', { tx_hash: hash });
  await items.next('CardanoTxHostAck');
  return { type: 'CardanoSignTxFinished', message: {} };
};
