/*
 * Answers a small part of Dropbox's HTTP interface from a map of files in memory. Sign-in and
 * tokens are left to an `Authority`, whose routes come first, and the file calls go through one
 * wrapper that demands a known access token. Each `start` has its own files, tokens and full
 * state, which the acts read or change directly, without a token.
 */
import type { Answer, Route, Service, ServiceRequest } from '../service.ts';
import { Authority, DRIVE_USER } from './Authority.ts';

const refuse = (status: number, summary: string, text?: string): Answer => ({
  status,
  json: { error_summary: summary, user_message: text && { locale: 'en', text } },
});

const readArgument = ({ headers }: ServiceRequest): { path: string; mode?: string } =>
  JSON.parse(headers['dropbox-api-arg'] ?? '');

/** Its acts, like Google's, name files without the leading slash and tell their content in hexadecimal. */
export const dropbox: Service = {
  hosts: ['www.dropbox.com', 'api.dropboxapi.com', 'content.dropboxapi.com'],
  start() {
    const authority = new Authority({
      company: 'Dropbox',
      signInPath: '/oauth2/authorize',
      tokenPath: '/oauth2/token',
      offline: 'token_access_type',
    });
    const files = new Map<string, Buffer>();
    let isFull = false;

    const call = (name: string, answer: (request: ServiceRequest) => Answer): Route => [
      'POST',
      `/2/${name}`,
      (request) => (authority.identify(request) ? answer(request) : refuse(401, 'expired_access_token/')),
    ];

    return {
      routes: [
        ...authority.routes,
        call('users/get_current_account', () => ({ json: { name: { given_name: DRIVE_USER } } })),
        call('auth/token/revoke', (request) => {
          // `identify` gives the refresh token, so this ends all access tokens that came from it,
          // not just the one sent.
          authority.revoke(authority.identify(request));
          return { json: null };
        }),
        call('files/download', (request) => {
          const body = files.get(readArgument(request).path.toLowerCase());
          if (!body) return refuse(409, 'path/not_found/.');
          return { headers: { 'content-type': 'application/octet-stream' }, body };
        }),
        call('files/upload', (request) => {
          const { path, mode } = readArgument(request);
          // "/Notes.txt" and "/notes.txt" are one file, kept under "/notes.txt".
          const key = path.toLowerCase();
          // Comes before the conflict check and strikes overwriting too. Nothing empties a full
          // drive but a new `start`.
          if (isFull) return refuse(409, 'path/insufficient_space/.', 'Your Dropbox is full.');
          if (mode !== 'overwrite' && files.has(key)) return refuse(409, 'path/conflict/file/.');
          files.set(key, request.body);
          return { json: { path_lower: key, size: request.body.length } };
        }),
      ],
      acts: {
        ...authority.acts,
        files: () =>
          Object.fromEntries([...files].map(([path, body]) => [path.slice(1), body.toString('hex')])),
        // Skips the checks for space and conflicts; `void` keeps the map that `set` returns out of
        // the act's result.
        put: ({ name, hex }: { name: string; hex: string }) =>
          void files.set(`/${name}`, Buffer.from(hex, 'hex')),
        fill: () => {
          isFull = true;
        },
      },
    };
  },
};
