import { Button, Card, H2 } from '@orvel/components';
import { Translation } from '@orvel/content';
import { gotoTradePage } from '../../../actions/trade/tradeActions.ts';
import { Image } from '../../../components/common/Image.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import type { Account } from '../../../state/wallet/Account.ts';
import type { FlowType } from '../../../state/wallet/CoinmarketState.ts';
import shared from '../trade.module.css';
import { FlowLayout } from './FlowLayout.tsx';

/** A provider's page has led back to a trade of another wallet's account. */
export const OtherWallet = ({ type, account }: { type: FlowType; account: Account }) => {
  const actions = useActions({ gotoTradePage });
  return (
    <FlowLayout type={type}>
      <Card noPadding>
        <div className={shared.message} role="status">
          <Image image="UNI_WARNING" />
          <H2>
            <Translation id="TR_TRADE_OTHER_WALLET" />
          </H2>
          <p>
            <Translation id="TR_TRADE_OTHER_WALLET_DESC" />
          </p>
          <Button variant="secondary" onClick={() => void actions.gotoTradePage(type, 'form', account)}>
            <Translation id="TR_COINMARKET_NO_OFFERS_BACK_BUTTON" />
          </Button>
        </div>
      </Card>
    </FlowLayout>
  );
};
