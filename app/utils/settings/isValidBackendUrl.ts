// No piece can be read in two ways, so that no text takes long to refuse.
const PARTS = /^(?:https?|wss?):\/\/([^/:]+)(?::([^/]+))?(\/.*)?$/i;
// Names in a home network may be one letter, or have an underscore.
const HOST = /^\w(?:[\w.-]*[\w-])?$/;
const PORT = /^\d{1,5}$/;
const PATH = /^(?:\/[\w-]+)*\/?$/;

/** A host with an optional port and a path of plain segments. */
export const isValidBackendUrl = (url: string): boolean => {
  const [, host = '', port, path = ''] = PARTS.exec(url) ?? [];
  return HOST.test(host) && (port === undefined || PORT.test(port)) && PATH.test(path);
};
