import {
  EXPORT_COLUMNS,
  type ExportedTransaction,
  type ExportRow,
  type ExportType,
  formatExportRows,
} from './formatExportRows.ts';

export interface ExportRequest {
  coin: string;
  accountName: string;
  type: ExportType;
  transactions: readonly ExportedTransaction[];
  /** How dates are written. */
  locale?: string;
}

/** What a PDF is made from. */
export interface PdfRequest {
  title: string;
  rows: ExportRow[];
}

const SLICE_SIZE = 250;

/** Lets the page draw between the slices of a long list. */
const mapSlices = async <Item, Result>(
  items: readonly Item[],
  convert: (slice: Item[], start: number) => Result,
): Promise<Result[]> => {
  const results: Result[] = [];
  for (let start = 0; start < items.length; start += SLICE_SIZE) {
    await new Promise((resolve) => setTimeout(resolve));
    results.push(convert(items.slice(start, start + SLICE_SIZE), start));
  }
  return results;
};

/** Where a cell begins: also for a spreadsheet that takes commas or tabs for the separators. */
const FORMULA_START = /(^|[,\t\r\n]"*)(?=[=+\-@])/g;

/** Labels and what a stranger's transaction says must neither break a row nor run as a spreadsheet's formula. */
const toCsvCell = (text: string) => {
  const inert = text.replace(FORMULA_START, "$1'");
  return /[;"\r\n]/.test(inert) ? `"${inert.replaceAll('"', '""')}"` : inert;
};

const toCsvLine = (row: ExportRow) =>
  `\n${EXPORT_COLUMNS.map((column) => ('isNumber' in column ? row[column.key] : toCsvCell(row[column.key]))).join(';')}`;

/** Without it, spreadsheets take the text for another encoding. */
const BYTE_ORDER_MARK = '\uFEFF';

const buildCsv = async ({ transactions, locale }: ExportRequest) => {
  const lines = await mapSlices(
    transactions,
    (slice) => new Blob(formatExportRows('csv', slice, locale).map(toCsvLine)),
  );
  return new Blob([BYTE_ORDER_MARK, EXPORT_COLUMNS.map(({ title }) => title).join(';'), ...lines], {
    type: 'text/csv;charset=utf-8',
  });
};

const buildJson = async ({ coin, transactions }: ExportRequest) => {
  const records = await mapSlices(
    transactions,
    (slice, start) => new Blob([start ? ',' : '', JSON.stringify(slice).slice(1, -1)]),
  );
  return new Blob([`{"coin":${JSON.stringify(coin)},"transactions":[`, ...records, ']}'], {
    type: 'text/json;charset=utf-8',
  });
};

export const buildExportFile = async (
  request: ExportRequest,
  renderPdf: (request: PdfRequest) => Promise<Blob>,
): Promise<Blob> => {
  const { type, coin, accountName, transactions, locale } = request;
  if (type === 'csv') return buildCsv(request);
  if (type === 'json') return buildJson(request);
  const rows = await mapSlices(transactions, (slice) => formatExportRows('pdf', slice, locale));
  return renderPdf({ title: `${accountName} (${coin.toUpperCase()})`, rows: rows.flat() });
};
