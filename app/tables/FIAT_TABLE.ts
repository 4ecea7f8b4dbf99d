/** The coins that the coin-price service knows, and the currencies that it is asked for, in display order. */
export const FIAT_TABLE = {
  tickers: [
    { symbol: 'eth', coingeckoId: 'ethereum' },
    { symbol: 'etc', coingeckoId: 'ethereum-classic' },
    { symbol: 'xrp', coingeckoId: 'ripple' },
    { symbol: 'btc', coingeckoId: 'bitcoin' },
    { symbol: 'ltc', coingeckoId: 'litecoin' },
    { symbol: 'bch', coingeckoId: 'bitcoin-cash' },
    { symbol: 'btg', coingeckoId: 'bitcoin-gold' },
    { symbol: 'dash', coingeckoId: 'dash' },
    { symbol: 'dgb', coingeckoId: 'digibyte' },
    { symbol: 'doge', coingeckoId: 'dogecoin' },
    { symbol: 'vtc', coingeckoId: 'vertcoin' },
    { symbol: 'nmc', coingeckoId: 'namecoin' },
    { symbol: 'zec', coingeckoId: 'zcash' },
  ],
  // biome-ignore format: a list of codes
  currencies: [
    'usd', 'eur', 'gbp', 'aed', 'ars', 'aud', 'bdt', 'bhd', 'bmd', 'brl', 'cad', 'chf', 'clp', 'cny', 'czk', 'dkk',
    'hkd', 'huf', 'idr', 'ils', 'inr', 'jpy', 'krw', 'kwd', 'lkr', 'mmk', 'mxn', 'myr', 'nok', 'nzd', 'php', 'pkr',
    'pln', 'rub', 'sar', 'sek', 'sgd', 'thb', 'try', 'twd', 'vef', 'vnd', 'zar', 'xdr', 'xag', 'xau',
  ],
} as const;
