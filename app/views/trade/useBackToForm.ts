import { useEffect } from 'react';
import { gotoTradePage } from '../../actions/trade/tradeActions.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { Account } from '../../state/wallet/Account.ts';
import type { FlowType } from '../../state/wallet/CoinmarketState.ts';

/** Leaves a page that has nothing to show, as soon as no dialog stands above it. */
export const useBackToForm = (type: FlowType, account: Account, isEmpty: boolean) => {
  const actions = useActions({ gotoTradePage });
  const isOnTop = useSelector(
    ({ modal, router }) => modal.context === '@modal/context-none' && router.app === 'wallet',
  );
  useEffect(() => {
    if (isEmpty && isOnTop) void actions.gotoTradePage(type, 'form', account);
  }, [actions, type, account, isEmpty, isOnTop]);
};
