export { type StartedChain, startChain } from './chain/startChain.ts';
