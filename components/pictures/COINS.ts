/** Pictures by coin symbol. Those of test coins have no colours of their own and are drawn in grey. */
export const COINS = {
  ada: new URL('cryptocurrency-icons/svg/color/ada.svg', import.meta.url).href,
  bch: new URL('cryptocurrency-icons/svg/color/bch.svg', import.meta.url).href,
  btc: new URL('cryptocurrency-icons/svg/color/btc.svg', import.meta.url).href,
  test: new URL('cryptocurrency-icons/svg/black/btc.svg', import.meta.url).href,
  regtest: new URL('cryptocurrency-icons/svg/black/btc.svg', import.meta.url).href,
  btg: new URL('cryptocurrency-icons/svg/color/btg.svg', import.meta.url).href,
  dash: new URL('cryptocurrency-icons/svg/color/dash.svg', import.meta.url).href,
  dgb: new URL('cryptocurrency-icons/svg/color/dgb.svg', import.meta.url).href,
  doge: new URL('cryptocurrency-icons/svg/color/doge.svg', import.meta.url).href,
  etc: new URL('cryptocurrency-icons/svg/color/etc.svg', import.meta.url).href,
  eth: new URL('cryptocurrency-icons/svg/color/eth.svg', import.meta.url).href,
  ltc: new URL('cryptocurrency-icons/svg/color/ltc.svg', import.meta.url).href,
  nmc: new URL('cryptocurrency-icons/svg/color/nmc.svg', import.meta.url).href,
  trop: new URL('cryptocurrency-icons/svg/black/eth.svg', import.meta.url).href,
  txrp: new URL('cryptocurrency-icons/svg/black/xrp.svg', import.meta.url).href,
  vtc: new URL('cryptocurrency-icons/svg/color/vtc.svg', import.meta.url).href,
  xrp: new URL('cryptocurrency-icons/svg/color/xrp.svg', import.meta.url).href,
  zec: new URL('cryptocurrency-icons/svg/color/zec.svg', import.meta.url).href,
} as const;

/**
 * Follows the keys above, so a new entry there widens it by itself. The keys are lower-case and
 * CoinLogo looks them up as they are: "btc" fits, "BTC" doesn't. A plain string from elsewhere has
 * to be checked before it is cast to this type, since a symbol without an entry gives Drawing no
 * address, and its loading placeholder then stays. Some symbols share a picture: "test" and
 * "regtest" both use the black btc drawing.
 */
export type CoinSymbol = keyof typeof COINS;
