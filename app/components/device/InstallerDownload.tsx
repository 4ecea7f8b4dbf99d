/*
 * Lets the user pick an installer package and links to its download. With no packages, as before
 * the list is there, a loader takes the place of both.
 */
import { Loader, Select } from '@orvel/components';
import { Translation, useTranslation } from '@orvel/content';
import { type ReactNode, useState } from 'react';
import type { InstallerPackage } from '../../state/OrvelState.ts';
import { URLS } from '../../tables/URLS.ts';
import { LinkButton } from '../common/LinkButton.tsx';
import styles from './InstallerDownload.module.css';

interface InstallerDownloadProps {
  packages?: InstallerPackage[];
  /** The button's text. */
  children: ReactNode;
}

/** A choice of packages, at first the one for this system, and the button that fetches it. */
export const InstallerDownload = ({ packages = [], children }: InstallerDownloadProps) => {
  const { translationString } = useTranslation();
  // Holds just the url, so a pick survives a new `packages` array and lapses once its package is
  // gone from it.
  const [pickedUrl, setPickedUrl] = useState<string>();
  const options = packages.map(({ name, url, preferred }) => ({ label: name, value: url, preferred }));
  // The user's pick goes first, then the preferred package, then the first one. An empty list
  // leaves nothing chosen.
  const chosen =
    options.find(({ value }) => value === pickedUrl) ??
    options.find(({ preferred }) => preferred) ??
    options[0];
  if (!chosen) {
    return (
      <div className={styles.row}>
        <Loader size={20} />
        <Translation id="TR_GATHERING_INFO" />
      </div>
    );
  }
  // One leading slash is cut from the package's url, so `/a/b` is joined to the base address as
  // `a/b`.
  return (
    <div className={styles.row}>
      <Select
        variant="small"
        width={240}
        maxMenuHeight={160}
        aria-label={translationString('TR_DOWNLOAD')}
        options={options}
        value={chosen}
        onChange={(option) => setPickedUrl(option?.value)}
      />
      <LinkButton href={URLS.BRENIK_DATA_URL + chosen.value.replace(/^\//, '')}>{children}</LinkButton>
    </div>
  );
};
