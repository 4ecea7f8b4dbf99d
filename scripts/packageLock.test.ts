/*
 * Compares package-lock.json with what an install relies on: a sha512 hash for each downloaded
 * package, and the same dependencies as in the package.json of the root and of each workspace. The
 * paths are relative, so the tests have to run in the root folder.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';

interface LockedPackage {
  link?: boolean;
  integrity?: string;
  resolved?: string;
  workspaces?: string[];
  dependencies?: object;
  devDependencies?: object;
}

const readPackages = (): Record<string, LockedPackage> =>
  JSON.parse(readFileSync('package-lock.json', 'utf8')).packages;

// npm can drop hashes from the file without a word; what it downloads is then unchecked.
test('every locked package has its hash, and none names a registry', () => {
  const downloaded = Object.entries(readPackages()).filter(
    ([path, { link }]) => path.includes('node_modules/') && !link,
  );
  // With nothing selected, the check below would pass without having looked at a package.
  expect(downloaded.length).toBeGreaterThan(0);
  expect(
    downloaded.flatMap(([path, { integrity, resolved }]) =>
      integrity?.startsWith('sha512-') && !resolved ? [] : [path],
    ),
  ).toEqual([]);
});

// Starts install by the file, and never write it.
test('what a workspace depends on is locked', () => {
  const packages = readPackages();
  for (const folder of ['', ...packages['']!.workspaces!]) {
    const { dependencies, devDependencies } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'));
    const locked = packages[folder]!;
    // The folder stands on both sides only so that a failure shows whose package.json differs.
    expect([folder, dependencies, devDependencies]).toEqual([
      folder,
      locked.dependencies,
      locked.devDependencies,
    ]);
  }
});
