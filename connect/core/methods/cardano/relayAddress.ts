import { ERRORS } from '../../../constants/index.ts';

const failure = (name: string, address: string) =>
  ERRORS.invalidParameter(`Parameter "${name}" has invalid value "${address}".`);

const toHex = (byte: number) => byte.toString(16).padStart(2, '0');

export const ipv4ToHex = (address: string): string => {
  const octets = address.split('.');
  const isValid = octets.length === 4 && octets.every((octet) => /^\d{1,3}$/.test(octet) && +octet <= 255);
  if (!isValid) throw failure('ipv4Address', address);
  return octets.map((octet) => toHex(+octet)).join('');
};

export const ipv6ToHex = (address: string): string => {
  // The platform reads every way of writing an address, and writes it with "::" for zeroes.
  if (!/^[\da-f:.]+$/i.test(address) || !URL.canParse(`http://[${address}]/`)) {
    throw failure('ipv6Address', address);
  }
  const [head = '', tail] = new URL(`http://[${address}]/`).hostname.slice(1, -1).split('::');
  const [first, last] = [head, tail ?? ''].map((part) => (part ? part.split(':') : [])) as [
    string[],
    string[],
  ];
  const zeroes = Array.from({ length: 8 - first.length - last.length }, () => '0');
  return [...first, ...zeroes, ...last].map((group) => group.padStart(4, '0')).join('');
};
