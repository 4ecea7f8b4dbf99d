/*
 * Has a worker build a PDF and gives it back as a Blob. The worker's message, its error or the
 * timeout settles the promise, whichever comes first, and the worker is ended in each case.
 */
import { STATIC_PICTURES } from '../tables/IMAGES.ts';
import { getLocationOrigin, resolveStaticPath } from '../utils/env/environment.ts';
import type { PdfRequest } from '../utils/transaction/export/buildExportFile.ts';
import type { PdfJob } from './pdf.worker.ts';

const TIMEOUT = 600_000;

/** In a worker of its own, as laying out a long history takes seconds. */
export const renderPdf = (request: PdfRequest): Promise<Blob> => {
  const worker = new Worker(new URL('./pdf.worker.ts', import.meta.url), { type: 'module' });
  let timer: ReturnType<typeof setTimeout>;
  return new Promise<Blob>((resolve, reject) => {
    timer = setTimeout(() => reject(new Error('Making the PDF took too long')), TIMEOUT);
    worker.onmessage = ({ data }) => resolve(data);
    worker.onerror = (event) => {
      // Keeps the error from being reported on the page as uncaught as well, since the rejection
      // carries it. A worker that fails to load may give no message, hence the fallback text.
      event.preventDefault();
      reject(new Error(event.message || 'The PDF builder could not be loaded'));
    };
    const logo = getLocationOrigin() + resolveStaticPath(STATIC_PICTURES.PDF_LOGO);
    worker.postMessage({ ...request, logo } satisfies PdfJob);
  }).finally(() => {
    clearTimeout(timer);
    worker.terminate();
  });
};
