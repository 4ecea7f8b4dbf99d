/*
 * Drives the label editor by keyboard alone, in a real browser, from opening it to the saved or
 * unchanged label. The real provider code runs on a desktop API whose read and write are stubs, so
 * that the number of writes can be counted.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { useSelector } from '../../hooks/useSelector.ts';
import type { DesktopApi } from '../../services/DesktopApi.ts';
import { createProvider } from '../../services/labeling/createProvider.ts';
import { createAccount } from '../../testing/records.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { showAccount } from '../../testing/showAccount.ts';
import { MetadataLabeling } from './MetadataLabeling.tsx';

/**
 * Reads the label from the store, so that a saved text comes back through the state as it does in
 * the app.
 */
const Title = () => {
  const { key, path, metadata } = useSelector(({ wallet }) => wallet.accounts[0]!);
  const payload = { type: 'accountLabel', accountKey: key, defaultValue: path } as const;
  return (
    <MetadataLabeling
      payload={{ ...payload, value: metadata.accountLabel }}
      defaultVisibleValue="Bitcoin #1"
    />
  );
};

// The old text starts out selected: typing replaces it, while ArrowRight or Tab first puts the
// cursor at its end, so that "s" makes "Homes". An emptied label falls back to the default name.
// Enter on an unchanged text and Escape write nothing.
test.each([
  ['Work{Enter}', 'Work', 1],
  ['{ArrowRight}s{Enter}', 'Homes', 1],
  ['{Tab}s{Enter}', 'Homes', 1],
  ['{Backspace}{Enter}', 'Bitcoin #1', 1],
  ['{Enter}', 'Home', 0],
  ['Work{Escape}', 'Home', 0],
])('the keys %s make "Home" into "%s"', async (keys, shown, writes) => {
  const metadataWrite = vi.fn(async () => ({ success: true }));
  const desktop = { metadataRead: async () => ({ success: true }), metadataWrite } as unknown as DesktopApi;
  const account = createAccount({ metadata: { ...createAccount().metadata, accountLabel: 'Home' } });
  const device = { metadata: { status: 'enabled', key: 'a1'.repeat(32), fileName: '', aesKey: '' } } as const;
  await renderScreen(
    <Title />,
    {
      ...showAccount(account, { device }),
      metadata: { enabled: true, provider: { type: 'fileSystem', isCloud: false } },
    },
    {
      services: {
        createProvider: (type) => createProvider(type, '', { desktop, fetch, openWindow: () => null }),
      },
    },
  );
  // The first Tab reaches the rename button, and Enter opens the editor.
  await userEvent.keyboard('{Tab}{Enter}');
  await expect.element(page.getByRole('textbox', { name: 'Rename' })).toHaveFocus();
  await userEvent.keyboard(keys);

  await expect.poll(() => metadataWrite.mock.calls.length).toBe(writes);
  // The button is left out while the saved notice shows, so this also waits for the notice to go.
  await expect.element(page.getByRole('button', { name: 'Rename' })).toBeEnabled();
  await expect.element(page.getByText(shown, { exact: true })).toBeVisible();
  // Closing puts the focus on the label's wrapper, so a single Tab must lead to the button again.
  await userEvent.keyboard('{Tab}');
  await expect.element(page.getByRole('button', { name: 'Rename' })).toHaveFocus();
});
