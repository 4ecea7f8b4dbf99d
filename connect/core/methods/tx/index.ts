export * from './inputs.ts';
export * from './outputs.ts';
export * from './refTx.ts';
export type * from './types.ts';
