/*
 * Turns the outputs of a send form into compose requests in base units, leaving out those still
 * empty, and keeps the whole set from being signable while a receiver lacks its amount.
 */
import type { RequestedOutput } from '@orvel/connect';
import type { SendFormValues } from '../../state/wallet/SendState.ts';
import { networkAmountToBaseUnits } from '../amount/formatNetworkAmount.ts';

/** A form's outputs as the core composes them. */
export const getBitcoinRequests = (
  { outputs, setMaxOutputId }: Pick<SendFormValues, 'outputs' | 'setMaxOutputId'>,
  symbol: string,
): RequestedOutput[] => {
  const requests = outputs.flatMap((output, i): RequestedOutput[] => {
    if (output.type === 'opreturn')
      return output.dataHex ? [{ type: 'opreturn', dataHex: output.dataHex }] : [];
    const { address } = output;
    // Checked before the amount, so whatever the amount field of this output holds is ignored.
    if (i === setMaxOutputId)
      return [address ? { type: 'send-max', address } : { type: 'send-max-noaddress' }];
    if (!output.amount) return [];
    const amount = networkAmountToBaseUnits(output.amount, symbol);
    return [address ? { type: 'external', address, amount } : { type: 'noaddress', amount }];
  });

  const lacksAmount = outputs.some(
    (output, i) => output.type === 'payment' && i !== setMaxOutputId && output.address && !output.amount,
  );
  if (!lacksAmount) return requests;
  // A receiver without an amount would be left out silently: one request without address keeps all unsignable.
  const index = requests.findIndex(({ type }) => type !== 'opreturn');
  // With A lacking an amount and B at 0.5, `requests` holds only B, which becomes a `noaddress`
  // request for the same 0.5. If nothing but OP_RETURN data is there, `index` is -1 and the result
  // is empty.
  const first = requests[index];
  if (!first) return [];
  return requests.with(
    index,
    'amount' in first ? { type: 'noaddress', amount: first.amount } : { type: 'send-max-noaddress' },
  );
};
