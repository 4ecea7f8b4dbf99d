/*
 * Starts the app: `mountApp` is passed uncalled, for `startInOwnTask` to run.
 */
import { mountApp } from './mountApp.tsx';
import { startInOwnTask } from './startInOwnTask.ts';

startInOwnTask(mountApp);
