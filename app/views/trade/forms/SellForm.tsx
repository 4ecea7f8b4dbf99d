/*
 * Lets the user sell the account's coin for fiat, by an amount of either one. The values live in
 * useTradeForm; each change is checked against the funds and the provider limits, turned into a
 * coin amount and handed to useProvisionalPayment, which reports the fee, the maximum and its own
 * errors back into the same values. Submitting first stores the fee, then sends the request for
 * quotes.
 */
import { useSelector } from '../../../hooks/useSelector.ts';
import type { Account } from '../../../state/wallet/Account.ts';
import { TRADE_FLOWS } from '../../../tables/TRADE_FLOWS.ts';
import { fromFiatCurrency } from '../../../utils/amount/fiatCurrency.ts';
import { FIAT_DECIMALS } from '../../../utils/send/fieldRules.ts';
import { checkTradeAmount } from '../../../utils/trade/checkTradeAmount.ts';
import { getAccountMark } from '../../../utils/trade/getAccountMark.ts';
import { CoinmarketLayout } from '../frame/CoinmarketLayout.tsx';
import { FormPage } from './FormPage.tsx';
import { CountrySelect, getCurrencyOptions, getFiatDefaults, getFiatRequest } from './fiatForm.tsx';
import { AmountInput, CoinMarketFractionButtons, Inputs, TradeForm } from './formPieces.tsx';
import { useFunds } from './useFunds.ts';
import { type FeeChoice, useProvisionalPayment } from './useProvisionalPayment.tsx';
import { useFormDraft, useTradeForm } from './useTradeForm.ts';

const { texts } = TRADE_FLOWS.sell;

const SellForm = ({ account }: { account: Account }) => {
  // The assertion leans on FormPage, which renders this form only when it has found info for the
  // sell flow.
  const { sellList, supportedFiatCurrencies } = useSelector(({ wallet }) => wallet.coinmarket.sell.sellInfo!);
  const { owner, quotesRequest } = useSelector(({ wallet }) => wallet.coinmarket.sell);
  // The saved request belongs to one account; under another account's mark it is ignored and the
  // form falls back to its defaults.
  const asked = owner === getAccountMark(account) ? quotesRequest : undefined;
  // The saved request brings back only its currency and country, because getFiatDefaults leaves
  // both amounts empty.
  const form = useTradeForm(
    'sell',
    account,
    { ...getFiatDefaults('eur', sellList.country), isMax: false, fee: {} as FeeChoice },
    { initial: asked && getFiatDefaults(asked.fiatCurrency, asked.country) },
  );
  const { values, limits, change, choose } = form;
  const { fiatInput, cryptoInput, currency, isMax } = values;
  const { funds, rates } = useFunds(account);

  const fiatError = checkTradeAmount('sell', fiatInput, { decimals: FIAT_DECIMALS, isFiat: true, limits });
  const cryptoError = checkTradeAmount('sell', cryptoInput, { ...funds, limits });
  // A coin amount is taken as typed; a fiat one is converted. At a rate of 2000 EUR, "100" is
  // worth 0.05 of the coin. Without a result the amount is an empty string.
  const amount = cryptoInput || fromFiatCurrency(fiatInput, currency, rates, funds.decimals) || '';
  // An amount that fails either check goes in as an empty string, so no payment is composed for
  // it. onMax fills in the coin field without touching isMax, so "All" stays in force and the
  // figure follows later fee changes.
  const payment = useProvisionalPayment({
    account,
    amount: fiatError || cryptoError ? '' : amount,
    isMax,
    fee: values.fee,
    onFeeChange: (fee) => change({ fee }),
    onMax: (max) => change({ cryptoInput: max }),
  });
  const isValid = !fiatError && !cryptoError && payment.isValid;
  const clear = useFormDraft(form, isValid, payment.resetFee);

  // Filling one amount empties the other, which keeps the rule that only one is set. isMax must
  // end here too, or the next composed maximum would overwrite what was typed.
  const setCrypto = (text: string) => change({ cryptoInput: text, fiatInput: '', isMax: false });
  const submit = () => {
    // The fee is stored before the quotes are asked for, while the composed levels of this form
    // still exist.
    payment.keepFee();
    const cryptoCurrency = account.symbol.toUpperCase();
    // An empty fiat field means the amount is in the coin. For "100" in EUR, amountInCrypto is
    // false, fiatStringAmount is "100" and cryptoStringAmount is empty.
    return form.submit({ ...getFiatRequest(values), amountInCrypto: !fiatInput, cryptoCurrency });
  };

  // A payment error such as missing funds belongs to whichever field the user filled, so it shows
  // under the fiat field if that has text and under the coin field otherwise. The submit button
  // also asks for some text, since validity alone doesn't prove that an amount was entered.
  return (
    <CoinmarketLayout account={account} onClearFormButtonClick={clear}>
      <TradeForm
        submitLabel={texts.showOffers}
        canSubmit={isValid && !!(fiatInput || cryptoInput)}
        isComposing={payment.isComposing}
        onSubmit={submit}
        fees={payment.feeSelector}
        footer={
          <CountrySelect
            label={texts.offersFor}
            country={values.country}
            onChange={(country) => choose({ country })}
          />
        }
      >
        <Inputs
          from={
            <AmountInput
              name="cryptoInput"
              coin={account.symbol}
              value={cryptoInput}
              error={cryptoError ?? (fiatInput ? undefined : payment.error)}
              onChange={setCrypto}
              unit={account.symbol}
              units={[]}
            />
          }
          to={
            <AmountInput
              name="fiatInput"
              value={fiatInput}
              error={fiatError ?? (fiatInput ? payment.error : undefined)}
              onChange={(text) => change({ fiatInput: text, cryptoInput: '', isMax: false })}
              unit={currency}
              units={getCurrencyOptions(supportedFiatCurrencies)}
              onUnitChange={(unit) => choose({ currency: unit })}
            />
          }
        />
        <CoinMarketFractionButtons
          balance={account.formattedBalance}
          decimals={funds.decimals}
          onAmount={setCrypto}
          onAll={() => change({ fiatInput: '', isMax: true })}
        />
      </TradeForm>
    </CoinmarketLayout>
  );
};

export const CoinmarketSellFormPage = () => (
  <FormPage type="sell">{(account) => <SellForm account={account} />}</FormPage>
);
