/*
 * Helps on Linux when the system refuses access to the device. UdevInstall runs the installation
 * through an action and follows it in a local status, which decides what the button shows and
 * whether the manual way is unfolded. UdevDownload is that manual way: an installer package and a
 * link to instructions.
 */
import { Button } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useState } from 'react';
import { installUdevRules } from '../../actions/device/deviceAccess.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import { URLS } from '../../tables/URLS.ts';
import { LinkButton } from '../common/LinkButton.tsx';
import { InstallerDownload } from './InstallerDownload.tsx';
import { TroubleshootingTips } from './TroubleshootingTips.tsx';
import styles from './UdevInstall.module.css';

export const UdevDownload = () => {
  // Each step is optional, so before the transport is known the packages are simply undefined.
  const packages = useSelector(({ orvel }) => orvel.transport?.udev?.packages);
  return (
    <div className={styles.download}>
      <InstallerDownload packages={packages}>
        <Translation id="TR_DOWNLOAD" />
      </InstallerDownload>
      <div className={styles.manual}>
        <Translation id="TR_UDEV_DOWNLOAD_MANUAL" />
        <LinkButton variant="tertiary" icon="EXTERNAL_LINK" alignIcon="right" href={URLS.WIKI_UDEV_RULES}>
          <Translation id="TR_LEARN_MORE" />
        </LinkButton>
      </div>
    </div>
  );
};

/** Installs the rules that Linux needs to open a device; when that fails, it unfolds the way by hand. */
export const UdevInstall = () => {
  const actions = useActions({ installUdevRules });
  const [status, setStatus] = useState<'untried' | 'installing' | 'failed' | 'installed'>('untried');
  // The key makes React mount a new box instead of reusing the one below, which may have been
  // unfolded after a failure. With no items, just the label and the support footer remain.
  if (status === 'installed') {
    return (
      <TroubleshootingTips key={status} label={<Translation id="TR_RECONNECT_IN_NORMAL" />} items={[]} />
    );
  }
  // The first status shows the button as loading during the wait. The action's result then
  // decides: a truthy one leads to the reconnect message, a falsy one unfolds the download, and
  // the button stays for another try.
  const install = async () => {
    setStatus('installing');
    setStatus((await actions.installUdevRules()) ? 'installed' : 'failed');
  };
  return (
    <TroubleshootingTips
      label={<Translation id="TR_TROUBLESHOOTING_UNREADABLE_UDEV" />}
      opened={status === 'failed'}
      cta={
        <Button isLoading={status === 'installing'} onClick={install}>
          <Translation id="TR_TROUBLESHOOTING_UDEV_INSTALL_TITLE" />
        </Button>
      }
      items={[
        { key: 'udev-about', description: <Translation id="TR_UDEV_DOWNLOAD_DESC" />, noBullet: true },
        { key: 'udev-download', description: <UdevDownload />, noBullet: true },
      ]}
    />
  );
};
