import { BrenikConnect } from '@orvel/connect';
import { createDatabase } from '../storage/createDatabase.ts';
import { createCrashReporter } from './createCrashReporter.ts';
import { createPageHistory } from './createPageHistory.ts';
import { findDesktopApi } from './DesktopApi.ts';
import type { Services, ToastHost } from './Services.ts';

const restart = () => {
  const desktop = findDesktopApi();
  if (desktop) desktop.appRestart();
  else location.reload();
};

/** The real world. */
export const createServices = (toasts: ToastHost): Services => ({
  connect: BrenikConnect,
  history: createPageHistory(),
  toasts,
  desktop: findDesktopApi(),
  db: createDatabase(restart),
  crashReporter: createCrashReporter(),
});
