/*
 * Checks which release is chosen from a feed, with and without pre-releases.
 */
import { expect, test } from 'vitest';
import { findNewestRelease } from './releases.ts';

const release = (version: string, isMarked = false) => ({
  tag_name: `v${version}`,
  prerelease: isMarked,
  assets: [{ name: `Vexlon-Orvel-${version}.run`, browser_download_url: '' }],
});

test('a pre-release, by its version or by its mark, is for those who asked for them', () => {
  // The last entry has the highest version but no assets, so it is passed over both times.
  const feed = [release('2.0.0'), release('3.0.0', true), release('2.1.0-beta.1'), { tag_name: 'v9.0.0' }];
  expect(findNewestRelease(feed, false)?.version).toBe('2.0.0');
  expect(findNewestRelease(feed, true)?.version).toBe('3.0.0');
});
