/*
 * Shows the offers for a purchase and, once one is taken, the form for the address that receives
 * the coins. Both views share the state from useOffers: taking a quote sets selectedQuote, which
 * switches from the lists to the form. Continuing there passes the account, the quote and the
 * chosen address to goToPayment.
 */
import { goToPayment, logInToBuy } from '../../../actions/trade/buyActions.ts';
import { useActions } from '../../../hooks/useActions.ts';
import type { BuyQuoteRequest, BuyTrade } from '../../../state/wallet/partnerRecords.ts';
import { FiatOfferLists } from './FiatOfferLists.tsx';
import { OffersPage } from './OffersPage.tsx';
import { AccountWithBalance, AddressOptions, useOwnAddress, VerifyAddress } from './receiving.tsx';
import { Field, SelectedOffer } from './SelectedOffer.tsx';
import styles from './steps.module.css';
import { type OffersProps, useOffers } from './useOffers.ts';

const BuyOffers = (props: OffersProps<BuyQuoteRequest>) => {
  const { account, request } = props;
  const actions = useActions({ goToPayment, logInToBuy });
  const offers = useOffers('buy', props);
  const { selectedQuote, takeOffer, callInProgress, call } = offers;
  const [own, chooseAddress] = useOwnAddress(account);

  // A quote without a quoteId hands takeOffer a log-in action for that same quote as its second
  // argument; one with an id hands it nothing.
  const selectQuote = (quote: BuyTrade) =>
    void takeOffer(quote, quote.quoteId ? undefined : () => actions.logInToBuy(account, request, quote));
  // This return has to stay below the hooks, which must run in the same order whether or not a
  // quote is selected.
  if (!selectedQuote) return <FiatOfferLists type="buy" offers={offers} onTake={selectQuote} />;

  return (
    <SelectedOffer offers={offers}>
      <Field label="TR_BUY_RECEIVING_ACCOUNT" tooltip="TR_BUY_RECEIVE_ACCOUNT_QUESTION_TOOLTIP">
        <div className={styles.box}>
          <AccountWithBalance account={account} />
        </div>
      </Field>
      <Field label="TR_BUY_RECEIVING_ADDRESS" tooltip="TR_BUY_RECEIVE_ADDRESS_QUESTION_TOOLTIP">
        <AddressOptions
          account={account}
          selected={own}
          isDisabled={callInProgress}
          onChange={chooseAddress}
        />
      </Field>
      <VerifyAddress
        type="buy"
        account={account}
        own={own}
        isLoading={callInProgress}
        onContinue={() => own && void call(() => actions.goToPayment(account, selectedQuote, own.address))}
      />
    </SelectedOffer>
  );
};

export const CoinmarketBuyOffersPage = () => <OffersPage type="buy" view={BuyOffers} />;
