/*
 * Shows the next unused receive address in part, with a button that asks the parent to reveal it.
 * The parent decides when revealing is allowed and does the work; this card adds only the case in
 * which there is no fresh address. The text then says that the limit is exceeded, and the button
 * is disabled.
 */
import { Button } from '@orvel/components';
import { Translation } from '@orvel/content';
import { Card } from '../../components/common/Card.tsx';
import { HiddenPlaceholder } from '../../components/common/HiddenPlaceholder.tsx';
import { LearnMoreLink } from '../../components/common/LearnMoreLink.tsx';
import { QuestionTooltip } from '../../components/common/QuestionTooltip.tsx';
import { PartialAddress } from '../../components/receive/PartialAddress.tsx';
import type { Account } from '../../state/wallet/Account.ts';
import type { ReceiveAddresses } from '../../utils/receive/receiveAddresses.ts';
import styles from './FreshAddress.module.css';

interface Props {
  account: Account;
  fresh: ReceiveAddresses['fresh'];
  isDisabled: boolean;
  showAddress(path: string, address: string): void;
}

/** For coins whose addresses have changed their form, which a sender may not know yet. */
const getFormatNote = ({ symbol, accountType }: Account) => {
  // Applies to each account type of this coin, while the Litecoin note below is limited to segwit
  // accounts. Other accounts get no tooltip content.
  if (symbol === 'bch') return <LearnMoreLink message="TR_BCH_ADDRESS_INFO" url="BCH_ADDRESS_INFO_URL" />;
  if (symbol === 'ltc' && accountType === 'segwit') {
    return <LearnMoreLink message="TR_LTC_ADDRESS_INFO" url="LTC_ADDRESS_INFO_URL" />;
  }
  return undefined;
};

/**
 * Only accounts of the `bitcoin` network type are labelled as having a fresh address; others get
 * the plain label. The check of `fresh` in the click handler repeats the disabled state, and also
 * lets TypeScript read the path and address.
 */
export const FreshAddress = ({ account, fresh, isDisabled, showAddress }: Props) => (
  <Card className={styles.card} data-reveal-on-focus>
    <div>
      <QuestionTooltip
        className={styles.label}
        label={account.networkType === 'bitcoin' ? 'RECEIVE_ADDRESS_FRESH' : 'RECEIVE_ADDRESS'}
        tooltip={getFormatNote(account)}
      />
      <div className={styles.address} data-test="@wallet/receive/fresh-address">
        {fresh ? (
          <HiddenPlaceholder intensity={8}>
            <PartialAddress address={fresh.address} />
          </HiddenPlaceholder>
        ) : (
          <Translation id="RECEIVE_ADDRESS_LIMIT_EXCEEDED" />
        )}
      </div>
    </div>
    <Button
      icon="BRENIK_LOGO"
      data-test="@wallet/receive/reveal-address-button"
      isDisabled={isDisabled || !fresh}
      onClick={() => fresh && showAddress(fresh.path, fresh.address)}
    >
      <Translation id="RECEIVE_ADDRESS_REVEAL" />
    </Button>
  </Card>
);
