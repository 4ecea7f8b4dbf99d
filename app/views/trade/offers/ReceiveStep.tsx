/*
 * Asks where the coins of an exchange should be sent and hands the answer on as a receiver.
 * useReceiveChoice builds the options from the ticker, the device and the wallet's accounts, and
 * its result comes into ReceiveStep as the choice prop. Depending on the selected option, the
 * address is either one of the account's own or typed by hand. Address and extra field are checked
 * on each render, and both must pass before VerifyAddress is enabled and can lead to onContinue.
 */
import { Icon, Input, Select } from '@orvel/components';
import { type MessageId, Translation, useTranslation } from '@orvel/content';
import { useState } from 'react';
import { openModal } from '../../../actions/modal/modalActions.ts';
import { useActions } from '../../../hooks/useActions.ts';
import { useDevice } from '../../../hooks/useDevice.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { Account } from '../../../state/wallet/Account.ts';
import type { ExchangeTrade, ExtraFieldDescription } from '../../../state/wallet/partnerRecords.ts';
import type { NetworkEntry } from '../../../tables/NETWORKS.ts';
import { getNetwork } from '../../../utils/network/getNetwork.ts';
import { fieldInputState } from '../../../utils/send/formErrors.ts';
import { getAssetSymbol } from '../../../utils/trade/tradeAssets.ts';
import { isHexString, isIntegerString } from '../../../utils/validation/numbers.ts';
import { validateAddress } from '../../../utils/validation/validateAddress.ts';
import type { Receiver } from '../frame/TradeSummary.tsx';
import shared from '../trade.module.css';
import { AccountWithBalance, AddressOptions, useOwnAddress, VerifyAddress } from './receiving.tsx';
import { Field, Lines } from './SelectedOffer.tsx';

/** Its value is an own account's key, "ADD_ORVEL" for a new one or "NON_ORVEL" for an address elsewhere. */
interface ReceiveOption {
  /**
   * Doubles as the option's identity: the chosen value is looked up among the options by this
   * string.
   */
  value: string;
  account?: Account;
}

/**
 * Derived from the hook, so the type follows whatever the hook returns.
 */
export type ReceiveChoice = ReturnType<typeof useReceiveChoice>;

/** Where an exchange's coins can go, and what the user has chosen. */
export const useReceiveChoice = (ticker: string) => {
  const actions = useActions({ openModal });
  const { device } = useDevice();
  // Stays without a value when the ticker matches no coin the wallet knows. In that case there is
  // no network, no own account is offered, and the ticker itself serves as the coin's name.
  const symbol = useSelector(({ wallet }) =>
    getAssetSymbol(ticker, wallet.coinmarket.exchange.exchangeCoinInfo),
  );
  // Keeps this device's accounts of the coin that are in use or visible. The first normal account
  // is kept even when it is empty and hidden, so an empty hidden account with index 0 is listed,
  // while one with index 1 is not.
  const accounts = useSelector(({ wallet }) =>
    wallet.accounts.filter(
      (account) =>
        account.deviceState === device?.state &&
        account.symbol === symbol &&
        (!account.empty || account.visible || (account.index === 0 && account.accountType === 'normal')),
    ),
  );
  // Holds just the value, not the option. The option is looked up afresh on each render, so it
  // carries the current account record, and a key that has gone falls back to the first option.
  const [chosen, setChosen] = useState<string>();

  const network = symbol ? getNetwork(symbol) : null;
  // Own accounts need a network the wallet knows and a device that doesn't list the coin among its
  // unavailable capabilities. If either fails, "NON_ORVEL" is the sole option.
  const isOwn = !!network && !device?.unavailableCapabilities?.[network.symbol];
  // The order matters because the first option is the default. With two accounts it is the first
  // account; with a supported coin but no account it is "ADD_ORVEL", which is reported below as no
  // selection; with an unsupported coin it is "NON_ORVEL".
  const options: ReceiveOption[] = [
    ...(isOwn
      ? [...accounts.map((account) => ({ value: account.key, account })), { value: 'ADD_ORVEL' }]
      : []),
    { value: 'NON_ORVEL' },
  ];
  const selected = options.find(({ value }) => value === chosen) ?? options[0];

  return {
    network,
    /** What the coins are called that the chosen account or address holds. */
    symbol: (symbol ?? ticker).toUpperCase(),
    options,
    selected: selected?.value === 'ADD_ORVEL' ? undefined : selected,
    // "ADD_ORVEL" is an action rather than a choice: it opens the dialog and leaves the stored
    // value alone, so closing the dialog changes nothing. An account added there can turn up among
    // the options through the selector above, and becomes the default if there was none before.
    choose({ value }: ReceiveOption) {
      if (value !== 'ADD_ORVEL') setChosen(value);
      else if (device)
        actions.openModal({ type: 'add-account', device, symbol: network?.symbol, noRedirect: true });
    },
  };
};

