/*
 * Renders the form that asks for offers to exchange an account's coin or token for another coin.
 * The crypto amount leads: it is checked against funds and limits, feeds a provisional payment
 * that works out fee and maximum, and goes into the request. The fiat amount is a second view of
 * it, computed from the rates until the user types there. Typing, the fraction buttons and the
 * payment all write to the same form values, so each writer must keep cryptoInput, fiatInput and
 * isMax in step.
 */
import { Select } from '@orvel/components';
import { useTranslation } from '@orvel/content';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { Account } from '../../../state/wallet/Account.ts';
import { TRADE_FLOWS } from '../../../tables/TRADE_FLOWS.ts';
import { fromFiatCurrency, toFiatCurrency } from '../../../utils/amount/fiatCurrency.ts';
import { FIAT_DECIMALS } from '../../../utils/send/fieldRules.ts';
import { CURRENCY_OPTIONS } from '../../../utils/send/formValues.ts';
import { checkTradeAmount } from '../../../utils/trade/checkTradeAmount.ts';
import { getReceiveCryptoOptions, getSellCryptoOptions } from '../../../utils/trade/tradeAssets.ts';
import { CoinmarketLayout } from '../frame/CoinmarketLayout.tsx';
import { PartnerCoinIcon } from '../frame/partnerInfo.tsx';
import shared from '../trade.module.css';
import { FormPage } from './FormPage.tsx';
import { finishAmount } from './fiatForm.tsx';
import { AmountInput, CoinMarketFractionButtons, Connector, Inputs, TradeForm } from './formPieces.tsx';
import styles from './forms.module.css';
import { useFunds } from './useFunds.ts';
import { type FeeChoice, useProvisionalPayment } from './useProvisionalPayment.tsx';
import { useFormDraft, useTradeForm } from './useTradeForm.ts';

/**
 * Both types are derived from getReceiveCryptoOptions, so they follow any change to its options.
 */
type ReceiveGroups = ReturnType<typeof getReceiveCryptoOptions>;
type ReceiveOption = ReceiveGroups[number]['options'][number];

interface ReceiveProps {
  groups: ReceiveGroups;
  selected?: ReceiveOption;
  onChange(ticker: string): void;
}

/**
 * The search covers ticker and name and ignores case, so xm finds XMR. An empty selection is not
 * passed on, which means a chosen coin can be replaced here but not removed.
 */
const ReceiveCryptoSelect = ({ groups, selected, onChange }: ReceiveProps) => {
  const prompt = useTranslation().translationString('TR_TRADE_SELECT_COIN');
  return (
    <Select<ReceiveOption>
      isSearchable
      noError={false}
      data-test="@trade/receive"
      aria-label={prompt}
      placeholder={prompt}
      options={groups}
      value={selected ?? null}
      filterOption={({ label, name }, typed) =>
        `${label} ${name}`.toLowerCase().includes(typed.toLowerCase())
      }
      formatOptionLabel={({ label, name }) => (
        <span className={shared.row}>
          <PartnerCoinIcon ticker={label} />
          <span className={styles.coin}>
            <span>
              {label} <span className={shared.muted}>{name}</span>
            </span>
          </span>
        </span>
      )}
      onChange={(option) => option && onChange(option.value)}
    />
  );
};

