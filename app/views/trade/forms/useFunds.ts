/*
 * Joins the account's fee info and network into the limits that amount fields are checked against,
 * and picks the rates for conversion from the store.
 */
import { useFormFeeInfo } from '../../../hooks/useFeeLevels.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { Account } from '../../../state/wallet/Account.ts';
import { findCoinRates } from '../../../utils/amount/findCoinRates.ts';
import { getNetwork } from '../../../utils/network/getNetwork.ts';
import { getAmountLimits } from '../../../utils/send/fieldRules.ts';
import { mainnetSymbolOf } from '../../../utils/validation/testnetSymbols.ts';

/** What an account can pay of its coin or a token, and the coin's current rates. */
export const useFunds = (account: Account, token?: string) => {
  const feeInfo = useFormFeeInfo(account);
  // A testnet coin is looked up under its mainnet symbol. Rates are undefined when that coin has
  // no entry, so callers must cope without them.
  const rates = useSelector(
    ({ wallet }) =>
      findCoinRates(wallet.fiat.coins, { symbol: mainnetSymbolOf(account.symbol) })?.current?.rates,
  );
  return { rates, funds: getAmountLimits({ account, network: getNetwork(account.symbol)!, feeInfo }, token) };
};
