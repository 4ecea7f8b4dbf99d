import type { ComposeState, PaymentOutput } from '../../state/wallet/SendState.ts';
import { checkAddress, checkAmount, checkFiat, getAmountLimits } from './fieldRules.ts';

interface Options {
  lacksTaproot: boolean;
  /** Without a rate there is no fiat field. */
  hasRate: boolean;
}

/** What the fields of these outputs would say, before they are there. */
export const checkPayments = (
  outputs: PaymentOutput[],
  state: ComposeState,
  { lacksTaproot, hasRate }: Options,
) =>
  outputs.flatMap(({ address, amount, fiat, token }, index) =>
    (
      [
        ['address', checkAddress(address, state.account, lacksTaproot, token)],
        ['amount', checkAmount(amount, getAmountLimits(state, token))],
        ['fiat', hasRate && !token ? checkFiat(fiat) : undefined],
      ] as const
    ).flatMap(([field, message]) =>
      message ? [{ name: `outputs.${index}.${field}` as const, message }] : [],
    ),
  );
