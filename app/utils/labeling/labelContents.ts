/*
 * Reads, joins and edits the contents of label files without changing the objects passed in.
 * Missing fields are filled in before an account's labels are edited, and removed labels become
 * undefined, so that they vanish once the result is written as JSON. An edit returns the whole new
 * contents, not the difference.
 */
import type { MetadataAddPayload } from '../../state/MetadataState.ts';
import type { AccountMetadata } from '../../state/wallet/Account.ts';

export type AccountLabels = Pick<AccountMetadata, 'accountLabel' | 'outputLabels' | 'addressLabels'>;

/** What a wallet's or an account's file holds. Any field may be missing. */
export type LabelContents = Partial<AccountLabels> & { version?: string; walletLabel?: string };

const VERSION = '1.0.0';

export const getAccountLabels = (contents: LabelContents): AccountLabels => ({
  accountLabel: contents.accountLabel ?? '',
  outputLabels: contents.outputLabels ?? {},
  addressLabels: contents.addressLabels ?? {},
});

/** What two files hold together. The newer one has the last word. */
export const joinLabels = (older: LabelContents, newer: LabelContents): LabelContents => {
  const outputLabels = { ...older.outputLabels };
  for (const [txid, labels] of Object.entries(newer.outputLabels ?? {}))
    outputLabels[txid] = { ...outputLabels[txid], ...labels };
  const addressLabels = { ...older.addressLabels, ...newer.addressLabels };
  // The joined maps come last, or the newer file's would replace them.
  return { ...older, ...newer, outputLabels, addressLabels };
};

/**
 * Works on a copy; an empty value removes the entry.
 */
const withEntry = <Value>(entries: Record<string, Value>, name: string | number, value?: Value) => {
  const changed = { ...entries };
  if (value) changed[name] = value;
  else delete changed[name];
  return changed;
};

/** The contents with one label set or, without a value, removed. */
export const editLabels = (contents: LabelContents, edit: MetadataAddPayload): LabelContents => {
  // An empty text removes a label just as a missing one does.
  const value = edit.value || undefined;
  if (edit.type === 'walletLabel') return { version: VERSION, walletLabel: value };

  const labels = getAccountLabels(contents);
  // Sets out the fields in a fixed order, and turns the empty account label back into undefined.
  const before = { version: VERSION, ...labels, accountLabel: labels.accountLabel || undefined };
  if (edit.type === 'outputLabel') {
    const outputs = withEntry(labels.outputLabels[edit.txid] ?? {}, edit.outputIndex, value);
    // When its last label goes, the transaction goes too, leaving no empty object behind.
    const rest = Object.keys(outputs).length ? outputs : undefined;
    return { ...before, outputLabels: withEntry(labels.outputLabels, edit.txid, rest) };
  }
  return edit.type === 'accountLabel'
    ? { ...before, accountLabel: value }
    : { ...before, addressLabels: withEntry(labels.addressLabels, edit.defaultValue, value) };
};
