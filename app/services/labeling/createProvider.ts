/*
 * Makes the metadata provider for a type and hands it a token and a host, through which it reaches
 * the network, a popup window and the desktop shell.
 */
import { OAUTH_POPUP_FEATURES, OAUTH_POPUP_NAME } from '../../tables/RENDERER_CONSTANTS.ts';
import { findDesktopApi } from '../DesktopApi.ts';
import type {
  AbstractMetadataProvider,
  MetadataProviderType,
  ProviderHost,
} from './AbstractMetadataProvider.ts';
import { DropboxProvider } from './DropboxProvider.ts';
import { FileSystemProvider } from './FileSystemProvider.ts';
import { GoogleProvider } from './GoogleProvider.ts';

const PROVIDERS = { dropbox: DropboxProvider, google: GoogleProvider, fileSystem: FileSystemProvider };

const getPageHost = (): ProviderHost => ({
  desktop: findDesktopApi(),
  // Wrapped, because the browser's fetch throws when it is called as a method of another object.
  fetch: (url, init) => fetch(url, init),
  openWindow: (url) => window.open(url, OAUTH_POPUP_NAME, OAUTH_POPUP_FEATURES),
});

export const createProvider = (
  type: MetadataProviderType,
  token?: string,
  host = getPageHost(),
): AbstractMetadataProvider => {
  // Looks at own keys, so an inherited name such as toString doesn't pass as a type.
  if (!Object.hasOwn(PROVIDERS, type)) throw new Error(`provider of type ${type} is not implemented`);
  return new PROVIDERS[type](host, token);
};
