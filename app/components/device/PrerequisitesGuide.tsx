/*
 * Puts together the screen for a device that can't be used: a prompt to connect, the help for the
 * given reason, and a link to the website. The reason comes from the caller, while the device and
 * its status come from the state. PREREQUISITE_VIEWS turns the reason into a component.
 */
import { BrenikLogo, cx } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useSelector } from '../../hooks/useSelector.ts';
import type { Prerequisite } from '../../state/OrvelState.ts';
import { URLS } from '../../tables/URLS.ts';
import { getDeviceStatus, statusNeedsAttention } from '../../utils/device/getDeviceStatus.ts';
import { TorAwareLink } from '../common/TorAwareLink.tsx';
import { ConnectDevicePrompt } from './ConnectDevicePrompt.tsx';
import { PREREQUISITE_VIEWS } from './PREREQUISITE_VIEWS.tsx';
import styles from './PrerequisitesGuide.module.css';

interface PrerequisitesGuideProps {
  prerequisite?: Prerequisite;
  /** Keeps away from the window's top. */
  padded?: boolean;
  allowSwitchDevice?: boolean;
}

/** Tells why the device can't be used, and what helps. */
export const PrerequisitesGuide = ({ prerequisite, padded, allowSwitchDevice }: PrerequisitesGuideProps) => {
  // One known device leaves nothing to switch to, so switching takes both the caller's permission
  // and at least two devices.
  const { device, hasOthers } = useSelector(({ orvel, devices }) => ({
    device: orvel.device,
    hasOthers: devices.length > 1,
  }));
  // The table covers every Prerequisite, so View is undefined only when no reason was given; the
  // prompt and the link then stand alone. The capital letter makes JSX treat it as a component.
  const View = prerequisite && PREREQUISITE_VIEWS[prerequisite];
  const isBridgeMissing = prerequisite === 'transport-bridge';
  return (
    <div className={cx(styles.guide, padded && styles.padded)} data-test={`@prerequisite/${prerequisite}`}>
      <ConnectDevicePrompt
        connected={!!device}
        showWarning={isBridgeMissing || (!!device && statusNeedsAttention(getDeviceStatus(device)))}
        allowSwitchDevice={allowSwitchDevice && hasOthers}
      >
        {isBridgeMissing && <Translation id="TR_BRENIK_BRIDGE_IS_NOT_RUNNING" />}
      </ConnectDevicePrompt>
      {View && <View />}
      <TorAwareLink href={URLS.BRENIK_URL} variant="nostyle" className={styles.site}>
        {new URL(URLS.BRENIK_URL).hostname}
        <BrenikLogo type="symbol" width={14} height={14} aria-hidden />
      </TorAwareLink>
    </div>
  );
};
