import type { DevTools } from './DevTools.ts';

export interface EndedDownload {
  /** The whole path of a saved file, else its name. */
  file: string;
  isSaved: boolean;
}

/** Files go to the user's download folder; the browser says nothing of it unless it is asked to. */
export const watchDownloads = (devTools: DevTools, onEnd: (download: EndedDownload) => void): void => {
  const names = new Map<string, string>();
  devTools.on('Browser.downloadWillBegin', ({ guid, suggestedFilename }) =>
    names.set(guid, suggestedFilename),
  );
  devTools.on('Browser.downloadProgress', ({ guid, state, filePath }) => {
    const name = names.get(guid);
    if (name === undefined || state === 'inProgress') return;
    names.delete(guid);
    onEnd({ file: filePath ?? name, isSaved: state === 'completed' });
  });
  devTools.tell('Browser.setDownloadBehavior', { behavior: 'default', eventsEnabled: true });
};
