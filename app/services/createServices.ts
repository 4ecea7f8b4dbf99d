import { BrenikConnect } from '@orvel/connect';
import { createDatabase } from '../storage/createDatabase.ts';
import { createCrashReporter } from './createCrashReporter.ts';
import { createPageHistory } from './createPageHistory.ts';
import { findDesktopApi, restartProgram } from './DesktopApi.ts';
import { deliverFeedback } from './deliverFeedback.ts';
import { createProvider } from './labeling/createProvider.ts';
import { createFetchRates, PriceService } from './PriceService.ts';
import { renderPdf } from './renderPdf.ts';
import type { Services, ToastHost } from './Services.ts';
import { swapryAPI } from './SwapryAPI.ts';
import { saveFile } from './saveFile.ts';

/** The real world. */
export const createServices = (toasts: ToastHost): Services => ({
  connect: BrenikConnect,
  history: createPageHistory(),
  toasts,
  partner: swapryAPI,
  prices: new PriceService(createFetchRates()),
  createProvider,
  saveFile,
  locale: navigator.language,
  renderPdf,
  deliverFeedback,
  desktop: findDesktopApi(),
  db: createDatabase(restartProgram),
  crashReporter: createCrashReporter(),
});