/** An address of a coin that the wallet doesn't know is left to the partner to check. */
const checkAddress = (address: string, network: NetworkEntry | null): MessageId | undefined => {
  // An empty address is refused even when the network is unknown, since the format check below is
  // then skipped.
  if (!address) return 'TR_EXCHANGE_RECEIVING_ADDRESS_REQUIRED';
  return network && !validateAddress(address, network.symbol)
    ? 'TR_EXCHANGE_RECEIVING_ADDRESS_INVALID'
    : undefined;
};

/**
 * Without a description the defaults apply: nothing is required, and an empty text passes.
 */
const checkExtraField = (
  text: string,
  { required, type }: ExtraFieldDescription = {},
): MessageId | undefined => {
  if (!text) return required ? 'TR_EXCHANGE_EXTRA_FIELD_REQUIRED' : undefined;
  // Type 'hex' needs a hex string and 'number' an integer; any other type, or none, accepts
  // whatever was typed.
  const isValid = type === 'hex' ? isHexString(text) : type !== 'number' || isIntegerString(text);
  return isValid ? undefined : 'TR_EXCHANGE_EXTRA_FIELD_INVALID';
};

const OptionLabel = ({ option: { value, account }, symbol }: { option: ReceiveOption; symbol: string }) => {
  // An option with an account is drawn from that account; the two fixed options have none and
  // differ in icon and text.
  if (account) return <AccountWithBalance account={account} />;
  const isNew = value === 'ADD_ORVEL';
  const id = isNew ? 'TR_EXCHANGE_CREATE_ORVEL_ACCOUNT' : 'TR_EXCHANGE_USE_NON_ORVEL_ACCOUNT';
  return (
    <span className={shared.row}>
      <Icon icon={isNew ? 'PLUS' : 'NON_ORVEL'} size={24} color="currentColor" />
      <Lines title={<Translation id={id} values={{ symbol }} />} />
    </span>
  );
};

interface Props {
  quote: ExchangeTrade;
  choice: ReceiveChoice;
  isBusy: boolean;
  /**
   * Called with a trimmed address that has passed the check; an empty extra field is passed as
   * undefined rather than as an empty string.
   */
  onContinue(receiver: Receiver): void;
}

