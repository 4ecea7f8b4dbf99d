import { readFile } from 'node:fs/promises';
import { extname, join } from 'node:path';
import { app, pagesPath } from '../environment.ts';
import type { ModuleEntry } from './ModuleContext.ts';

const TYPES: Readonly<Record<string, string>> = {
  '.css': 'text/css; charset=UTF-8',
  '.gif': 'image/gif',
  '.html': 'text/html; charset=UTF-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=UTF-8',
  '.json': 'application/json',
  '.md': 'text/markdown; charset=UTF-8',
  '.mp4': 'video/mp4',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=UTF-8',
  '.webm': 'video/webm',
  '.webp': 'image/webp',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
};

/** The window shows the second one in its title bar. */
const ALIASES: Readonly<Record<string, string>> = {
  '/': '/index.html',
  '/favicon.ico': '/static/orvel.svg',
};

/** Answers the page's origin from its built files; any other address of a page is a route of the application. */
const enter: ModuleEntry = ({ src }) => {
  const read = async (path: string) => ({
    status: 200,
    headers: { 'Content-Type': TYPES[extname(path)] ?? 'application/octet-stream' },
    body: await readFile(join(pagesPath, path)),
  });

  app.network.serve(new URL(src).origin, async ({ url, isDocument }) => {
    try {
      // Decoded before it is joined, and made absolute, the path can't lead out of the folder.
      const path = join('/', decodeURIComponent(url.pathname));
      return await read(ALIASES[path] ?? path);
    } catch {
      if (isDocument) return read('/index.html');
      return { status: 404, headers: { 'Content-Type': 'text/plain' }, body: Buffer.from('Not found') };
    }
  });
};

export default enter;
