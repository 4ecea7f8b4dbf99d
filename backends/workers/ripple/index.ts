/*
 * Starts the XRP Ledger's worker with the program from createRippleWorker.
 */
import { start } from '../start.ts';
import { createRippleWorker } from './createRippleWorker.ts';

start(createRippleWorker);
