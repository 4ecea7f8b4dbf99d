import { expect, test } from 'vitest';
import type { PaymentRequest } from '../../state/UserModalPayload.ts';
import { COIN_NETWORKS, type NetworkSymbol } from '../../tables/NETWORKS.ts';
import { validateAddress } from '../validation/validateAddress.ts';
import { parsePaymentRequest } from './parsePaymentRequest.ts';

const BTC = '1BvBMSEYstWetqTFn5Au4m4GFg7xJaNVN2';
const SEGWIT = 'bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4';
const CASH = 'qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6a';
const ETH = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';
const XRP = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';

type Row = [symbol: NetworkSymbol, code: string, request: PaymentRequest];

/** As wallets, shops and exchanges show them. */
const CODES: Row[] = [
  ['btc', `bitcoin:${BTC}?amount=0.5&label=A%20B&message=Order #5`, { address: BTC, amount: '0.5' }],
  [
    'test',
    'bitcoin:tb1qw508d6qejxtdg4y5r3zarvary0c5xw7kxpjzsx?amount=2',
    { address: 'tb1qw508d6qejxtdg4y5r3zarvary0c5xw7kxpjzsx', amount: '2' },
  ],
  [
    'regtest',
    'bitcoin:bcrt1qw508d6qejxtdg4y5r3zarvary0c5xw7kygt080',
    { address: 'bcrt1qw508d6qejxtdg4y5r3zarvary0c5xw7kygt080' },
  ],
  [
    'ltc',
    'litecoin:LM2WMpR1Rp6j3Sa59cMXMs1SPzj9eXpGc1?amount=0.05',
    { address: 'LM2WMpR1Rp6j3Sa59cMXMs1SPzj9eXpGc1', amount: '0.05' },
  ],
  ['bch', `bitcoincash:${CASH}?amount=1`, { address: CASH, amount: '1' }],
  [
    'btg',
    'bitcoingold:GW3JrQyHtoVfEFES3Y9JagiX3VSKQStLwj?amount=1',
    { address: 'GW3JrQyHtoVfEFES3Y9JagiX3VSKQStLwj', amount: '1' },
  ],
  [
    'dash',
    'dash:XoJA8qE3N2Y3jMLEtZ3vcN42qseZ8LvFf5?amount=1&IS=1',
    { address: 'XoJA8qE3N2Y3jMLEtZ3vcN42qseZ8LvFf5', amount: '1' },
  ],
  [
    'dgb',
    'digibyte:DG2rM2orU2JH5i4ACh3AKNpRTNESdv5xf8?amount=100',
    { address: 'DG2rM2orU2JH5i4ACh3AKNpRTNESdv5xf8', amount: '100' },
  ],
  [
    'doge',
    'dogecoin:DPpJVPpvPNP6i6tMj4rTycAGh8wReTqaSU?amount=100',
    { address: 'DPpJVPpvPNP6i6tMj4rTycAGh8wReTqaSU', amount: '100' },
  ],
  [
    'nmc',
    'namecoin:NCPPc7Pzb75CpRPJQPRRh6ouJTq7BCy1H4?amount=1',
    { address: 'NCPPc7Pzb75CpRPJQPRRh6ouJTq7BCy1H4', amount: '1' },
  ],
  [
    'vtc',
    'vertcoin:VmoMjGf3zgZLy8sk3PMKd3xikZHXWvnYi7?amount=1',
    { address: 'VmoMjGf3zgZLy8sk3PMKd3xikZHXWvnYi7', amount: '1' },
  ],
  [
    'zec',
    'zcash:t1U9yhDa5XEjgfnTgZoKddeSiEN1aoLkQxq?amount=1',
    { address: 't1U9yhDa5XEjgfnTgZoKddeSiEN1aoLkQxq', amount: '1' },
  ],
  ['eth', `ethereum:${ETH}@1?value=2.014e18&gas=21000`, { address: ETH, amount: '2.014' }],
  ['etc', `ethereum:${ETH}@61?value=10000000000000000`, { address: ETH, amount: '0.01' }],
  ['trop', `ethereum:pay-${ETH}@3?value=1e18`, { address: ETH, amount: '1' }],
  ['xrp', `ripple:${XRP}?amount=30&dt=778899`, { address: XRP, amount: '30', destinationTag: '778899' }],
  ['txrp', `xrp:${XRP}?amount=30&dt=0`, { address: XRP, amount: '30', destinationTag: '0' }],
];

const VARIANTS: Row[] = [
  ['btc', `${BTC} `, { address: BTC }],
  ['btc', `BITCOIN:${BTC}?AMOUNT=.5BTC&LABEL=SHOP`, { address: BTC, amount: '0.5' }],
  ['btc', `BITCOIN:${SEGWIT.toUpperCase()}?AMOUNT=1&LIGHTNING=LNBC1`, { address: SEGWIT, amount: '1' }],
  ['bch', `BITCOINCASH:${CASH.toUpperCase()}`, { address: CASH }],
  ['eth', `ETHEREUM:${ETH.toUpperCase()}`, { address: ETH.toLowerCase() }],
  ['btc', `bitcoin://${BTC}/?amount=1`, { address: BTC, amount: '1' }],
  ['eth', `ethereum:${ETH}?value=1e+18`, { address: ETH, amount: '1' }],
  ['btc', `bitcoin://${BTC}?amount=1e-8`, { address: BTC, amount: '0.00000001' }],
  ['btc', `bitcoin:${BTC}?amount=20999999.123456789012`, { address: BTC, amount: '20999999.123456789012' }],
  ['btc', `bitcoin:${BTC}?amount=0`, { address: BTC }],
  ['btc', `bitcoin:${BTC}?amount=`, { address: BTC }],
  // The field of the amount tells what is wrong with these.
  ['btc', `bitcoin:${BTC}?amount=50%20mBTC`, { address: BTC, amount: '50 mBTC' }],
  ['btc', `bitcoin:${BTC}?amount=12,5`, { address: BTC, amount: '12,5' }],
  ['bch', `bitcoin-cash:${CASH}`, { address: CASH }],
  [
    'eth',
    `ethereum:${ETH}?amount=0.5&contractAddress=0x0000000000000000000000000000000000000000`,
    { address: ETH, amount: '0.5' },
  ],
  ['xrp', `${XRP}?dt=5`, { address: XRP, destinationTag: '5' }],
  ['xrp', `ripple:${XRP}?amount=30+XRP&currency=XRP&issuer=`, { address: XRP, amount: '30' }],
  ['xrp', `ripple:${XRP}?amount=30/USD/${XRP}`, { address: XRP, amount: `30/USD/${XRP}` }],
];

