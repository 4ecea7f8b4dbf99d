import { initBlockchain, isBackendSupported } from '../../../backend/index.ts';
import type { BitcoinCoinInfo } from '../../../data/index.ts';
import type { DeviceCommands } from '../../../device/index.ts';
import type { AbstractMethod } from '../../AbstractMethod.ts';
import { ensureRunning } from '../helpers/ensureRunning.ts';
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
  /** Those that the call has begun with. */
  commands: DeviceCommands;
  inputs: TxInputType[];
  outputs: TxOutputType[];
  refTxs: RefTransaction[];
  options: SigningOptions;
  coinInfo: BitcoinCoinInfo;
  /** Broadcast it. */
  push: boolean;
}

/** Has the device sign a transaction; only what proves to be the one that was asked for goes on. */
export const signOnDevice = async (
  { device, postMessage }: Pick<AbstractMethod, 'device' | 'postMessage'>,
  { commands, inputs, outputs, refTxs, options, coinInfo, push }: Request,
): Promise<SignedTransaction> => {
  const typedCall = commands.typedCall.bind(commands);
  const getHDNode = commands.getHDNode.bind(commands);

  const sign = device.unavailableCapabilities.replaceTransaction ? signtxLegacy : signtx;
  const signed = await sign(typedCall, inputs, outputs, refTxs, options, coinInfo);
  const verify = options.decred_staking_ticket ? verifyTicketTx : verifyTx;
  await verify(getHDNode, inputs, outputs, signed.serializedTx, coinInfo);

  if (!push) return signed;
  isBackendSupported(coinInfo);
  const blockchain = await initBlockchain(coinInfo, postMessage);
  ensureRunning(commands);
  return { ...signed, txid: await blockchain.pushTransaction(signed.serializedTx) };
};
