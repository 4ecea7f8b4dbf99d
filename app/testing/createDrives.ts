/*
 * Runs the labeling providers against local servers, and replaces the desktop with a few functions
 * over a folder in memory. A sign-in goes full circle here: the provider opens a window, "allow"
 * posts the consent to the local server, and the redirect comes back as an "oauth/response" event.
 * The returned helpers look into a drive or change it from outside the provider.
 */
import { EventEmitter } from 'node:events';
// biome-ignore lint/style/noRestrictedImports: part of the tests, which run on the local drives
import type { StartedServices } from '@orvel/simulator';
import type { DesktopApi } from '../services/DesktopApi.ts';
import type { MetadataProviderType, ProviderHost } from '../services/labeling/AbstractMetadataProvider.ts';
import { createProvider } from '../services/labeling/createProvider.ts';

/** The real providers over the local drives and a folder in memory, with a user who allows every sign-in. */
export const createDrives = (server: StartedServices) => {
  const folder: Record<string, string> = {};
  let isFolderFull = false;
  const events = new EventEmitter();
  const toLocal = (url: string) => url.replace(/^https:\/\/[^/]+/, server.url);

  const desktop: Partial<DesktopApi> = {
    on: (channel, hear) => void events.on(channel, hear),
    appFocus: () => void events.emit('focus'),
    removeAllListeners: (channel) => void events.removeAllListeners(channel),
    getHttpReceiverAddress: async (route) => `http://127.0.0.1:21335${route}`,
    // A file that isn't there is still a success, with an undefined payload.
    metadataRead: async ({ file }) => ({ success: true, payload: folder[file] }),
    metadataWrite: async ({ file, content }) => {
      // A full folder refuses every write, even over an existing file, and keeps its contents
      // readable.
      if (isFolderFull) return { success: false, error: 'ENOSPC: the disk is full' };
      folder[file] = content;
      return { success: true };
    },
  };

  const allow = async (url: string) => {
    const { headers } = await fetch(toLocal(url), {
      method: 'POST',
      body: 'answer=allow',
      redirect: 'manual',
    });
    // The redirect isn't followed, so its target can be read from the header. It has to be an
    // absolute address, since URL gets no base.
    events.emit('oauth/response', { search: new URL(headers.get('location')!).search });
  };

  const host: ProviderHost = {
    desktop: desktop as DesktopApi,
    fetch: (url, init) => fetch(toLocal(url), init),
    openWindow: (url) => {
      // Not awaited: the provider gets its null at once and the answer later, as an event.
      void allow(url);
      return null;
    },
  };

  return {
    host,
    events,
    allow,
    createProvider: (type: MetadataProviderType, token?: string) => createProvider(type, token, host),
    /** Their contents in hexadecimal, by name. */
    files: async (type: MetadataProviderType) =>
      type === 'fileSystem' ? { ...folder } : server.control<Record<string, string>>(type, 'files'),
    async put(type: MetadataProviderType, name: string, hex: string) {
      if (type === 'fileSystem') folder[name] = hex;
      else await server.control(type, 'put', { name, hex });
    },
    async fill(type: MetadataProviderType) {
      if (type === 'fileSystem') isFolderFull = true;
      else await server.control(type, 'fill');
    },
  };
};
