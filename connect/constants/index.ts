export * as CARDANO from './cardano.ts';
export * as ERRORS from './errors.ts';
export * from './events.ts';
export * as NETWORK from './network.ts';
export * as PROTO from './proto.ts';
export { ZCASH_SIGN_PARAMS } from './ZCASH_SIGN_PARAMS.ts';
