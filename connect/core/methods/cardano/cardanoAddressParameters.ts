import type { MessageInput } from '../../../device/index.ts';
import { pathUtils } from '../../../utils/index.ts';
import { validateParams } from '../../../utils/validateParams.ts';

type Path = string | number[];

/** Which address: its type says which of the fields it needs. Hashes are in hexadecimal. */
export interface CardanoAddressParameters {
  /** One of `CARDANO.CardanoAddressType`. */
  addressType: number;
  path?: Path;
  stakingPath?: Path;
  stakingKeyHash?: string;
  certificatePointer?: { blockIndex: number; txIndex: number; certificateIndex: number };
  paymentScriptHash?: string;
  stakingScriptHash?: string;
}

/** The same in the form of the device's messages. */
export type AddressParametersMessage = MessageInput<'CardanoAddressParametersType'> & {
  address_type: number;
  address_n: number[];
  address_n_staking: number[];
  staking_key_hash?: string;
};

export const validateAddressParameters = (parameters: CardanoAddressParameters) => {
  validateParams(parameters, [
    { name: 'addressType', type: 'number', obligatory: true },
    { name: 'stakingKeyHash', type: 'string' },
    { name: 'paymentScriptHash', type: 'string' },
    { name: 'stakingScriptHash', type: 'string' },
  ]);
  const { path, stakingPath, certificatePointer } = parameters;
  if (path) pathUtils.validatePath(path);
  if (stakingPath) pathUtils.validatePath(stakingPath);
  if (certificatePointer) {
    validateParams(certificatePointer, [
      { name: 'blockIndex', type: 'number', obligatory: true },
      { name: 'txIndex', type: 'number', obligatory: true },
      { name: 'certificateIndex', type: 'number', obligatory: true },
    ]);
  }
};

const readPath = (path?: Path) => (path ? pathUtils.validatePath(path, 3) : []);

export const addressParametersToProto = ({
  certificatePointer: pointer,
  ...parameters
}: CardanoAddressParameters): AddressParametersMessage => ({
  address_type: parameters.addressType,
  address_n: readPath(parameters.path),
  address_n_staking: readPath(parameters.stakingPath),
  staking_key_hash: parameters.stakingKeyHash,
  certificate_pointer: pointer && {
    block_index: pointer.blockIndex,
    tx_index: pointer.txIndex,
    certificate_index: pointer.certificateIndex,
  },
  script_payment_hash: parameters.paymentScriptHash,
  script_staking_hash: parameters.stakingScriptHash,
});

export const addressParametersFromProto = ({
  certificate_pointer: pointer,
  ...message
}: AddressParametersMessage): CardanoAddressParameters => ({
  addressType: message.address_type,
  path: message.address_n,
  stakingPath: message.address_n_staking,
  stakingKeyHash: message.staking_key_hash,
  certificatePointer: pointer
    ? {
        blockIndex: pointer.block_index,
        txIndex: pointer.tx_index,
        certificateIndex: pointer.certificate_index,
      }
    : undefined,
});
