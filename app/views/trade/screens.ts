/*
 * Maps the route and dialog names of the trade section to the screens that show them. Each entry
 * pairs a loader function, whose dynamic import runs only when it is called, with the name of an
 * export in that module, so renaming such an export means changing the string here too.
 * `satisfies` checks the table against `Screens` while keeping its exact keys in the type.
 */
import { lazyScreen, type Screens } from '../../components/Screens.ts';

/**
 * Shared by the three detail pages, which are exports of one module.
 */
const details = () => import('./detail/TradeDetail.tsx');
/**
 * Created once, so the four terms dialogs share one screen value; what differs between them can't
 * come from this table.
 */
const terms = lazyScreen(() => import('./offers/CoinmarketTerms.tsx'), 'CoinmarketTerms');

export const trade = {
  pages: {
    'wallet-coinmarket-buy': lazyScreen(() => import('./forms/BuyForm.tsx'), 'CoinmarketBuyFormPage'),
    'wallet-coinmarket-sell': lazyScreen(() => import('./forms/SellForm.tsx'), 'CoinmarketSellFormPage'),
    'wallet-coinmarket-exchange': lazyScreen(
      () => import('./forms/ExchangeForm.tsx'),
      'CoinmarketExchangeFormPage',
    ),
    'wallet-coinmarket-spend': lazyScreen(() => import('./forms/Spend.tsx'), 'CoinmarketSpendPage'),
    'wallet-coinmarket-buy-offers': lazyScreen(
      () => import('./offers/BuyOffers.tsx'),
      'CoinmarketBuyOffersPage',
    ),
    'wallet-coinmarket-sell-offers': lazyScreen(
      () => import('./offers/SellOffers.tsx'),
      'CoinmarketSellOffersPage',
    ),
    'wallet-coinmarket-exchange-offers': lazyScreen(
      () => import('./offers/ExchangeOffers.tsx'),
      'CoinmarketExchangeOffersPage',
    ),
    'wallet-coinmarket-buy-detail': lazyScreen(details, 'CoinmarketBuyDetailPage'),
    'wallet-coinmarket-sell-detail': lazyScreen(details, 'CoinmarketSellDetailPage'),
    'wallet-coinmarket-exchange-detail': lazyScreen(details, 'CoinmarketExchangeDetailPage'),
    'wallet-coinmarket-redirect': lazyScreen(
      () => import('./CoinmarketRedirectPage.tsx'),
      'CoinmarketRedirectPage',
    ),
  },
  dialogs: {
    'coinmarket-buy-terms': terms,
    'coinmarket-sell-terms': terms,
    'coinmarket-exchange-terms': terms,
    'coinmarket-exchange-dex-terms': terms,
    'coinmarket-spend-again': lazyScreen(() => import('./CoinmarketSpendAgain.tsx'), 'CoinmarketSpendAgain'),
    'coinmarket-leave-spend': lazyScreen(() => import('./CoinmarketLeaveSpend.tsx'), 'CoinmarketLeaveSpend'),
  },
} satisfies Screens;
