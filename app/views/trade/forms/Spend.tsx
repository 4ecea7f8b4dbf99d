/*
 * Offers a voucher shop to accounts whose coin the voucher provider takes. Spend finds that
 * provider in the sell list and mounts Shop, which asks for quotes, listens for checkouts as long
 * as it is mounted, and opens the site of the first quote on a click. The quotes state holds
 * either the answer or one of two words for waiting and failure.
 */
import { Button } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useEffect, useEffectEvent, useState } from 'react';
import { getVoucherQuotes, listenToCheckouts, openVoucherShop } from '../../../actions/trade/spendActions.ts';
import { useActions } from '../../../hooks/useActions.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { Account } from '../../../state/wallet/Account.ts';
import type { SellProviderInfo, VoucherQuote } from '../../../state/wallet/partnerRecords.ts';
import { isSameCode } from '../../../utils/trade/tradeAssets.ts';
import { CoinmarketLayout } from '../frame/CoinmarketLayout.tsx';
import { TradePage } from '../frame/TradePage.tsx';
import { CoinmarketSkeleton, FormMessage, LoadingFailed, MissingList } from './FormPage.tsx';

const Shop = ({ account, provider }: { account: Account; provider: SellProviderInfo }) => {
  const actions = useActions({ getVoucherQuotes, listenToCheckouts, openVoucherShop });
  // The word "loading" also starts the request: the effect below asks whenever the state takes
  // that value, so the retry button only has to set it again.
  const [quotes, setQuotes] = useState<VoucherQuote[] | 'loading' | 'failed'>('loading');

  // A null or undefined answer counts as failure, whereas an empty array is an answer and leads to
  // the "no providers" text.
  const ask = useEffectEvent(async () => setQuotes((await actions.getVoucherQuotes(account)) ?? 'failed'));
  useEffect(() => {
    if (quotes === 'loading') void ask();
  }, [quotes]);
  // Not anew with each change of the account: a checkout that is under way would be dropped.
  const listen = useEffectEvent(() => actions.listenToCheckouts({ account, provider }));
  // Whatever listen returns becomes the effect's cleanup, which runs when Shop unmounts.
  useEffect(() => listen(), []);

  if (quotes === 'loading') return <CoinmarketSkeleton />;
  if (quotes === 'failed') return <LoadingFailed onRetry={() => setQuotes('loading')} />;
  // Only the first quote counts; an empty list gives no siteUrl.
  const { siteUrl, error } = quotes[0] ?? {};
  if (!siteUrl || error) return <FormMessage text="TR_SPEND_NO_PROVIDERS" />;
  return (
    <FormMessage icon="INFO" text="TR_SPEND_PROVIDER_CONTENT_WINDOW">
      <Button
        icon="EXTERNAL_LINK"
        alignIcon="right"
        onClick={() => void actions.openVoucherShop(account, siteUrl)}
      >
        <Translation id="TR_SPEND_OPEN_WINDOW" />
      </Button>
    </FormMessage>
  );
};

const Spend = ({ account }: { account: Account }) => {
  const list = useSelector(({ wallet }) => wallet.coinmarket.sell.sellInfo?.sellList);
  if (!list) return <MissingList />;
  const provider = list.providers?.find(({ type }) => type === 'Voucher');
  // The key remounts Shop when the provider changes, so quotes and listener start anew for it.
  return provider?.tradedCoins?.some((coin) => isSameCode(coin, account.symbol)) ? (
    <Shop key={provider.name} account={account} provider={provider} />
  ) : (
    <FormMessage text="TR_SPEND_NO_PROVIDERS" />
  );
};

export const CoinmarketSpendPage = () => (
  <TradePage title="TR_NAV_SPEND">
    {(account) => (
      <CoinmarketLayout account={account}>
        <Spend account={account} />
      </CoinmarketLayout>
    )}
  </TradePage>
);
