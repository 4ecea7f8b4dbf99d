import { prerelease, rcompare, valid } from 'semver';

interface Asset {
  name: string;
  browser_download_url: string;
}

/** As the release API has it. */
export interface ReleaseRecord {
  tag_name?: string;
  published_at?: string;
  assets?: Asset[];
}

export interface Release {
  version: string;
  releaseDate: string;
  file: Asset;
}

export const findAsset = ({ assets }: ReleaseRecord, name: string): Asset | undefined =>
  assets?.find((asset) => asset.name === name);

/** The newest release that has a program file. */
export const findNewestRelease = (feed: ReleaseRecord[], allowPrerelease: boolean): Release | undefined =>
  feed
    .flatMap((record) => {
      const version = valid(record.tag_name);
      const file = findAsset(record, `Vexlon-Orvel-${version}.run`);
      if (!version || !file || (prerelease(version) && !allowPrerelease)) return [];
      return [{ version, releaseDate: `${record.published_at ?? ''}`, file }];
    })
    .sort((a, b) => rcompare(a.version, b.version))[0];
