/*
 * Shows a dialog with the installers of the transport daemon, the version in use and a way back to
 * the wallet. All it knows comes from the `transport` in the store, which may be missing; the
 * optional chaining then leaves version and packages undefined and the dialog still renders.
 */
import { Button, P } from '@orvel/components';
import { Translation } from '@orvel/content';
import { goto } from '../../actions/router/goto.ts';
import { AppModal } from '../../components/common/AppModal.tsx';
import { Image } from '../../components/common/Image.tsx';
import { PageHead } from '../../components/common/PageHead.tsx';
import { InstallerDownload } from '../../components/device/InstallerDownload.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import styles from './Bridge.module.css';

/** Offers the transport daemon's installers. */
export const Bridge = () => {
  const actions = useActions({ goto });
  const transport = useSelector(({ orvel }) => orvel.transport);
  // Another kind of transport has a version too, perhaps, but it says nothing about an installed
  // daemon, so only 'bridge' counts.
  const installed = transport?.type === 'bridge' ? transport.version : undefined;
  // Without an installed version the first block is hidden, not left out, so it keeps its space
  // and the layout doesn't shift. The offered version is a list of parts: [2, 0, 1] is shown as
  // 2.0.1.
  return (
    <AppModal
      heading={<Translation id="TR_BRENIK_BRIDGE_DOWNLOAD" />}
      description={<Translation id="TR_NEW_COMMUNICATION_TOOL" />}
      data-test="@bridge"
    >
      <PageHead title="Download Bridge | Vexlon Orvel" />
      <div className={styles.content}>
        <div style={{ visibility: installed ? undefined : 'hidden' }}>
          <P size="small" weight="bold">
            <Translation id="TR_CURRENTLY_INSTALLED_BRENIK" values={{ version: installed }} />
          </P>
          <P size="tiny" className={styles.note}>
            <Translation id="TR_OUTDATED_BRIDGE_DESKTOP" />
          </P>
        </div>
        <Image image="K_BRIDGE_CHECK" className={styles.picture} />
        <InstallerDownload packages={transport?.bridge?.packages}>
          <Translation
            id="TR_DOWNLOAD_LATEST_BRIDGE"
            values={{ version: transport?.bridge?.version.join('.') }}
          />
        </InstallerDownload>
        <Button variant="tertiary" icon="ARROW_LEFT" onClick={() => actions.goto('orvel-index')}>
          <Translation id="TR_TAKE_ME_BACK_TO_WALLET" />
        </Button>
      </div>
    </AppModal>
  );
};