const ExchangeForm = ({ account }: { account: Account }) => {
  const { info, coins, localCurrency } = useSelector(({ wallet: { coinmarket, settings } }) => ({
    info: coinmarket.exchange.exchangeInfo!,
    coins: coinmarket.exchange.exchangeCoinInfo!,
    localCurrency: settings.localCurrency as string,
  }));
  const assets = getSellCryptoOptions(account, info, coins);
  const findAsset = (asset: string) => assets.find(({ value }) => value === asset);
  // Values are usable only if their asset is among those the account can send now; a token that is
  // no longer listed fails this test.
  const form = useTradeForm(
    'exchange',
    account,
    {
      cryptoInput: '',
      /** As typed; null while it follows the other amount. */
      fiatInput: null as string | null,
      currency: localCurrency,
      asset: assets[0].value,
      receive: '',
      isMax: false,
      fee: {} as FeeChoice,
    },
    { isUsable: ({ asset }) => !!findAsset(asset) },
  );
  const { values, limits, change, choose } = form;
  const { cryptoInput, currency, isMax } = values;
  const asset = findAsset(values.asset);
  // The fallback to the first asset gives the code below a ticker and contract to work with. It
  // can't be submitted by accident, because isValid asks for the asset that was really found.
  const { ticker, contract } = asset ?? assets[0];
  const groups = getReceiveCryptoOptions(ticker, info, coins);
  // The coin is looked up among those on offer for the current ticker. After a change of asset,
  // values.receive may name one that isn't there; receive is then undefined and submitting is
  // blocked.
  const receive = groups.flatMap(({ options }) => options).find(({ value }) => value === values.receive);
  const { funds, rates } = useFunds(account, contract);

  // Only null makes the field follow the crypto amount. An empty text that the user left by
  // deleting stays empty, since ?? doesn't replace it. Without a computable value the field is
  // blank.
  const fiatInput = values.fiatInput ?? toFiatCurrency(cryptoInput, currency, rates) ?? '';
  const checkFiat = (text: string) =>
    checkTradeAmount('exchange', text, { decimals: FIAT_DECIMALS, isFiat: true });
  // Just the typed text is checked; while the field follows, an empty text is checked instead, so
  // a computed amount can't raise an error.
  const fiatError = checkFiat(values.fiatInput ?? '');
  // The limits belong to this check alone, as the fiat amount is converted to crypto before it
  // counts.
  const cryptoError = checkTradeAmount('exchange', cryptoInput, { ...funds, limits });
  // An amount that fails its check is passed as empty, so no payment is worked out for it. The
  // payment's own error shows only when the amount's check has none.
  const payment = useProvisionalPayment({
    account,
    amount: cryptoError ? '' : cryptoInput,
    isMax,
    token: contract,
    fee: values.fee,
    onFeeChange: (fee) => change({ fee }),
    // Leaves isMax on, unlike setCrypto: the maximum written here is the payment's result and not
    // something the user typed.
    onMax: (max) => change({ cryptoInput: max }),
  });
  const amountError = cryptoError ?? payment.error;
  const isValid = !!asset && !fiatError && !cryptoError && payment.isValid;
  const clear = useFormDraft(form, isValid, payment.resetFee);

  // Setting fiatInput to null lets the fiat field follow again, and a typed amount or a fraction
  // ends the maximum.
  const setCrypto = (text: string) => change({ cryptoInput: text, fiatInput: null, isMax: false });
  // The text stays exactly as typed, even if faulty, while the crypto amount is recomputed from
  // it. A faulty text empties the crypto amount, which also blocks submitting. The result has at
  // most 8 decimals: a coin with 18 gets 8, one with 6 keeps 6.
  const setFiat = (text: string) => {
    const amount = checkFiat(text)
      ? null
      : fromFiatCurrency(text, currency, rates, Math.min(funds.decimals, 8));
    change({ fiatInput: text, cryptoInput: amount ?? '', isMax: false });
  };
  const submit = () => {
    // The fee choice is kept before the request for offers starts.
    payment.keepFee();
    return form.submit({
      send: ticker,
      receive: values.receive,
      sendStringAmount: finishAmount(cryptoInput),
      dex: 'enable',
    });
  };

  // The fiat field appears for the network's own coin when rates are there, and not for a token
  // with a contract. Changing the asset empties both amounts, because a number typed for one coin
  // means something else for another. The button for everything sets just isMax; the amount
  // arrives later through onMax.
  return (
    <CoinmarketLayout account={account} onClearFormButtonClick={clear}>
      <TradeForm
        submitLabel={TRADE_FLOWS.exchange.texts.showOffers}
        canSubmit={isValid && !!cryptoInput && !!receive}
        isComposing={payment.isComposing}
        onSubmit={submit}
        fees={payment.feeSelector}
      >
        <Inputs
          from={
            <>
              <AmountInput
                name="cryptoInput"
                coin={account.symbol}
                value={cryptoInput}
                error={amountError}
                onChange={setCrypto}
                unit={values.asset}
                units={assets}
                onUnitChange={(unit) =>
                  choose({ asset: unit, cryptoInput: '', fiatInput: null, isMax: false })
                }
              />
              {!contract && rates && (
                <>
                  <Connector
                    hasError={!!(amountError ?? fiatError)}
                    isFilled={!!cryptoInput && !!fiatInput}
                  />
                  <AmountInput
                    name="fiatInput"
                    value={fiatInput}
                    error={fiatError}
                    onChange={setFiat}
                    unit={currency}
                    units={CURRENCY_OPTIONS}
                    onUnitChange={(unit) => choose({ currency: unit, fiatInput: null })}
                  />
                </>
              )}
            </>
          }
          to={
            <ReceiveCryptoSelect
              groups={groups}
              selected={receive}
              onChange={(coin) => choose({ receive: coin })}
            />
          }
        />
        <CoinMarketFractionButtons
          balance={contract ? funds.available : account.formattedBalance}
          decimals={funds.decimals}
          onAmount={setCrypto}
          onAll={() => change({ fiatInput: null, isMax: true })}
        />
      </TradeForm>
    </CoinmarketLayout>
  );
};

/**
 * ExchangeForm reads exchangeInfo and exchangeCoinInfo as present, so FormPage must not call this
 * function before both are loaded.
 */
export const CoinmarketExchangeFormPage = () => (
  <FormPage type="exchange">{(account) => <ExchangeForm account={account} />}</FormPage>
);
