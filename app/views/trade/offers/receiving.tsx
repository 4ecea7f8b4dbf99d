/*
 * Supplies the receiving side of a purchase or an exchange: an account with its balance, the
 * choice among its addresses, and a footer that asks for confirmation on the device before it goes
 * on. The chosen address is held as a string and looked up in the account's address map, which
 * gives the record that the menu shows and the footer checks. Confirmation is compared with that
 * record's address, so picking another address brings the verify button back.
 */
import { Button, CoinLogo, cx, DeviceImage, Select } from '@orvel/components';
import { Translation, useTranslation } from '@orvel/content';
import { useState } from 'react';
import { verifyAddress } from '../../../actions/trade/verifyAddress.ts';
import { FiatValue } from '../../../components/common/FiatValue.tsx';
import { FormattedCryptoAmount } from '../../../components/common/FormattedCryptoAmount.tsx';
import { Monospace } from '../../../components/common/Monospace.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useDevice } from '../../../hooks/useDevice.ts';
import { type OwnAddress, useOwnAddressMap } from '../../../hooks/useOwnAddressMap.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { Account } from '../../../state/wallet/Account.ts';
import { TRADE_FLOWS } from '../../../tables/TRADE_FLOWS.ts';
import { formatNetworkAmount } from '../../../utils/amount/formatNetworkAmount.ts';
import { getModelNumber } from '../../../utils/device/deviceTraits.ts';
import { getUnusedAddressFromAccount } from '../../../utils/trade/tradeAssets.ts';
import { AccountName } from '../frame/TradeSummary.tsx';
import shared from '../trade.module.css';
import { Lines, StepFooter } from './SelectedOffer.tsx';
import styles from './steps.module.css';

/**
 * The bullet is rendered together with the fiat value, so no stray separator is left when there is
 * none.
 */
const Balance = ({ amount, symbol }: Record<'amount' | 'symbol', string>) => (
  <>
    <FormattedCryptoAmount value={amount} symbol={symbol} />
    <FiatValue amount={amount} symbol={symbol}>
      {({ value }) => value && <> • {value}</>}
    </FiatValue>
  </>
);

export const AccountWithBalance = ({ account }: { account: Account }) => (
  <span className={shared.row}>
    <CoinLogo symbol={account.symbol} size={24} />
    <Lines title={<AccountName account={account} />}>
      <Balance amount={account.formattedBalance} symbol={account.symbol} />
    </Lines>
  </span>
);

/** The address of an account that is to receive: its first unused one, until the user chooses another. */
export const useOwnAddress = (account?: Account) => {
  const addresses = useOwnAddressMap(account);
  // Holds the address rather than its record, so the record returned is read from the current map.
  // When the account changes, the old address is missing from the new map and the first unused one
  // takes over. That update happens during render, which React allows for a component's own state.
  // It can't loop: it needs `addresses[first]` to exist, and once that address is chosen the
  // lookup succeeds.
  const [chosen, choose] = useState('');
  // Falls back to an empty string when there is no account or it yields no address.
  const first = (account && getUnusedAddressFromAccount(account).address) ?? '';
  // The address stays when a payment makes it a used one: the user may have confirmed it on the device by then.
  if (!addresses[chosen] && addresses[first]) choose(first);
  return [addresses[chosen], choose] as const;
};

interface AddressProps {
  account: Account;
  selected?: OwnAddress;
  isDisabled: boolean;
  onChange(address: string): void;
}

/**
 * A menu is offered for networks of the bitcoin type alone; for others the selected address is
 * plain text and `onChange` isn't called.
 */
export const AddressOptions = ({
  account: { addresses, symbol, networkType },
  selected,
  isDisabled,
  onChange,
}: AddressProps) => {
  const { translationString } = useTranslation();
  if (networkType !== 'bitcoin') {
    return (
      <div className={styles.box}>
        <Monospace>{selected?.address}</Monospace>
      </div>
    );
  }
  // The address doubles as the option's `value`. The other fields are kept because the label
  // formatter reads the path and balance from the option.
  const toOption = (own: OwnAddress) => ({ ...own, value: own.address });
  return (
    <Select<ReturnType<typeof toOption>>
      data-test="@trade/address"
      aria-label={translationString('TR_BUY_RECEIVING_ADDRESS')}
      isDisabled={isDisabled}
      options={[
        {
          label: <Translation id="RECEIVE_TABLE_NOT_USED" />,
          options: addresses?.unused.map(toOption) ?? [],
        },
        { label: <Translation id="RECEIVE_TABLE_USED" />, options: addresses?.used.map(toOption) ?? [] },
      ]}
      value={selected ? toOption(selected) : null}
      formatOptionLabel={({ address, path, balance = '0' }) => (
        <Lines title={<Monospace>{address}</Monospace>}>
          {path} • <Balance amount={formatNetworkAmount(balance, symbol)} symbol={symbol} />
        </Lines>
      )}
      onChange={(option) => option && onChange(option.address)}
    />
  );
};

interface FooterProps {
  type: 'buy' | 'exchange';
  /** Absent when the coins go outside the wallet, where the device has nothing to confirm. */
  account?: Account;
  /**
   * While this is undefined, the verify button stays disabled.
   */
  own?: OwnAddress;
  /**
   * Applies to the button that goes on, not to the one that verifies.
   */
  isDisabled?: boolean;
  isLoading: boolean;
  onContinue(): void;
}

/** Goes on only with an own address that the device has confirmed. */
export const VerifyAddress = ({ type, account, own, isDisabled, isLoading, onContinue }: FooterProps) => {
  const { texts } = TRADE_FLOWS[type];
  const actions = useActions({ verifyAddress });
  const { device, isLocked } = useDevice();
  // Holds for one address and one type of trade: with address A confirmed and B selected, this is
  // false. Without the `!!own` guard, two undefined values would count as a match.
  const isVerified = useSelector(
    ({ wallet }) => !!own && wallet.coinmarket[type].addressVerified === own.address,
  );

  // Only the verify button has a key, so React replaces one button with the other when the
  // confirmation arrives, instead of reusing the same element.
  return (
    <StepFooter>
      {isVerified && (
        <div className={cx(shared.row, styles.good)}>
          <DeviceImage brenikModel={getModelNumber(device)} height={28} />
          <Translation id={texts.verified} />
        </div>
      )}
      {account && !isVerified ? (
        <Button
          key="verify"
          isDisabled={!own || isLocked() || !device?.available}
          onClick={() => own && void actions.verifyAddress(type, account, own.address, own.path)}
        >
          <Translation id={texts.verify} />
        </Button>
      ) : (
        <Button isDisabled={isDisabled} isLoading={isLoading} onClick={onContinue}>
          <Translation id={texts.goToPayment} />
        </Button>
      )}
    </StepFooter>
  );
};
