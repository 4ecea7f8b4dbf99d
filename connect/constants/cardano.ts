export {
  Enum_CardanoAddressType as CardanoAddressType,
  Enum_CardanoCertificateType as CardanoCertificateType,
  Enum_CardanoNativeScriptHashDisplayFormat as CardanoNativeScriptHashDisplayFormat,
  Enum_CardanoNativeScriptType as CardanoNativeScriptType,
  Enum_CardanoPoolRelayType as CardanoPoolRelayType,
  Enum_CardanoTxSigningMode as CardanoTxSigningMode,
  Enum_CardanoTxWitnessType as CardanoTxWitnessType,
} from './proto.ts';

/**
 * Literals of their own, unlike the enums above, which come from the message schema.
 */
export const PROTOCOL_MAGICS = Object.freeze({ mainnet: 764824073, testnet: 42 });

/**
 * Not interchangeable with the magics: testnet is 0 here and 42 there. Being 0, it is falsy, so
 * test for undefined.
 */
export const NETWORK_IDS = Object.freeze({ mainnet: 1, testnet: 0 });

/**
 * Same numbers as the matching names in CardanoAddressType; script variants such as
 * BASE_SCRIPT_KEY (1) are only there.
 */
export const ADDRESS_TYPE = Object.freeze({ Base: 0, Pointer: 4, Enterprise: 6, Byron: 8, Reward: 14 });

export const CERTIFICATE_TYPE = Object.freeze({
  StakeRegistration: 0,
  StakeDeregistration: 1,
  StakeDelegation: 2,
  StakePoolRegistration: 3,
});

export const POOL_RELAY_TYPE = Object.freeze({ SingleHostIp: 0, SingleHostName: 1, MultipleHostName: 2 });
