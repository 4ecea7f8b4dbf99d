/*
 * Tells the page of each ended download, saved or not, and logs those that were not saved.
 */
import { app, logger } from '../environment.ts';
import type { ModuleEntry } from './ModuleContext.ts';

const enter: ModuleEntry = ({ mainWindow }) => {
  app.on('download-ended', (download) => {
    if (!download.isSaved) logger.warn('downloads', `${download.file} was not saved`);
    mainWindow.send('download/ended', download);
  });
};

export default enter;