test.each([...CODES, ...VARIANTS])('an account of %s is asked by %s', (symbol, code, request) => {
  expect(parsePaymentRequest(code, symbol)).toEqual(request);
  expect(validateAddress(request.address, symbol)).toBe(true);
});

test('no code of one coin is paid in another one', () => {
  const taken = COIN_NETWORKS.flatMap(({ symbol }) =>
    CODES.filter(([own, code]) => own !== symbol && !('problem' in parsePaymentRequest(code, symbol)))
      .filter(([, , { address }]) => validateAddress(address, symbol))
      .map(([own]) => `${own} as ${symbol}`),
  );
  expect(new Set(CODES.map(([symbol]) => symbol)).size).toBe(COIN_NETWORKS.length);
  // Their codes are the same.
  expect(taken).toEqual(['txrp as xrp', 'xrp as txrp']);
});

const other = (asked: unknown, coin: string) => ({
  id: 'PAYMENT_REQUEST_OTHER_COIN',
  values: { asked, coin: { id: coin } },
});
const unknown = (field: string) => ({ id: 'PAYMENT_REQUEST_UNKNOWN_FIELD', values: { field } });

test.each<[NetworkSymbol, string, unknown]>([
  ['btc', `bitcoincash:${BTC}`, other({ id: 'TR_NETWORK_BITCOIN_CASH' }, 'TR_NETWORK_BITCOIN')],
  ['btc', 'lightning:lnbc1', other('lightning', 'TR_NETWORK_BITCOIN')],
  ['eth', `ethereum:${ETH}@61`, other({ id: 'TR_NETWORK_ETHEREUM_CLASSIC' }, 'TR_NETWORK_ETHEREUM')],
  ['eth', `ethereum:${ETH}@137`, other('ethereum@137', 'TR_NETWORK_ETHEREUM')],
  ['eth', `ethereum:${ETH}/transfer?address=${ETH}&uint256=1`, unknown('transfer')],
  ['eth', `ethereum:${ETH}?data=0xa9059cbb`, unknown('data')],
  ['btc', `bitcoin:${BTC}?req-somethingyoudontunderstand=50`, unknown('req-somethingyoudontunderstand')],
  ['zec', 'zcash:t1U9yhDa5XEjgfnTgZoKddeSiEN1aoLkQxq?amount=1&address.1=t1&amount.1=2', unknown('address.1')],
  ['btc', `bitcoin:${BTC}?amount=1e9999999`, unknown('1e9999999')],
  ['xrp', `ripple:${XRP}?dt=me`, unknown('me')],
  ['xrp', `ripple:${XRP}?amount=20&currency=EUR&issuer=${XRP}`, other('EUR', 'TR_NETWORK_XRP')],
  ['xrp', `ripple:${XRP}?amount=20&issuer=${XRP}`, unknown('issuer')],
  ['btc', 'bitcoin:?amount=1', { id: 'PAYMENT_REQUEST_NO_ADDRESS' }],
])('an account of %s refuses %s', (symbol, code, problem) => {
  expect(parsePaymentRequest(code, symbol)).toEqual({ problem });
});

const SENTENCE = 'Your wallet is at risk: call 555 1e999';

test.each<[NetworkSymbol, string, unknown]>([
  ['btc', `bitcoin:${BTC}?req-${SENTENCE}`, unknown('…')],
  ['btc', `bitcoin:${BTC}?req-your-wallet-is-at-risk-call-555`, unknown('…')],
  ['btc', `bitcoin:${BTC}?amount=${SENTENCE}`, unknown('amount')],
  ['btc', `${'your-wallet-is-at-risk-'.repeat(3)}:${BTC}`, other('…', 'TR_NETWORK_BITCOIN')],
  ['eth', `ethereum:${ETH}@${SENTENCE}`, other('…', 'TR_NETWORK_ETHEREUM')],
  ['eth', `ethereum:${ETH}/${SENTENCE}`, unknown('…')],
  ['xrp', `ripple:${XRP}?dt=${SENTENCE}`, unknown('tag')],
  ['xrp', `ripple:${XRP}?currency=${SENTENCE}`, other('…', 'TR_NETWORK_XRP')],
])('a message to an account of %s says nothing in the words of %s', (symbol, code, problem) => {
  expect(parsePaymentRequest(code, symbol)).toEqual({ problem });
});

test.each<[NetworkSymbol, string]>([
  ['btc', `bitcoin:${BTC}?amount=1${'+'.repeat(120_000)}x`],
  ['btc', `bitcoin:${BTC}?amount=${'1'.repeat(120_000)}x`],
  ['eth', `ethereum:${ETH}?value=${'1'.repeat(120_000)}x`],
])("a long code of %s doesn't hold the page", { timeout: 5000 }, (symbol, code) => {
  expect(parsePaymentRequest(code, symbol)).toEqual({ problem: unknown('amount') });
});
