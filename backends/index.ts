export { CustomError } from './CustomError.ts';
export { RippleWorker, TallymoorWorker } from './factories.ts';
export * from './messages.ts';
export type * from './records.ts';
export * as ripple from './ripple/index.ts';
export * as tallymoor from './tallymoor/index.ts';
export { Veskar } from './Veskar.ts';
