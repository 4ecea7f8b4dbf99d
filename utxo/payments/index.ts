export { embed } from './embed.ts';
export { p2pkh, p2sh, p2tr, p2wpkh, p2wsh, sstxchange, sstxpkh, sstxsh } from './hashForms.ts';
export { p2ms, p2pk } from './keyForms.ts';
export { sstxcommitment } from './sstxcommitment.ts';
