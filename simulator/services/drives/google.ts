/*
 * Answers a small part of Google Drive's HTTP interface from files in memory, keyed by id. An
 * `Authority` handles sign-in, and a wrapper turns away calls without a known access token.
 * Uploads are taken apart by `readUpload` and written by `store`, which also decides whether a new
 * file is hidden from lists for now. The acts work on the same maps and flags, without a token.
 */
import { randomUUID } from 'node:crypto';
import { Refusal } from '../../chain/chain.ts';
import type { Answer, Route, Service, ServiceRequest } from '../service.ts';
import { Authority, DRIVE_USER } from './Authority.ts';

const FOLDER = 'appDataFolder';
/** A drive may give fewer files than were asked for. */
const PAGE_SIZE = 5;

const refuse = (code: number, message: string): Answer => ({
  status: code,
  json: { error: { code, message } },
});

/**
 * The split drops what comes before the first boundary, which itself needs a line break before it.
 * Three pieces must remain: the description, the content and the "--" that closes the body, with
 * nothing after it.
 */
const readUpload = ({ headers, body }: ServiceRequest) => {
  const [, boundary] = /^multipart\/related; boundary="(.+)"$/.exec(headers['content-type'] ?? '') ?? [];
  const [, ...parts] = String(body).split(`\r\n--${boundary}`);
  if (parts.length !== 3 || parts[2] !== '--') throw new Refusal('An upload has two parts.');
  // A part's content starts after the blank line that ends its headers, hence the 4 for two line
  // breaks.
  const [description = '', text = ''] = parts.map((part) => part.slice(part.indexOf('\r\n\r\n') + 4));
  return { ...(JSON.parse(description) as { name: string; parents?: string[] }), text };
};

export const google: Service = {
  hosts: ['accounts.google.com', 'oauth2.googleapis.com', 'www.googleapis.com'],
  start() {
    const authority = new Authority({
      company: 'Google Drive',
      signInPath: '/o/oauth2/v2/auth',
      tokenPath: '/token',
      offline: 'access_type',
      wantsSecret: true,
    });
    /** By id, since a name may occur twice, and in the order of writing. */
    const files = new Map<string, { name: string; text: string }>();
    /** Files that lists leave out until then. */
    const unlisted = new Set<string>();
    let isLate = false;
    let isFull = false;

    const call = (method: string, path: Route[1], answer: (request: ServiceRequest) => Answer): Route => [
      method,
      path,
      (request) => (authority.identify(request) ? answer(request) : refuse(401, 'Invalid Credentials')),
    ];
    // Serves new files and changes alike, so a full drive refuses both.
    const store = (id: string, { name, text }: { name: string; text: string }): Answer => {
      if (isFull) return refuse(403, 'Your Drive is full.');
      // A change comes with a known id, so it never hides a file that lists already show.
      if (isLate && !files.has(id)) unlisted.add(id);
      // Setting a known key would leave it at its old place in the map. Deleting it first moves it
      // to the end, which a list ordered by "modifiedTime" relies on.
      files.delete(id);
      files.set(id, { name, text });
      return { json: { id, name } };
    };
    const missing = refuse(404, 'File not found.');

    return {
      routes: [
        ...authority.routes,
        [
          'POST',
          '/revoke',
          ({ body }) =>
            authority.revoke(new URLSearchParams(String(body)).get('token') ?? '')
              ? { json: {} }
              : { status: 400, json: { error: 'invalid_token' } },
        ],
        call('GET', '/drive/v3/about', () => ({ json: { user: { displayName: DRIVE_USER } } })),
        call('GET', '/drive/v3/files', ({ query }) => {
          if (query.spaces !== FOLDER) return refuse(403, 'Only the application’s folder is open.');
          // The page token is the place where the next page starts. With 12 listed files the pages
          // start at 0, 5 and 10; the third has two files and no token. With 10 files the second
          // page is the last.
          const start = Number(query.pageToken ?? 0);
          const end = start + PAGE_SIZE;
          const listed = [...files].flatMap(([id, { name }]) => (unlisted.has(id) ? [] : [{ id, name }]));
          // In no order that anybody knows, unless one was asked for.
          if (query.orderBy !== 'modifiedTime') listed.sort((a, b) => (a.id < b.id ? -1 : 1));
          const nextPageToken = end < listed.length ? String(end) : undefined;
          return { json: { files: listed.slice(start, end), nextPageToken } };
        }),
        call('GET', /^\/drive\/v3\/files\/(.+)$/, ({ params: [id = ''], query }) => {
          const file = files.get(id);
          if (!file) return missing;
          if (query.alt !== 'media') return { json: { id, name: file.name } };
          return { headers: { 'content-type': 'text/plain;charset=UTF-8' }, body: file.text };
        }),
        call('POST', '/upload/drive/v3/files', (request) => {
          const upload = readUpload(request);
          if (upload.parents?.[0] !== FOLDER) return refuse(403, 'Only the application’s folder is open.');
          return store(randomUUID(), upload);
        }),
        call('PATCH', /^\/upload\/drive\/v3\/files\/(.+)$/, (request) => {
          const [id = ''] = request.params;
          // The id is looked up before the body is read, so an unknown one gives 404 whatever was
          // sent.
          return files.has(id) ? store(id, readUpload(request)) : missing;
        }),
      ],
      acts: {
        ...authority.acts,
        // Where files share a name, the one written last is told.
        files: () => Object.fromEntries([...files.values()].map(({ name, text }) => [name, text])),
        /** Makes the file anew, with another id. */
        put: ({ name, hex }: { name: string; hex: string }) => {
          // Removes all files of that name; a Map allows deleting the current entry during the
          // loop. The hexadecimal is stored as it is, as the file's text.
          for (const [id, file] of files) if (file.name === name) files.delete(id);
          files.set(randomUUID(), { name, text: hex });
        },
        /** New files are missing from lists, or all files are in them again. */
        listLate: (value: boolean) => {
          isLate = value;
          if (!isLate) unlisted.clear();
        },
        fill: () => {
          isFull = true;
        },
      },
    };
  },
};
