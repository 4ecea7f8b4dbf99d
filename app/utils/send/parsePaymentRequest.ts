import type { ErrorText } from '../../state/NotificationEntry.ts';
import type { PaymentRequest } from '../../state/UserModalPayload.ts';
import { COIN_NETWORKS, type NetworkEntry, type NetworkSymbol } from '../../tables/NETWORKS.ts';
import { Decimal } from '../amount/Decimal.ts';
import { getNetwork } from '../network/getNetwork.ts';
import { getNetworkTitleId } from '../network/getNetworkTitleId.ts';
import { validateAddress } from '../validation/validateAddress.ts';
import { checkDestinationTag } from './fieldRules.ts';

/** Why the form can't take it over. */
export interface RefusedRequest {
  problem: Exclude<ErrorText, string>;
}

/** Schemes beside a coin's own name and symbol. Sister chains share them. */
const OTHER_SCHEMES: Partial<Record<NetworkSymbol, string[]>> = {
  test: ['bitcoin'],
  regtest: ['bitcoin'],
  etc: ['ethereum'],
  trop: ['ethereum'],
  xrp: ['ripple', 'xrpl'],
  txrp: ['ripple', 'xrpl', 'xrp'],
};

/** Some systems end the part before the question mark with a slash. */
const REQUEST = /^(?:([a-z][a-z\d+.-]*):(?:\/\/)?)?([^?]*?)\/?(?:\?(.*))?$/is;
/** The address, the number of its chain, and a function of a contract. */
const ETHEREUM_TARGET = /^(?:pay-)?([^@/]*)(?:@([^/]*))?(?:\/(.*))?$/is;
const NUMBER = /^(\d+(\.\d*)?|\.\d+)(e[+-]?\d{1,2})?$/i;
/** Written out, it would fill the page. */
const HUGE_NUMBER = /\de[+-]?\d{3}|^.{100}/is;
/** Anybody writes links: what a message repeats of them is a name, and never a sentence. */
const NAME = /^(req-)?[a-z\d]{1,30}([_-][a-z\d]{1,20})?([.@]\d{1,12})?$/i;
/** What a payer has to understand, and further receivers. */
const REQUIRED_FIELD = /^req-|\.\d+$/;
/** The fields of a contract's call. Some wallets write them with nothing but zeros for a plain payment. */
const CONTRACT_FIELDS = ['data', 'token', 'tokenaddress', 'contractaddress'];
const TAG_FIELDS = ['dt', 'tag', 'destinationtag', 'destination_tag'];

const toLetters = (name: string) => name.toLowerCase().replace(/[^a-z]/g, '');

const isSchemeOf = (scheme: string, { name, symbol }: NetworkEntry) =>
  [toLetters(name), symbol, ...(OTHER_SCHEMES[symbol] ?? [])].includes(toLetters(scheme));

/** Codes with nothing but capitals are smaller. Only addresses that mean the same in either case can be written so. */
const toUsualCase = (address: string, coin: NetworkSymbol): string => {
  const lower = address.toLowerCase();
  return address === address.toUpperCase() && validateAddress(lower, coin) ? lower : address;
};

/** @param unit the decimals of the unit in which it is written */
const readAmount = (text = '', symbol: string, unit = 0): string | undefined => {
  const number = text
    .trim()
    .replace(new RegExp(`${symbol}$`, 'i'), '')
    .trim()
    // A plus reads as a blank there.
    .replace(/e /i, 'e');
  if (!NUMBER.test(number)) return text.trim() || undefined;
  const amount = new Decimal(number).shiftedBy(-unit);
  return amount.isZero() ? undefined : amount.toFixed();
};

const quote = (text: string, otherwise = '…') => (NAME.test(text) ? text : otherwise);

const refuse = (id: RefusedRequest['problem']['id'], values?: Record<string, ErrorText>): RefusedRequest => ({
  problem: { id, values },
});

/** Reads a code or a link for an account of the coin: all that it asks for, or why that can't be filled in. */
export const parsePaymentRequest = (text: string, coin: NetworkSymbol): PaymentRequest | RefusedRequest => {
  const network = getNetwork(coin)!;
  const { networkType, decimals, chainId } = network;
  const refuseCoin = (name: string, isAsked: (other: NetworkEntry) => boolean) => {
    const asked = COIN_NETWORKS.find(isAsked);
    return refuse('PAYMENT_REQUEST_OTHER_COIN', {
      asked: asked ? { id: getNetworkTitleId(asked.symbol) } : quote(name),
      coin: { id: getNetworkTitleId(coin) },
    });
  };

  const [, scheme, target = '', query] = REQUEST.exec(text.trim()) ?? [];
  if (scheme && !isSchemeOf(scheme, network)) return refuseCoin(scheme, (other) => isSchemeOf(scheme, other));

  const isEthereum = networkType === 'ethereum';
  const [, address = '', chain, call] = isEthereum ? (ETHEREUM_TARGET.exec(target) ?? []) : ['', target];
  if (chain && Number(chain) !== chainId)
    return refuseCoin(`${scheme}@${chain}`, (other) => other.chainId === Number(chain));

  const fields = Array.from(
    new URLSearchParams(query),
    ([name, value]) => [name.toLowerCase(), value] as const,
  );
  const isUnknown = ([name, value]: (typeof fields)[number]) =>
    REQUIRED_FIELD.test(name) || (isEthereum && CONTRACT_FIELDS.includes(name) && !/^(0x)?0*$/.test(value));
  const unknown = call || fields.find(isUnknown)?.[0];
  if (unknown) return refuse('PAYMENT_REQUEST_UNKNOWN_FIELD', { field: quote(unknown) });
  if (!address) return refuse('PAYMENT_REQUEST_NO_ADDRESS');

  const { value, amount: plain, ...others } = Object.fromEntries(fields);
  // The same ledger keeps promises of others to pay euros and the like, each known by its issuer.
  if (networkType === 'ripple') {
    const { currency, issuer } = others;
    if (currency && currency.toLowerCase() !== 'xrp') return refuseCoin(currency, () => false);
    if (issuer) return refuse('PAYMENT_REQUEST_UNKNOWN_FIELD', { field: 'issuer' });
  }
  const amount = (isEthereum && readAmount(value, '', decimals)) || readAmount(plain, coin);
  if (amount && HUGE_NUMBER.test(amount))
    return refuse('PAYMENT_REQUEST_UNKNOWN_FIELD', { field: quote(amount, 'amount') });

  const destinationTag =
    (networkType === 'ripple' && TAG_FIELDS.map((name) => others[name]).find(Boolean)) || undefined;
  if (destinationTag && checkDestinationTag(destinationTag))
    return refuse('PAYMENT_REQUEST_UNKNOWN_FIELD', { field: quote(destinationTag, 'tag') });
  return { address: toUsualCase(address, coin), amount, destinationTag };
};
