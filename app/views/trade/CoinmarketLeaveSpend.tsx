/*
 * Shows a small dialog with two ways on: one accepts that the spend page has been left, the other
 * goes back to it with the account held in the sell state. Both close the dialog through onCancel
 * first and differ in what they dispatch after that.
 */
import { Button } from '@orvel/components';
import { Translation } from '@orvel/content';
import { goto } from '../../actions/router/goto.ts';
import { setShowLeaveModal } from '../../actions/trade/tradeActions.ts';
import { AppModal } from '../../components/common/AppModal.tsx';
import type { DialogProps } from '../../components/Screens.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import styles from './trade.module.css';

/** Only the spend page hears the voucher shop's checkouts. */
export const CoinmarketLeaveSpend = ({ onCancel }: DialogProps<'coinmarket-leave-spend'>) => {
  const actions = useActions({ goto, setShowLeaveModal });
  const account = useSelector(({ wallet }) => wallet.coinmarket.sell.spendAccount);
  // Nothing is opened here: lowering the flag is all, and the user remains on the page that is
  // already on screen.
  const leave = () => {
    onCancel();
    actions.setShowLeaveModal(false);
  };
  // Unlike leave, this doesn't touch the flag.
  const stay = () => {
    onCancel();
    void actions.goto('wallet-coinmarket-spend', account);
  };

  return (
    <AppModal
      size="small"
      cancelable
      onCancel={onCancel}
      heading={<Translation id="TR_SPEND_LEAVE_MODAL_HEADER" />}
      description={<Translation id="TR_SPEND_LEAVE_MODAL_INFO" />}
    >
      <div className={styles.buttons}>
        <Button variant="secondary" onClick={leave}>
          <Translation id="TR_SPEND_LEAVE" />
        </Button>
        <Button onClick={stay}>
          <Translation id="TR_SPEND_STAY" />
        </Button>
      </div>
    </AppModal>
  );
};
