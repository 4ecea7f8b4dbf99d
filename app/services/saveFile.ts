/** Time for the browser to start reading the file. */
const KEEP_URL = 60_000;

/** Starts a download. When it has ended, the shell says so and a toast tells where the file went. */
export const saveFile = (name: string, content: Blob): void => {
  const href = URL.createObjectURL(content);
  Object.assign(document.createElement('a'), { href, download: name }).click();
  setTimeout(() => URL.revokeObjectURL(href), KEEP_URL);
};
