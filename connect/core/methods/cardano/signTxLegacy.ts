import type { DeviceCommands } from '../../../device/index.ts';
import type { CardanoParams } from './CardanoParams.ts';
import { legacySerializedTxToResult } from './legacySerializedTxToResult.ts';
import type { CardanoSignedTxData } from './signTx.ts';
import { toLegacyParams } from './toLegacyParams.ts';

const REPLIES = 'CardanoSignedTx|CardanoSignedTxChunk';

/** Signs with older firmware, which hands the signed transaction back in pieces. */
export const signTxLegacy = async (
  commands: DeviceCommands,
  params: CardanoParams,
): Promise<CardanoSignedTxData> => {
  let reply = await commands.typedCall('CardanoSignTx', REPLIES, toLegacyParams(params));
  let serializedTx = '';
  while (reply.type === 'CardanoSignedTxChunk') {
    serializedTx += reply.message.signed_tx_chunk;
    reply = await commands.typedCall('CardanoSignedTxChunkAck', REPLIES, {});
  }
  const { tx_hash, serialized_tx } = reply.message;
  return legacySerializedTxToResult(tx_hash, serializedTx + (serialized_tx ?? ''));
};
