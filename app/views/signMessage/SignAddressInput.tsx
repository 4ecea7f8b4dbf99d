/*
 * Offers an account's addresses in grouped, searchable options and hands the chosen address and
 * path to the form. The form holds the choice and passes back only its `path`, from which the full
 * option is found again on each render. A chosen address gets a button beside it that starts the
 * action for showing it.
 */
import { Icon, Select, type SelectProps } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useMemo } from 'react';
import { showMessageAddress } from '../../actions/receive/showAddress.ts';
import { PartialAddress } from '../../components/receive/PartialAddress.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useDevice } from '../../hooks/useDevice.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { Account } from '../../state/wallet/Account.ts';
import { getSignAddresses, type SignAddress } from '../../utils/signMessage/getSignAddresses.ts';
import styles from './SignAddressInput.module.css';

/** The address as its label, the path as its value. */
type Option = { label: string; value: string };

interface Props extends Pick<SelectProps<Option>, 'state' | 'bottomText' | 'onBlur'> {
  account: Account;
  /** Of the chosen address. */
  path: string;
  /**
   * Called without a choice when the selection is cleared.
   */
  onChange(choice?: SignAddress): void;
}

/**
 * The index is the last part of the path: `m/84'/0'/0'/0/1` gives "/1".
 */
const HiddenAddressRow = ({ label, value }: Option) => (
  <span className={styles.row}>
    <span className={styles.index}>/{value.split('/').at(-1)}</span>
    <PartialAddress address={label} />
  </span>
);

/**
 * Takes the chosen option as it is, so `label` is the address and `value` the path handed to the
 * action.
 */
const VerifyAddressButton = ({ label, value }: Option) => {
  const actions = useActions({ showMessageAddress });
  const { isLocked } = useDevice();
  return (
    <button
      type="button"
      className={styles.verify}
      disabled={isLocked(true)}
      onClick={() => void actions.showMessageAddress(label, value)}
    >
      <span className={styles.verifyText}>
        <Translation id="TR_REVEAL_ADDRESS" />
      </span>
      <Icon icon="SHOW" size={16} color="currentColor" />
    </button>
  );
};

/** Picks the address that signs. An Ethereum account has only one. */
export const SignAddressInput = ({ account, path, onChange, ...field }: Props) => {
  const revealed = useSelector(({ wallet }) => wallet.receive);
  // Rebuilt when the account or the revealed addresses change; other renders, such as those while
  // a message is typed, keep the same option objects.
  const groups = useMemo(
    () =>
      getSignAddresses(account, revealed).map(({ title, addresses }) => ({
        label: title && <Translation id={title} />,
        options: addresses.map((entry) => ({ label: entry.address, value: entry.path })),
      })),
    [account, revealed],
  );
  // An empty path, or one that is not among the options, finds nothing. The select then gets
  // `null`, which shows it as empty, and the button is left out.
  const chosen = groups.flatMap(({ options }) => options).find(({ value }) => value === path);

  // An Ethereum account cannot change the choice, so its path has to come from the form's
  // defaults.
  return (
    <div className={styles.field}>
      <Select<Option>
        {...field}
        label={<Translation id="TR_ADDRESS" />}
        data-test="@sign-verify/sign-address"
        isSearchable
        noError={false}
        isDisabled={account.networkType === 'ethereum'}
        hideTextCursor={!!chosen}
        options={groups}
        value={chosen ?? null}
        formatOptionLabel={(option) => <HiddenAddressRow {...option} />}
        onChange={(option) => onChange(option ? { address: option.label, path: option.value } : undefined)}
      />
      {chosen && <VerifyAddressButton {...chosen} />}
    </div>
  );
};
