import { prerelease, rcompare, valid } from 'semver';

interface Asset {
  name: string;
  browser_download_url: string;
}

/** As the release API has it. */
export interface ReleaseRecord {
  tag_name?: string;
  published_at?: string;
  /** The makers' mark for a release that isn't for everybody, whatever its version. */
  prerelease?: boolean;
  assets?: Asset[];
}

export interface Release {
  version: string;
  releaseDate: string;
  isPrerelease: boolean;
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
      const isPrerelease = record.prerelease === true || prerelease(version ?? '') !== null;
      if (!version || !file || (isPrerelease && !allowPrerelease)) return [];
      return [{ version, releaseDate: `${record.published_at ?? ''}`, isPrerelease, file }];
    })
    .sort((a, b) => rcompare(a.version, b.version))[0];
