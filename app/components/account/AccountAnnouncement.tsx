/*
 * Shows up to two notices about the selected account: that a ripple account holds less than its
 * reserve, and that the account was imported. The two conditions don't depend on each other, so
 * both cards can appear together.
 */
import { Translation } from '@orvel/content';
import { useExternalLink } from '../../hooks/useExternalLink.ts';
import type { SelectedAccountState } from '../../state/wallet/SelectedAccountState.ts';
import { URLS } from '../../tables/URLS.ts';
import { Decimal } from '../../utils/amount/Decimal.ts';
import { formatNetworkAmount } from '../../utils/amount/formatNetworkAmount.ts';
import { NotificationCard } from '../common/NotificationCard.tsx';

/**
 * The reserve comes in the smallest unit, like the balance it is compared with, and is converted
 * for the text: 10000000 becomes 10 XRP.
 */
const XrpReserveAnnouncement = ({ reserve }: { reserve: string }) => {
  const manual = useExternalLink(URLS.XRP_MANUAL_URL);
  return (
    <NotificationCard
      variant="info"
      button={{
        role: 'link',
        children: <Translation id="TR_LEARN_MORE" />,
        // These features keep the opened page from reaching back to this window and from learning
        // the address it was opened from.
        onClick: () => window.open(manual, '_blank', 'noopener,noreferrer'),
      }}
    >
      <Translation id="TR_XRP_RESERVE_INFO" values={{ minBalance: formatNetworkAmount(reserve, 'xrp') }} />
    </NotificationCard>
  );
};

const ImportedAccountAnnouncement = () => (
  <NotificationCard variant="info">
    <Translation id="TR_ACCOUNT_IMPORTED_ANNOUNCEMENT" />
  </NotificationCard>
);

/** What the user should know of the account itself. */
export const AccountAnnouncement = ({
  selectedAccount: { account },
}: {
  /**
   * Without an account nothing is shown. A balance equal to the reserve brings no notice, as the
   * comparison is strict.
   */
  selectedAccount: SelectedAccountState;
}) => (
  <>
    {account?.networkType === 'ripple' && new Decimal(account.balance).lt(account.misc.reserve) && (
      <XrpReserveAnnouncement reserve={account.misc.reserve} />
    )}
    {account?.imported && <ImportedAccountAnnouncement />}
  </>
);
