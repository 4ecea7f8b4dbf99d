/*
 * Shows the running version and, where desktop updates are enabled, one button that walks through
 * the update. The update state from the store selects a step, which supplies the button's text,
 * its action and possibly a line of news. Clicking calls an action, and the next state brings the
 * next step.
 */
import { Tooltip } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import {
  checkForUpdates,
  downloadUpdate,
  installUpdate,
  setUpdateWindow,
} from '../../../actions/updates/desktopUpdateActions.ts';
import { ExternalLink } from '../../../components/common/TorAwareLink.tsx';
import { ActionButton, SectionItem } from '../../../components/settings/SettingsSection.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { UpdateState } from '../../../state/DesktopUpdateState.ts';
import { APP_VERSION, isDev } from '../../../tables/RENDERER_CONSTANTS.ts';
import { URLS } from '../../../tables/URLS.ts';
import styles from './Version.module.css';

/**
 * The dev suffix is added to the visible text but not to the link: "1.2.0" in a dev build reads
 * "1.2.0-dev" and still leads to the page for v1.2.0. Encoding keeps characters such as "+" intact
 * in the address.
 */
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

interface UpdateStep {
  /**
   * Without this, no line about a new version appears.
   */
  news?: MessageId;
  button: MessageId;
  /**
   * A step without a handler disables the button, as happens while a check is running.
   */
  onClick?(): void;
}

export const Version = () => {
  const { enabled, state, latest } = useSelector(({ desktopUpdate }) => desktopUpdate);
  const actions = useActions({ checkForUpdates, downloadUpdate, installUpdate, setUpdateWindow });
  // Partial, because states that have no entry here fall back to the manual check below.
  const steps: Partial<Record<UpdateState, UpdateStep>> = {
    checking: { button: 'SETTINGS_UPDATE_CHECKING' },
    available: {
      news: 'TR_YOUR_NEW_VERSION',
      button: 'SETTINGS_UPDATE_AVAILABLE',
      onClick: actions.downloadUpdate,
    },
    downloading: {
      news: 'TR_YOUR_NEW_VERSION_IS_DOWNLOADING',
      button: 'SETTINGS_UPDATE_DOWNLOADING',
      // The download is already under way, so the click just brings its window back to full size.
      onClick: () => actions.setUpdateWindow('maximized'),
    },
    ready: {
      news: 'TR_YOUR_NEW_VERSION_IS_READY',
      button: 'SETTINGS_UPDATE_READY',
      onClick: actions.installUpdate,
    },
  };
  const { news, button, onClick }: UpdateStep = steps[state] ?? {
    button: 'SETTINGS_UPDATE_CHECK',
    // The wrapper passes true and keeps the click event from becoming the argument.
    onClick: () => actions.checkForUpdates(true),
  };

  const description = (
    <>
      <Translation
        id="TR_YOUR_CURRENT_VERSION"
        values={{ version: <VersionWithUpdate appVersion={APP_VERSION} isDev={isDev} /> }}
      />
      {news && latest && (
        <div>
          <Translation id={news} values={{ version: <VersionWithUpdate appVersion={latest.version} /> }} />
        </div>
      )}
    </>
  );
  return (
    <SectionItem title={<Translation id="TR_ORVEL_VERSION" />} description={description}>
      {enabled && (
        <ActionButton isDisabled={!onClick} onClick={onClick}>
          <Translation id={button} />
        </ActionButton>
      )}
    </SectionItem>
  );
};
