/*
 * Tells the user that the trade they came back to belongs to another wallet, and offers one button
 * to that kind of trade's form. It uses the same frame as offers and details, so the type sets the
 * target of both ways back.
 */
import { Button, Card, H2 } from '@orvel/components';
import { Translation } from '@orvel/content';
import { goto } from '../../../actions/router/goto.ts';
import { Image } from '../../../components/common/Image.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import type { Account } from '../../../state/wallet/Account.ts';
import type { FlowType } from '../../../state/wallet/CoinmarketState.ts';
import { TRADE_FLOWS } from '../../../tables/TRADE_FLOWS.ts';
import { getAccountParams } from '../../../utils/trade/tradeAssets.ts';
import shared from '../trade.module.css';
import { FlowLayout } from './FlowLayout.tsx';

/** A provider's page has led back to a trade of another wallet's account. This wallet may have none of that number. */
export const OtherWallet = ({ type, account }: { type: FlowType; account?: Account }) => {
  // The account is optional, and TradePage passes none. The route is then opened without account
  // parameters, instead of with those of an account that this wallet may not have.
  const actions = useActions({ goto });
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
          <Button
            variant="secondary"
            onClick={() =>
              void actions.goto(TRADE_FLOWS[type].routes.form, account && getAccountParams(account))
            }
          >
            <Translation id="TR_COINMARKET_NO_OFFERS_BACK_BUTTON" />
          </Button>
        </div>
      </Card>
    </FlowLayout>
  );
};
