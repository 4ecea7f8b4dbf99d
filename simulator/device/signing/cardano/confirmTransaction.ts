import type { Conversation } from '../../conversation.ts';
import type { CardanoTransaction } from './transactionBody.ts';

export const confirmTransaction = async (
  device: Conversation,
  { head, outputs }: CardanoTransaction,
): Promise<void> => {
  for (const { output } of outputs) {
    if (!output.address) continue;
    await device.confirm(
      'ButtonRequest_ConfirmOutput',
      `Send ${output.amount} lovelace`,
      `to ${output.address}`,
    );
  }
  await device.confirm('ButtonRequest_SignTx', 'Sign transaction?', `Fee ${head.fee} lovelace`);
};
