/*
 * Builds export files from sample transactions and reads them back: CSV through a parser, JSON as
 * plain text, and the PDF through a renderer that only writes down its request. The dates are
 * checked on the rows themselves, where a locale can be passed directly.
 */
import { parse } from 'csv-parse/sync';
import { expect, test } from 'vitest';
import { createTransaction } from '../../../testing/records.ts';
import { buildExportFile } from './buildExportFile.ts';
import { type ExportedTransaction, type ExportType, formatExportRows } from './formatExportRows.ts';

const build = async (type: ExportType, transactions: ExportedTransaction[]) => {
  const request = { coin: 'btc', accountName: 'Savings', type, transactions };
  // The request comes back as JSON, so a test can parse the title and rows that a PDF would get.
  return (await buildExportFile(request, async (pdf) => new Blob([JSON.stringify(pdf)]))).text();
};

const target = (address: string, metadataLabel?: string) => ({
  n: 0,
  isAddress: true,
  addresses: [address],
  amount: '1',
  metadataLabel,
});

test('what labels and strangers write neither breaks a CSV row nor becomes a formula', async () => {
  const text = await build('csv', [
    { ...createTransaction({ amount: '-1' }), targets: [target('a'), target('b', 'one; "two"\nthree')] },
    { ...createTransaction({ blockTime: undefined }), targets: [target('=cmd|calc')] },
    { ...createTransaction({ blockTime: undefined }), targets: [target('a', 'A,=1+41,"@B"\t-1 - 1, 2')] },
  ]);
  // The parser undoes the quoting, but the apostrophes stay as part of the text. The minus after a
  // space gets none, since no cell can begin there, and the amount -1 stays a bare number.
  expect(parse(text, { delimiter: ';', bom: true })).toEqual([
    ['Date & Time', 'Type', 'Transaction ID', 'Addresses', 'Fee', 'Total'],
    [expect.stringContaining('2020'), 'RECV', 'tx', 'a (1)  | b (1) - one; "two"\nthree', '0.0001', '-1'],
    ['', 'RECV', 'tx', "'=cmd|calc (1) ", '0.0001', '1'],
    ['', 'RECV', 'tx', `a (1) - A,'=1+41,"'@B"\t'-1 - 1, 2`, '0.0001', '1'],
  ]);
});

// Slices hold 250 transactions, so 501 makes three and shows that commas join them; 0 makes none.
test.each([0, 1, 501])('the JSON of %i transactions holds them as they are', async (length) => {
  const transactions = Array.from({ length }, (_, index) => createTransaction({ txid: `tx${index}` }));
  expect(await build('json', transactions)).toBe(JSON.stringify({ coin: 'btc', transactions }));
});

test('dates are the mined ones, as the locale writes them with Latin digits', async () => {
  // Local midnight, as the formatter uses the local time zone too; month 11 is December.
  const blockTime = new Date(2026, 11, 8).getTime() / 1000;
  const transactions = [createTransaction({ blockTime }), createTransaction({ blockTime, blockHeight: -1 })];
  const rows = formatExportRows('csv', transactions, 'ar-EG');
  // With all but digits and slashes gone, 8/12/2026 runs into 12:00:00. The pending row has no
  // date despite its block time.
  expect(rows.map(({ datetime }) => datetime.replace(/[^\d/]/g, ''))).toEqual(['8/12/2026120000', '']);
});

test('a PDF lists token transfers by contract, one on each line, and says which went against the row', async () => {
  const token = {
    type: 'recv',
    address: '0xC',
    amount: '2.5',
    symbol: 'dai',
    decimals: 18,
    from: '',
    to: '',
  } as const;
  const { title, rows } = JSON.parse(
    await build('pdf', [createTransaction({ tokens: [token, { ...token, type: 'sent' }] })]),
  );
  // The row is itself received, so only the sent token carries a sign.
  expect([title, rows[0].addresses]).toEqual(['Savings (BTC)', '0xC (2.5 DAI)\n0xC (-2.5 DAI)']);
});
