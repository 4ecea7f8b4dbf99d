import pdfMake from 'pdfmake/build/pdfmake.js';
import fonts from 'pdfmake/build/vfs_fonts.js';
import type { PdfRequest } from '../utils/transaction/export/buildExportFile.ts';
import { getPdfDocument } from '../utils/transaction/export/getPdfDocument.ts';

export interface PdfJob extends PdfRequest {
  /** The address of a PNG. */
  logo: string;
}

pdfMake.addVirtualFileSystem(fonts);

addEventListener('message', ({ data: { logo, ...request } }: MessageEvent<PdfJob>) => {
  // A rejection in a worker reaches nobody unless it is reported as an error.
  pdfMake
    .createPdf(getPdfDocument(request, logo))
    .getBlob()
    .then((file) => postMessage(file), reportError);
});
