/*
 * Starts the indexer's worker as soon as its script is loaded.
 */
import { start } from '../start.ts';
import { createTallymoorWorker } from './createTallymoorWorker.ts';

start(createTallymoorWorker);
