/*
 * Runs the sale of coins for fiat, from the list of offers to the payment. Until an offer is
 * selected, SellOffers shows the lists; afterwards it shows either the choice of a bank account or
 * the sending of the coins. Confirming a bank account asks the partner for the trade, and only an
 * answer moves the flow to the second step. An order that is already open skips the first step.
 */
import { Button, cx, Icon, Select } from '@orvel/components';
import { Translation, useTranslation } from '@orvel/content';
import { useState } from 'react';
import { requestSellTrade } from '../../../actions/trade/requestSellTrade.ts';
import { useActions } from '../../../hooks/useActions.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { BankAccount, SellFiatTrade, SellQuoteRequest } from '../../../state/wallet/partnerRecords.ts';
import { needToRegisterOrVerifyBankAccount } from '../../../utils/trade/quotes.ts';
import { selectOpenOrder } from '../../../utils/trade/tradeSelectors.ts';
import shared from '../trade.module.css';
import { FiatOfferLists } from './FiatOfferLists.tsx';
import { OffersPage } from './OffersPage.tsx';
import { SendTransaction } from './paying.tsx';
import { Field, Lines, SelectedOffer, StepFooter } from './SelectedOffer.tsx';
import styles from './steps.module.css';
import { type OffersProps, useOffers } from './useOffers.ts';

/**
 * These two ids are both the values of the step state and the texts in the step list, so the
 * current step is found by comparing them.
 */
const BANK_ACCOUNT = 'TR_SELL_BANK_ACCOUNT_STEP';
const SEND_TRANSACTION = 'TR_SELL_CONFIRM_SEND_STEP';

interface BankProps {
  bankAccounts: BankAccount[];
  isBusy: boolean;
  onAdd(): void;
  onConfirm(bankAccount: BankAccount): void;
}

/**
 * Removes the blanks first, so a number that is already grouped isn't split twice, then sets one
 * after each four characters. The lookahead demands a further character, so none trails at the
 * end: "DE012345" becomes "DE01 2345" and "DE0123456" becomes "DE01 2345 6".
 */
const inBlocks = (number = '') => number.replaceAll(' ', '').replace(/.{4}(?=.)/g, '$& ');

const SelectBankAccount = ({ bankAccounts, isBusy, onAdd, onConfirm }: BankProps) => {
  const { translationString } = useTranslation();
  // The position in the list serves as the option's value, so two entries with the same number or
  // holder remain distinct.
  const options = bankAccounts.map((bank, value) => ({ bank, value }));
  // Evaluated as the initial state when the step is first drawn: the first verified account, or
  // null if there is none. Null keeps the confirm button disabled, and unverified options can't be
  // picked, so onConfirm receives a verified account.
  const [selected, setSelected] = useState(options.find(({ bank }) => bank.verified) ?? null);
  return (
    <>
      <Field
        label="TR_SELL_BANK_ACCOUNT"
        tooltip="TR_SELL_BANK_ACCOUNT_TOOLTIP"
        action={
          <Button variant="tertiary" icon="PLUS" data-test="add-output" isDisabled={isBusy} onClick={onAdd}>
            <Translation id="TR_SELL_ADD_BANK_ACCOUNT" />
          </Button>
        }
      >
        <Select
          aria-label={translationString('TR_SELL_BANK_ACCOUNT')}
          options={options}
          value={selected}
          isDisabled={isBusy || options.length < 2}
          isOptionDisabled={({ bank }) => !bank.verified}
          formatOptionLabel={({ bank }) => (
            <span className={cx(shared.row, styles.wide)}>
              <Lines title={bank.holder}>{inBlocks(bank.bankAccount)}</Lines>
              {bank.verified && <Icon icon="CHECK" size={15} color="var(--TEXT_GREEN)" />}
              <span className={bank.verified ? styles.good : shared.muted}>
                <Translation
                  id={bank.verified ? 'TR_SELL_BANK_ACCOUNT_VERIFIED' : 'TR_SELL_BANK_ACCOUNT_NOT_VERIFIED'}
                />
              </span>
            </span>
          )}
          onChange={setSelected}
        />
      </Field>
      <StepFooter>
        <Button
          isDisabled={!selected}
          isLoading={isBusy}
          onClick={() => selected && onConfirm(selected.bank)}
        >
          <Translation id="TR_SELL_GO_TO_TRANSACTION" />
        </Button>
      </StepFooter>
    </>
  );
};

const SellOffers = (props: OffersProps<SellQuoteRequest>) => {
  const actions = useActions({ requestSellTrade });
  const order = useSelector((state) => selectOpenOrder(state, 'sell'));
  const offers = useOffers('sell', props, order?.data);
  const { selectedQuote, setSelectedQuote, takeOffer, callInProgress, call } = offers;
  // The order counts only for the first render. After that, confirmTrade is what moves the step
  // on.
  const [step, setStep] = useState<typeof BANK_ACCOUNT | typeof SEND_TRANSACTION>(
    order ? SEND_TRANSACTION : BANK_ACCOUNT,
  );
  // Sends the quote it is given, not the selected one, because it is used before a quote is
  // selected as well as with a bank account added.
  const requestTrade = (quote: SellFiatTrade) =>
    actions.requestSellTrade(props.account, props.request, quote);

  const selectQuote = (quote: SellFiatTrade) => {
    // Without a quote id, or while a bank account has yet to be registered or verified, the trade
    // is requested as part of taking the offer. Otherwise takeOffer gets no such callback, and the
    // request waits until a bank account is confirmed.
    const needsPage = !quote.quoteId || needToRegisterOrVerifyBankAccount(quote);
    void takeOffer(quote, needsPage ? () => requestTrade(quote) : undefined);
  };
  // Stands after the last hook, since a return before one would change the order of hooks. Below
  // it the selected quote is known to exist.
  if (!selectedQuote) return <FiatOfferLists type="sell" offers={offers} onTake={selectQuote} />;

  const confirmTrade = async (bankAccount: BankAccount) => {
    const trade = await call(() => requestTrade({ ...selectedQuote, bankAccount }));
    // No trade came back, so the quote and the step stay as they are and the user can confirm
    // again.
    if (!trade) return;
    // The partner's answer replaces the quote, so the summary and the payment step work with the
    // trade as it was agreed.
    setSelectedQuote(trade);
    setStep(SEND_TRANSACTION);
  };

  // A quote without bank accounts yields an empty list: the select and the confirm button are then
  // disabled, and adding an account is the way on. Adding sends the quote without a newly chosen
  // account and doesn't change the step.
  return (
    <SelectedOffer offers={offers} steps={[BANK_ACCOUNT, SEND_TRANSACTION]} step={step}>
      {step === BANK_ACCOUNT ? (
        <SelectBankAccount
          bankAccounts={selectedQuote.bankAccounts ?? []}
          isBusy={callInProgress}
          onAdd={() => void call(() => requestTrade(selectedQuote))}
          onConfirm={(bankAccount) => void confirmTrade(bankAccount)}
        />
      ) : (
        <SendTransaction type="sell" offers={offers} />
      )}
    </SelectedOffer>
  );
};

export const CoinmarketSellOffersPage = () => <OffersPage type="sell" view={SellOffers} />;
