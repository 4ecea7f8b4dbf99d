export const sendMessage = (message: unknown, origin: string): void => {
  window.parent.postMessage(message, origin);
};

export const sendMessageToOpener = (message: unknown, origin: string): void => {
  if (window.opener) window.opener.postMessage(message, origin);
  else window.postMessage(message, window.location.origin);
};

const ENTITIES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '\u00a0': '&nbsp;' };

const escapeText = (text: string) => text.replace(/[&<>\u00a0]/g, (char) => ENTITIES[char]!);

/** A copy in which every text can be put into a page; undefined for an empty value. */
export const escapeHtml = <T>(value: T): T | undefined => {
  if (!value) return undefined;
  try {
    return JSON.parse(escapeText(JSON.stringify(value)));
  } catch {
    return undefined;
  }
};
