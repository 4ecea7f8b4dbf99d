import { BrenikConnect } from '@orvel/connect';
import { createPageHistory } from './createPageHistory.ts';
import { findDesktopApi } from './DesktopApi.ts';
import type { Services, ToastHost } from './Services.ts';

/** The real world. */
export const createServices = (toasts: ToastHost): Services => ({
  connect: BrenikConnect,
  history: createPageHistory(),
  toasts,
  desktop: findDesktopApi(),
});
