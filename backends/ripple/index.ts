export { transformServerInfo } from './transformServerInfo.ts';
export { transformTransaction } from './transformTransaction.ts';
