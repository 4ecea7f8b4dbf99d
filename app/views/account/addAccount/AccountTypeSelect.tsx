/*
 * Lets the user choose among the account types of a coin and describes the chosen one. The options
 * come from getAccountTypes for the network's symbol, and a choice is handed up as a whole network
 * entry. Nothing is stored here: the parent owns the network and passes the new one back in.
 */
import { Select } from '@orvel/components';
import { Translation } from '@orvel/content';
import { ExternalLink } from '../../../components/common/TorAwareLink.tsx';
import type { AppDevice } from '../../../state/AppDevice.ts';
import type { NetworkEntry } from '../../../tables/NETWORKS.ts';
import {
  getAccountTypeDesc,
  getAccountTypeName,
  getAccountTypes,
  getAccountTypeTech,
  getAccountTypeUrl,
} from '../../../utils/account/accountType.ts';
import styles from './AccountTypeSelect.module.css';

interface Props {
  network: NetworkEntry;
  device: AppDevice;
  /**
   * Gets the entry of the chosen type, which has the same coin but its own bip43Path and
   * accountType.
   */
  onSelect(network: NetworkEntry): void;
}

/**
 * Shared by the options in the open list and the selected value. The name and the technical label
 * both come from the bip43Path, as they do on the details page.
 */
const formatOption = ({ network: { bip43Path } }: Pick<Props, 'network'>) => (
  <span>
    <Translation id={getAccountTypeName(bip43Path)} />
    <span className={styles.tech}>
      <Translation id={getAccountTypeTech(bip43Path)} />
    </span>
  </span>
);

const AccountTypeDescription = ({ network: { bip43Path } }: Pick<Props, 'network'>) => (
  <>
    <Translation id={getAccountTypeDesc(bip43Path)} />{' '}
    <ExternalLink href={getAccountTypeUrl(bip43Path)}>
      <Translation id="TR_LEARN_MORE" />
    </ExternalLink>
  </>
);

/** Nothing for a coin with one account type. */
export const AccountTypeSelect = ({ network, device, onSelect }: Props) => {
  // An entry without an accountType gets the value "normal". The selected option is later found by
  // comparing objects, not symbols, so network must be one of the very entries that
  // getAccountTypes returns; a copy would leave the select without a value.
  const options = getAccountTypes(network.symbol).map((entry) => ({
    value: entry.accountType ?? 'normal',
    network: entry,
  }));
  if (options.length < 2) return null;
  // An entry without an accountType is never looked up and so counts as supported. For the others,
  // a truthy entry in the device's unavailableCapabilities replaces the description with the
  // notice; the type can still be selected.
  const isUnsupported = network.accountType && device.unavailableCapabilities?.[network.accountType];
  return (
    <div>
      <Select
        label={<Translation id="TR_ACCOUNT_TYPE" />}
        data-test="@add-account/type"
        options={options}
        value={options.find((option) => option.network === network)}
        formatOptionLabel={formatOption}
        onChange={(option) => option && onSelect(option.network)}
      />
      <p className={styles.description}>
        {isUnsupported ? (
          <Translation id="TR_ACCOUNT_TYPE_BIP86_NOT_SUPPORTED" />
        ) : (
          <AccountTypeDescription network={network} />
        )}
      </p>
    </div>
  );
};
