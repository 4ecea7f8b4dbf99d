import type { BrenikConnectClient } from '@orvel/connect';
import type { FeedbackReport } from '../state/FeedbackReport.ts';
import type { NotificationEntry } from '../state/NotificationEntry.ts';
import type { IndexedDbStorage } from '../storage/IndexedDbStorage.ts';
import type { PdfRequest } from '../utils/transaction/export/buildExportFile.ts';
import type { CrashReporter } from './createCrashReporter.ts';
import type { PageHistory } from './createPageHistory.ts';
import type { DesktopApi } from './DesktopApi.ts';
import type { AbstractMetadataProvider, MetadataProviderType } from './labeling/AbstractMetadataProvider.ts';
import type { PriceService } from './PriceService.ts';
import type { SwapryAPI } from './SwapryAPI.ts';

/** Where toasts appear. */
export interface ToastHost {
  show(
    entry: NotificationEntry,
    options: { toastId: number; autoClose: number | false; onClose(): void },
  ): void;
  /** Does nothing when the toast isn't shown. */
  dismiss(toastId: number): void;
}

/** What the store reaches the world through. */
export interface Services {
  /** In thunks and middlewares its device calls hold the device lock. */
  connect: BrenikConnectClient;
  history: PageHistory;
  toasts: ToastHost;
  partner: SwapryAPI;
  prices: PriceService;
  /** A place for label files. */
  createProvider(type: MetadataProviderType, token?: string): AbstractMetadataProvider;
  saveFile(name: string, content: Blob): void;
  /** The system's, for files. What is shown speaks the language of the settings. */
  locale: string;
  renderPdf(request: PdfRequest): Promise<Blob>;
  /** Rejects unless the makers' server has taken the report. */
  deliverFeedback(report: FeedbackReport): Promise<void>;
  desktop?: DesktopApi;
  /** Without it nothing is stored. */
  db?: IndexedDbStorage;
  crashReporter?: CrashReporter;
}
