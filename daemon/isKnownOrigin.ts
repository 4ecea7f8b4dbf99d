const LOOPBACK = new Set(['localhost', '127.0.0.1']);
/** The application's receiver, whose pages any web site can open and fill. */
const RECEIVER_PORT = '21335';

export const isOwnHost = (host = ''): boolean => LOOPBACK.has(host.replace(/:\d+$/, ''));

/** Programs send no Origin; of web pages only the application's and those of this machine are served. */
export function isKnownOrigin(origin: string | undefined, application: string): boolean {
  if (origin === undefined || origin === application) return true;
  if (!URL.canParse(origin)) return false;
  const { protocol, hostname, port, origin: canonical } = new URL(origin);
  return (
    canonical === origin && /^https?:$/.test(protocol) && LOOPBACK.has(hostname) && port !== RECEIVER_PORT
  );
}
