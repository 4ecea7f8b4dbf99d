/*
 * Fills the store with the partner's lists for buying, selling and exchanging. It picks the loads
 * that are due and runs them side by side between two `set_loading` actions, while each load
 * stores its own result. As long as the store says that loading is under way, a further call
 * returns at once.
 */
import { getBuyInfo, getExchangeInfo, getSellInfo } from '../../utils/trade/partnerLists.ts';
import type { Thunk } from '../Thunk.ts';
import { getPartner } from './getPartner.ts';

/** Asks for the lists that are missing, and for all when the account is another. One that fails stays missing. */
export const loadPartnerLists = (): Thunk<Promise<void>> => async (dispatch, getState, services) => {
  const { selectedAccount, coinmarket } = getState().wallet;
  const { account } = selectedAccount;
  if (!account || coinmarket.isLoading) return;
  // Compared before `getPartner` gives the client this account's descriptor. Afterwards the two
  // would be equal, and the lists of the account before would be taken for this one's.
  const isOtherAccount = services.partner.getCurrentAccountDescriptor() !== account.descriptor;
  const partner = dispatch(getPartner(account));

  const loadBuy = async () => {
    const buyInfo = getBuyInfo(await partner.getBuyList());
    if (buyInfo) dispatch({ type: '@coinmarket-buy/save_buy_info', buyInfo });
  };
  const loadSell = async () => {
    const sellInfo = getSellInfo(await partner.getSellList());
    if (sellInfo) dispatch({ type: '@coinmarket-sell/save_sell_info', sellInfo });
  };
  const loadExchange = async () => {
    const [providers, coins] = await Promise.all([partner.getExchangeList(), partner.getExchangeCoins()]);
    const exchangeInfo = getExchangeInfo(providers, coins);
    if (!exchangeInfo || !coins) return;
    // The coins first: pages take the info as the sign that both are there.
    dispatch({ type: '@coinmarket-exchange/save_exchange_coin_info', exchangeCoinInfo: coins });
    dispatch({ type: '@coinmarket-exchange/save_exchange_info', exchangeInfo });
  };

  const { buy, sell, exchange } = coinmarket;
  const loads = [
    (isOtherAccount || !buy.buyInfo) && loadBuy,
    (isOtherAccount || !sell.sellInfo) && loadSell,
    (isOtherAccount || !exchange.exchangeInfo) && loadExchange,
  ].filter((load) => !!load);
  // With nothing to load, the time of the last load stays as it was.
  if (!loads.length) return;

  dispatch({ type: '@coinmarket-common/set_loading', isLoading: true });
  await Promise.all(loads.map((load) => load()));
  dispatch({ type: '@coinmarket-common/set_loading', isLoading: false, lastLoadedTimestamp: Date.now() });
};
