import { Tooltip } from '@orvel/components';
import { Translation } from '@orvel/content';
import { ExternalLink } from '../../../components/common/TorAwareLink.tsx';
import { SectionItem } from '../../../components/settings/SettingsSection.tsx';
import { APP_VERSION, isDev } from '../../../tables/RENDERER_CONSTANTS.ts';
import { URLS } from '../../../tables/URLS.ts';
import styles from './Version.module.css';

const VersionWithUpdate = ({ appVersion, isDev }: { appVersion: string; isDev?: boolean }) => {
  const href = `${URLS.ORVEL_RELEASE_URL}v${encodeURIComponent(appVersion)}`;
  const changes = (
    <ExternalLink href={href} variant="nostyle" size="small">
      <Translation id="TR_CHANGELOG_ON_GITHUB" />
    </ExternalLink>
  );
  return (
    <Tooltip content={changes} className={styles.version}>
      <ExternalLink href={href} size="small">
        {appVersion}
        {isDev && '-dev'}
      </ExternalLink>
    </Tooltip>
  );
};

export const Version = () => (
  <SectionItem
    title={<Translation id="TR_ORVEL_VERSION" />}
    description={
      <Translation
        id="TR_YOUR_CURRENT_VERSION"
        values={{ version: <VersionWithUpdate appVersion={APP_VERSION} isDev={isDev} /> }}
      />
    }
  />
);
