import { forgetDevice, toggleRememberDevice } from '../actions/device/deviceActions.ts';
import { startWithoutStorage } from '../actions/storage/loadStorage.ts';
import { findPlace } from '../storage/places.ts';
import { createPage, createStoredApp } from './createStoredApp.ts';
import { createAccount } from './records.ts';

/** What the page of `serveStoragePage` offers to `evaluate`. */
export const storageKit = {
  createAccount,
  createPage,
  createStoredApp,
  findPlace,
  forgetDevice,
  startWithoutStorage,
  toggleRememberDevice,
};

declare global {
  var kit: typeof storageKit;
  var app: ReturnType<typeof createStoredApp>;
}

globalThis.kit = storageKit;
