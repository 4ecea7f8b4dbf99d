import type { TDocumentDefinitions } from 'pdfmake/interfaces';
import type { PdfRequest } from './buildExportFile.ts';
import { EXPORT_COLUMNS, type ExportRow } from './formatExportRows.ts';

/** In points. Fixed, or one long word would push the table over the page's edge. */
const WIDTHS: Record<keyof ExportRow, number> = {
  datetime: 94,
  type: 40,
  txid: 152,
  addresses: 244,
  fee: 92,
  amount: 92,
};

/** More letters than these may need more than a page, and a row that is kept whole would be lost then. */
const MAX_UNBROKEN_CELL = 1000;

/** @param logo the address of a PNG */
export const getPdfDocument = ({ title, rows }: PdfRequest, logo: string): TDocumentDefinitions => {
  const toCells = (getText: (column: (typeof EXPORT_COLUMNS)[number]) => string, bold = false) =>
    EXPORT_COLUMNS.map((column) => ({
      text: getText(column),
      bold,
      alignment: 'isNumber' in column ? ('right' as const) : undefined,
    }));

  return {
    info: { title },
    pageOrientation: 'landscape',
    // What is taller than the top margin is left out of the header.
    pageMargins: [40, 68, 40, 40],
    images: { logo },
    header: () => ({
      columns: [
        { text: title, fontSize: 18, bold: true, alignment: 'left', margin: [50, 12, 0, 0] },
        { image: 'logo', width: 140, alignment: 'right', margin: [0, 10, 30, 0] },
      ],
    }),
    footer: (page, count) => ({
      text: `${page} of ${count}`,
      fontSize: 8,
      alignment: 'right',
      margin: [0, 6, 50, 0],
    }),
    content: {
      fontSize: 8,
      layout: { hLineWidth: () => 0.5, vLineWidth: () => 0, hLineColor: '#bdbdbd' },
      table: {
        headerRows: 1,
        dontBreakRows: rows.every(
          ({ addresses }) => addresses.length <= MAX_UNBROKEN_CELL && addresses.split('\n').length < 20,
        ),
        widths: EXPORT_COLUMNS.map(({ key }) => WIDTHS[key]),
        body: [toCells((column) => column.title, true), ...rows.map((row) => toCells(({ key }) => row[key]))],
      },
    },
  };
};