/** The first step of an exchange. */
export const ReceiveStep = ({
  quote: { receive, extraFieldDescription: extra },
  choice,
  isBusy,
  onContinue,
}: Props) => {
  const { translationString } = useTranslation();
  const { options, selected, symbol } = choice;
  // Undefined both when nothing is selected and when the address lies elsewhere, which is why
  // isForeign looks at the option's value instead.
  const account = selected?.account;
  const isForeign = selected?.value === 'NON_ORVEL';
  const [own, chooseAddress] = useOwnAddress(account);
  // Both are absent until something is typed, and show no error till then.
  const [typed, setTyped] = useState<string>();
  // This and the typed address live here rather than in the inputs, so both survive a switch to an
  // own account and back.
  const [extraField, setExtraField] = useState<string>();

  // What is typed stays as it is; blanks around it, as they come along with a copy, are no part of it.
  const address = (isForeign ? typed?.trim() : own?.address) ?? '';
  // The trimmed text is what gets checked and sent on, while the input keeps showing extraField
  // untouched.
  const memo = extraField?.trim() ?? '';
  // Own addresses go through the same check. If the account has yielded no address yet, the text
  // is empty and counts as a missing address, which keeps the button disabled.
  const addressError = checkAddress(address, choice.network);
  const extraError = checkExtraField(memo, extra);
  const extraTexts = {
    extraFieldName: extra?.name,
    extraFieldDescription: extra?.description,
    toCurrency: receive,
  };

  // The account list is locked when it has fewer than two options. The address, extra field and
  // button appear only after something is selected, so a coin with no account yet first shows just
  // the list. For an address elsewhere, the button is disabled from the start although the error
  // text waits until something is typed.
  return (
    <>
      <div className={shared.muted}>
        <Translation id="TR_EXCHANGE_RECEIVING_ADDRESS_INFO" values={{ symbol: receive }} />
      </div>
      <Field
        label="TR_EXCHANGE_RECEIVING_ACCOUNT"
        tooltip={
          isForeign
            ? 'TR_EXCHANGE_RECEIVE_NON_ORVEL_ACCOUNT_QUESTION_TOOLTIP'
            : 'TR_EXCHANGE_RECEIVE_ACCOUNT_QUESTION_TOOLTIP'
        }
      >
        <Select
          data-test="@trade/receive-account"
          aria-label={translationString('TR_EXCHANGE_RECEIVING_ACCOUNT')}
          placeholder={translationString('TR_EXCHANGE_SELECT_RECEIVE_ACCOUNT', { symbol })}
          options={options}
          value={selected ?? null}
          isDisabled={isBusy || options.length < 2}
          formatOptionLabel={(option) => <OptionLabel option={option} symbol={symbol} />}
          onChange={(option) => option && choice.choose(option)}
        />
      </Field>
      {selected && (
        <>
          <Field
            label="TR_EXCHANGE_RECEIVING_ADDRESS"
            tooltip={
              isForeign
                ? 'TR_EXCHANGE_RECEIVE_NON_ORVEL_ADDRESS_QUESTION_TOOLTIP'
                : 'TR_EXCHANGE_RECEIVE_ADDRESS_QUESTION_TOOLTIP'
            }
          >
            {account ? (
              <AddressOptions account={account} selected={own} isDisabled={isBusy} onChange={chooseAddress} />
            ) : (
              <Input
                noTopLabel
                monospace
                aria-label={translationString('TR_EXCHANGE_RECEIVING_ADDRESS')}
                isDisabled={isBusy}
                value={typed ?? ''}
                state={typed === undefined ? undefined : fieldInputState(addressError, address)}
                noError={typed === undefined || !addressError}
                bottomText={addressError && <Translation id={addressError} />}
                onChange={({ target }) => setTyped(target.value)}
              />
            )}
          </Field>
          {extra && (
            <Field
              label={<Translation id="TR_EXCHANGE_EXTRA_FIELD" values={extraTexts} />}
              tooltip={<Translation id="TR_EXCHANGE_EXTRA_FIELD_QUESTION_TOOLTIP" values={extraTexts} />}
            >
              <Input
                noTopLabel
                monospace
                aria-label={extra.name}
                isDisabled={isBusy}
                value={extraField ?? ''}
                state={fieldInputState(extraError, extraField)}
                noError={!extraError}
                bottomText={extraError && <Translation id={extraError} values={extraTexts} />}
                onChange={({ target }) => setExtraField(target.value)}
              />
            </Field>
          )}
          <VerifyAddress
            type="exchange"
            account={account}
            own={own}
            isDisabled={!!addressError || !!extraError}
            isLoading={isBusy}
            onContinue={() => onContinue({ account, address, extraField: memo || undefined })}
          />
        </>
      )}
    </>
  );
};
