/*
 * Logs errors and rejections that nothing caught; with these handlers in place Node no longer ends
 * the process over them.
 */
import { logger } from '../../environment.ts';
import type { ModuleEntry } from '../ModuleContext.ts';

const enter: ModuleEntry = () => {
  process.on('uncaughtException', (error) => logger.error('exception', error.message));
  process.on('unhandledRejection', (reason) => {
    if (reason) logger.warn('rejection', `Unhandled Rejection: ${reason}`);
  });
};

export default enter;
