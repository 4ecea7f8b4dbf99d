/*
 * Turns hosts' questions for Cardano addresses into device messages and the answers back into the
 * hosts' form. `read` checks an item and builds the request, `adapt` fits that request to the
 * firmware, `fetch` sends it and `toResult` reports it with the address. The request is the state
 * they share: `adapt` changes it in place, so it has to run before the other two. Bundling and
 * showing the address are left to `AddressMethod`.
 */
import { CARDANO, ERRORS, PROTO } from '../../../constants/index.ts';
import { CoinInfo } from '../../../data/index.ts';
import type { CallMessage } from '../../../message/index.ts';
import { pathUtils } from '../../../utils/index.ts';
import { getFirmwareRange, validateParams } from '../../../utils/validateParams.ts';
import { AddressMethod, type AddressParams, type AddressRequest } from '../../AddressMethod.ts';
import {
  type AddressParametersMessage,
  addressParametersFromProto,
  addressParametersToProto,
  type CardanoAddressParameters,
  validateAddressParameters,
} from './cardanoAddressParameters.ts';

export interface CardanoAddressItem {
  addressParameters: CardanoAddressParameters;
  networkId: number;
  protocolMagic: number;
  /** One of `PROTO.Enum_CardanoDerivationType`. */
  derivationType?: number;
  /** The address that has to come out. */
  address?: string;
  /** Show the address on the device: on unless told otherwise. */
  showOnBrenik?: boolean;
}

export interface CardanoAddress {
  addressParameters: CardanoAddressParameters;
  protocolMagic: number;
  networkId: number;
  serializedPath: string;
  serializedStakingPath: string;
  address: string;
}

interface Request extends AddressRequest {
  address_parameters: AddressParametersMessage;
  protocol_magic: number;
  network_id: number;
  derivation_type: number;
}

/**
 * `REWARD` is taken out by itself because its key has to move between two fields; the other types
 * only serve the list of scripts below.
 */
const { REWARD, ...types } = CARDANO.CardanoAddressType;
/** The first firmware that knows scripts, and that has the key of a reward address where it belongs. */
const SCRIPTS = ['0', '2.4.3'];
const SCRIPT_TYPES: number[] = [
  types.BASE_SCRIPT_KEY,
  types.BASE_KEY_SCRIPT,
  types.BASE_SCRIPT_SCRIPT,
  types.POINTER_SCRIPT,
  types.ENTERPRISE_SCRIPT,
  types.REWARD_SCRIPT,
];

/**
 * Throws on a malformed item. A `derivationType` of 0 stays 0, since `??` puts the default only in
 * place of null and undefined.
 */
const read = (item: CardanoAddressItem) => {
  validateParams(item, [
    { name: 'addressParameters', type: 'object', obligatory: true },
    { name: 'networkId', type: 'number', obligatory: true },
    { name: 'protocolMagic', type: 'number', obligatory: true },
    { name: 'derivationType', type: 'number' },
  ]);
  validateAddressParameters(item.addressParameters);
  const address_parameters = addressParametersToProto(item.addressParameters);
  return {
    address_n: address_parameters.address_n,
    address_parameters,
    protocol_magic: item.protocolMagic,
    network_id: item.networkId,
    derivation_type: item.derivationType ?? PROTO.Enum_CardanoDerivationType.ICARUS_BRENIK,
  };
};

export class CardanoGetAddress extends AddressMethod<CardanoAddressItem, Request, CardanoAddress> {
  constructor(message: CallMessage<AddressParams<CardanoAddressItem>>) {
    super(message, read);
    this.firmwareRange = getFirmwareRange(this.name, CoinInfo.getMiscNetwork('Cardano'), this.firmwareRange);
    this.info = this.describe('Cardano');
  }

  /**
   * Needs the connected device, because both the refusal of scripts and the place of a reward key
   * depend on its firmware.
   */
  protected override adapt(request: Request) {
    const { address_type, address_n: payment, address_n_staking: staking } = request.address_parameters;
    const knowsScripts = this.device.atLeast(SCRIPTS);
    if (SCRIPT_TYPES.includes(address_type) && !knowsScripts) {
      throw ERRORS.invalidParameter('Address type not supported by device firmware');
    }
    if (address_type !== REWARD) return;
    // Two paths would leave it open which key is meant, so one of them has to be empty.
    if (payment.length && staking.length) {
      throw ERRORS.invalidParameter('Only stakingPath is allowed for CardanoAddressType.REWARD');
    }
    const path = payment.length ? payment : staking;
    // With 2.4.3, a lone path m/1852'/1815'/0'/2/0 ends up in `address_n_staking` whichever field
    // it came in; with 2.4.2 it ends up in `address_n`. The other field is emptied.
    const [address_n, address_n_staking] = knowsScripts ? [[], path] : [path, []];
    request.address_parameters = { ...request.address_parameters, address_n, address_n_staking };
    // The request holds the payment path twice, and both copies have to agree.
    request.address_n = address_n;
  }

  protected async fetch(request: Request) {
    const commands = this.device.getCommands();
    return (await commands.typedCall('CardanoGetAddress', 'CardanoAddress', request)).message;
  }

  /**
   * The paths are read from the adapted request, so they tell where the key was sent, not where
   * the host put it. An empty path is written as `m/`.
   */
  protected override toResult(request: Request, { address }: { address: string }) {
    const { address_parameters, protocol_magic, network_id } = request;
    return {
      addressParameters: addressParametersFromProto(address_parameters),
      protocolMagic: protocol_magic,
      networkId: network_id,
      serializedPath: pathUtils.getSerializedPath(address_parameters.address_n),
      serializedStakingPath: pathUtils.getSerializedPath(address_parameters.address_n_staking),
      address,
    };
  }
}
