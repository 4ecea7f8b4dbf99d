export * as CARDANO from './cardano.ts';
export * as ERRORS from './errors.ts';
export * from './events.ts';
export * as NETWORK from './network.ts';
export * as PROTO from './proto.ts';
