import type { DeviceMessage } from '../../conversation.ts';
import { path } from '../testDevice.ts';

export const hash = (size: number) => new Uint8Array(size).fill(size);
export const payment = path("m/1852'/1815'/0'/0/0");
export const staking = path("m/1852'/1815'/0'/2/0");
export const network = { protocol_magic: 764824073, network_id: 1 };
export const derivation_type = 'ICARUS_BRENIK';

export const message = (type: string, fields: DeviceMessage['message'] = {}) => ({
  type: `Cardano${type}`,
  message: fields,
});

export const head = {
  ...network,
  signing_mode: 'ORDINARY_TRANSACTION',
  inputs_count: 1,
  outputs_count: 1,
  fee: '170000',
  ttl: '7000000',
  certificates_count: 1,
  withdrawals_count: 1,
  has_auxiliary_data: true,
  witness_requests_count: 2,
  minting_asset_groups_count: 1,
  derivation_type,
};

const group = (token: DeviceMessage['message']) => [
  message('AssetGroup', { policy_id: hash(28), tokens_count: 1 }),
  message('Token', { asset_name_bytes: hash(4), ...token }),
];

export const catalyst = {
  voting_public_key: hash(32),
  staking_path: staking,
  reward_address_parameters: { address_type: 'REWARD', address_n_staking: staking },
  nonce: '22634813',
};

/** Everything that a transaction can hold but a pool, in the order in which the host sends it. */
export const items = () => [
  message('TxInput', { prev_hash: hash(32), prev_index: 1 }),
  message('TxOutput', {
    amount: '3000000',
    asset_groups_count: 1,
    address_parameters: { address_type: 'BASE', address_n: payment, address_n_staking: staking },
  }),
  ...group({ amount: '7' }),
  message('TxCertificate', { type: 'STAKE_DELEGATION', path: staking, pool: hash(28) }),
  message('TxWithdrawal', { path: staking, amount: '1000' }),
  message('TxAuxiliaryData', { catalyst_registration_parameters: catalyst }),
  message('TxHostAck'),
  message('TxMint', { asset_groups_count: 1 }),
  ...group({ mint_amount: '-7' }),
  message('TxWitnessRequest', { path: payment }),
  message('TxWitnessRequest', { path: staking }),
  message('TxHostAck'),
  message('TxHostAck'),
];
