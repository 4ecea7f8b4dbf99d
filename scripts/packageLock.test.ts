import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';

interface LockedPackage {
  link?: boolean;
  integrity?: string;
  resolved?: string;
}

// npm can drop hashes from the file without a word; what it downloads is then unchecked.
test('every locked package has its hash, and none names a registry', () => {
  const { packages }: { packages: Record<string, LockedPackage> } = JSON.parse(
    readFileSync('package-lock.json', 'utf8'),
  );
  const downloaded = Object.entries(packages).filter(
    ([path, { link }]) => path.includes('node_modules/') && !link,
  );
  expect(downloaded.length).toBeGreaterThan(0);
  expect(
    downloaded.flatMap(([path, { integrity, resolved }]) =>
      integrity?.startsWith('sha512-') && !resolved ? [] : [path],
    ),
  ).toEqual([]);
});
