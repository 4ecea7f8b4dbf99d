/*
 * Renders the form that asks for offers to buy a coin, by the money to spend or by the coins to
 * get. useTradeForm holds the values, which are checked anew on each render, and submitting turns
 * them into a request. The two amounts exclude each other: typing in one empties the other, and
 * the request reads from the empty one which side was given.
 */
import { useSelector } from '../../../hooks/useSelector.ts';
import type { Account } from '../../../state/wallet/Account.ts';
import { TRADE_FLOWS } from '../../../tables/TRADE_FLOWS.ts';
import { getNetwork } from '../../../utils/network/getNetwork.ts';
import { FIAT_DECIMALS } from '../../../utils/send/fieldRules.ts';
import { checkTradeAmount } from '../../../utils/trade/checkTradeAmount.ts';
import { getBuyCryptoOptions } from '../../../utils/trade/tradeAssets.ts';
import { CoinmarketLayout } from '../frame/CoinmarketLayout.tsx';
import { FormPage } from './FormPage.tsx';
import { CountrySelect, getCurrencyOptions, getFiatDefaults, getFiatRequest } from './fiatForm.tsx';
import { AmountInput, Inputs, TradeForm } from './formPieces.tsx';
import { useFormDraft, useTradeForm } from './useTradeForm.ts';

const { texts } = TRADE_FLOWS.buy;

const BuyForm = ({ account }: { account: Account }) => {
  // The provider data is taken as present, so this form must not be rendered before it has been
  // loaded.
  const { buyInfo, supportedFiatCurrencies } = useSelector(({ wallet }) => wallet.coinmarket.buy.buyInfo!);
  // The first option becomes the default asset, so the list must have at least one entry.
  const assets = getBuyCryptoOptions(account.symbol);
  const form = useTradeForm('buy', account, {
    ...getFiatDefaults(buyInfo.suggestedFiatCurrency ?? 'usd', buyInfo.country),
    asset: assets[0]!.value,
  });
  const { values, limits, change, choose } = form;
  // With 250 typed as money, cryptoInput is empty and wantCrypto is false. With 0.01 typed as
  // coins, fiatInput is empty and wantCrypto is true.
  const { fiatInput, cryptoInput } = values;

  const { decimals } = getNetwork(account.symbol)!;
  // Both checks get the same limits but their own precision: money has FIAT_DECIMALS, coins have
  // the decimals of the account's network.
  const fiatError = checkTradeAmount('buy', fiatInput, { decimals: FIAT_DECIMALS, isFiat: true, limits });
  const cryptoError = checkTradeAmount('buy', cryptoInput, { decimals, limits });
  // An empty amount is no error, as one of the two is empty whenever the other was typed. That is
  // why canSubmit also asks for at least one of them.
  const isValid = !fiatError && !cryptoError;
  const clear = useFormDraft(form, isValid);

  return (
    <CoinmarketLayout account={account} onClearFormButtonClick={clear}>
      <TradeForm
        submitLabel={texts.showOffers}
        canSubmit={isValid && !!(fiatInput || cryptoInput)}
        onSubmit={() =>
          form.submit({ ...getFiatRequest(values), wantCrypto: !fiatInput, receiveCurrency: values.asset })
        }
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
              name="fiatInput"
              value={fiatInput}
              error={fiatError}
              onChange={(text) => change({ fiatInput: text, cryptoInput: '' })}
              unit={values.currency}
              units={getCurrencyOptions(supportedFiatCurrencies)}
              onUnitChange={(currency) => choose({ currency })}
            />
          }
          to={
            <AmountInput
              name="cryptoInput"
              coin={account.symbol}
              value={cryptoInput}
              error={cryptoError}
              onChange={(text) => change({ cryptoInput: text, fiatInput: '' })}
              unit={values.asset}
              units={assets}
              onUnitChange={(asset) => choose({ asset })}
            />
          }
        />
      </TradeForm>
    </CoinmarketLayout>
  );
};

export const CoinmarketBuyFormPage = () => (
  <FormPage type="buy">{(account) => <BuyForm account={account} />}</FormPage>
);
