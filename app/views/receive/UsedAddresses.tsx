/*
 * Renders a table of receiving addresses, each row with an editable label, the amount received and
 * a button that hands the row's path and address to the caller's `showAddress`. `UsedAddresses`
 * owns the one piece of state, the number of rows to show, and cuts the list to it in the order
 * given. What isn't the list is passed on unchanged to the rows, which take the account's key,
 * symbol and labels from it.
 */
import { Button } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useState } from 'react';
import { Card } from '../../components/common/Card.tsx';
import { FormattedCryptoAmount } from '../../components/common/FormattedCryptoAmount.tsx';
import { HiddenPlaceholder } from '../../components/common/HiddenPlaceholder.tsx';
import { MetadataLabeling } from '../../components/labeling/MetadataLabeling.tsx';
import { PartialAddress } from '../../components/receive/PartialAddress.tsx';
import type { Account } from '../../state/wallet/Account.ts';
import { formatNetworkAmount } from '../../utils/amount/formatNetworkAmount.ts';
import type { AccountAddress } from '../../utils/receive/receiveAddresses.ts';
import styles from './UsedAddresses.module.css';

interface Props {
  account: Account;
  addresses: readonly AccountAddress[];
  showAddress(path: string, address: string): void;
}

/**
 * Takes over the parent's props without the list, so that `UsedAddresses` can spread its remaining
 * props into a row and the compiler notices if the two drift apart.
 */
interface RowProps extends Omit<Props, 'addresses'> {
  entry: AccountAddress;
  index: number;
}

/**
 * Serves as the first limit, as the limit after "show less" and as the length above which the
 * buttons appear at all. These uses must agree, or a short list would get buttons that do nothing.
 */
const PREVIEW_COUNT = 10;
const MORE_COUNT = 20;

const UsedAddressRow = ({ account: { key, symbol, metadata }, entry, index, showAddress }: RowProps) => {
  // Whether an amount is shown depends on `transfers`, not on `received`: with one transfer and no
  // received sum the row shows a formatted '0', and with no transfers it shows the "not used"
  // text.
  const { address, path, transfers, received } = entry;
  return (
    <tr className={styles.row} data-reveal-on-focus>
      <td data-test={`@wallet/receive/used-address/${index}`}>
        <div className={styles.address}>
          <MetadataLabeling
            payload={{
              type: 'addressLabel',
              accountKey: key,
              defaultValue: address,
              value: metadata.addressLabels[address],
            }}
            defaultVisibleValue={
              <HiddenPlaceholder>
                <PartialAddress address={address} />
              </HiddenPlaceholder>
            }
          />
        </div>
      </td>
      <td>
        {transfers > 0 ? (
          <FormattedCryptoAmount value={formatNetworkAmount(received || '0', symbol)} symbol={symbol} />
        ) : (
          <span className={styles.unused}>
            <Translation id="RECEIVE_TABLE_NOT_USED" />
          </span>
        )}
      </td>
      <td>
        <Button
          variant="tertiary"
          className={styles.reveal}
          data-test={`@metadata/confirm-on-device-button/${index}`}
          onClick={() => showAddress(path, address)}
        >
          <Translation id="TR_REVEAL_ADDRESS" />
        </Button>
      </td>
    </tr>
  );
};

/** The addresses that were handed out or paid, with what each has received. */
export const UsedAddresses = ({ addresses, ...row }: Props) => {
  // The limit may run past the end, which `slice` tolerates. With 35 addresses it goes 10, 30, 50:
  // at 50 "show more" disappears, and "show less" goes straight back to 10.
  const [limit, setLimit] = useState(PREVIEW_COUNT);
  // Has to come after `useState`, as React needs the same hooks in each render, also when the list
  // goes from empty to filled.
  if (!addresses.length) return null;
  return (
    <Card noVerticalPadding className={styles.card}>
      <table className={styles.table}>
        <thead>
          <tr>
            <th>
              <Translation id="RECEIVE_TABLE_ADDRESS" />
            </th>
            <th>
              <Translation id="RECEIVE_TABLE_RECEIVED" />
            </th>
            <td />
          </tr>
        </thead>
        <tbody>
          {addresses.slice(0, limit).map((entry, index) => (
            <UsedAddressRow key={entry.path} entry={entry} index={index} {...row} />
          ))}
        </tbody>
      </table>
      {addresses.length > PREVIEW_COUNT && (
        <div className={styles.buttons}>
          {limit < addresses.length && (
            <Button
              variant="tertiary"
              icon="ARROW_DOWN"
              alignIcon="right"
              onClick={() => setLimit(limit + MORE_COUNT)}
            >
              <Translation id="TR_SHOW_MORE" />
            </Button>
          )}
          {limit > PREVIEW_COUNT && (
            <Button
              variant="tertiary"
              icon="ARROW_UP"
              alignIcon="right"
              onClick={() => setLimit(PREVIEW_COUNT)}
            >
              <Translation id="TR_SHOW_LESS" />
            </Button>
          )}
        </div>
      )}
    </Card>
  );
};
