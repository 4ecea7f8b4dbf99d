import type { BitcoinCoinInfo } from '../../../data/index.ts';
import type { DeviceCommands } from '../../../device/index.ts';
import type { AbstractMethod } from '../../AbstractMethod.ts';
import { signtx } from './signtx.ts';
import { signtxLegacy } from './signtx-legacy.ts';
import { verifyTicketTx, verifyTx } from './signtxVerify.ts';
import type {
  RefTransaction,
  SignedTransaction,
  SigningOptions,
  TxInputType,
  TxOutputType,
} from './types.ts';

interface Request {
  /** The commands of the session that the call has begun with. */
  commands: DeviceCommands;
  inputs: TxInputType[];
  outputs: TxOutputType[];
  refTxs: RefTransaction[];
  options: SigningOptions;
  coinInfo: BitcoinCoinInfo;
}

/** Has the device sign a transaction; only what proves to be the one that was asked for goes on. */
export const signOnDevice = async (
  { device }: Pick<AbstractMethod, 'device'>,
  { commands, inputs, outputs, refTxs, options, coinInfo }: Request,
): Promise<SignedTransaction> => {
  const typedCall = commands.typedCall.bind(commands);
  const getHDNode = commands.getHDNode.bind(commands);

  const sign = device.unavailableCapabilities.replaceTransaction ? signtxLegacy : signtx;
  const signed = await sign(typedCall, inputs, outputs, refTxs, options, coinInfo);
  const verify = options.decred_staking_ticket ? verifyTicketTx : verifyTx;
  await verify(getHDNode, inputs, outputs, signed.serializedTx, coinInfo);
  return signed;
};
