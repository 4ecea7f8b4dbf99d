import type { ImportedPayment } from '../../state/UserModalPayload.ts';

export const CSV_COLUMNS = ['address', 'amount', 'currency', 'label'];
export const CSV_DELIMITERS = [',', ';', '\t', '|', '^'];

/** The most frequent one; of equals, the first. */
export const detectDelimiter = (text: string, candidates: string[]): string => {
  const counts = candidates.map((candidate) => text.split(candidate).length);
  return candidates[counts.indexOf(Math.max(...counts))]!;
};

/** Knows no quoting. Cells that name a column are dropped, and with them a header. */
export const parseCsv = (text: string, columns: string[], delimiter?: string): ImportedPayment[] => {
  const separator = delimiter || detectDelimiter(text, CSV_DELIMITERS);
  return text.split(/[\r\n]+/).flatMap((line) => {
    const cells = line
      .split(separator)
      .map((cell, i) => [columns[i] ?? i, cell.replace(/^"|"$/g, '').trim()] as const)
      .filter(([, cell]) => !columns.includes(cell.toLowerCase()));
    return line && cells.length ? [Object.fromEntries(cells)] : [];
  });
};
