/*
 * Shows the fingerprint of the firmware release on offer, for comparison with the device's screen,
 * or advice when there is none to show.
 */
import { P } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useSelector } from '../../hooks/useSelector.ts';
import type { AppDevice } from '../../state/AppDevice.ts';
import { getOfferedRelease } from '../../utils/firmware/getOfferedRelease.ts';
import styles from './Fingerprint.module.css';

/** What the device should show of the release that it is given. Of the user's own image we know nothing. */
export const Fingerprint = ({ device }: { device: AppDevice }) => {
  const { targetRelease, isCustom } = useSelector(({ firmware, router }) => ({
    targetRelease: firmware.targetRelease,
    isCustom: router.app === 'firmware-custom',
  }));
  // A release that was picked as the target replaces the device's own, in a copy, so the state
  // isn't changed. The fingerprint is then cut into lines of 16 characters: 64 characters give
  // four lines.
  const release = getOfferedRelease({ ...device, firmwareRelease: targetRelease ?? device.firmwareRelease });
  if (isCustom || !release)
    return (
      <P size="small">
        <Translation id="TR_CHECK_OWN_FINGERPRINT" />
      </P>
    );
  return (
    <pre className={styles.fingerprint} data-test="@firmware/fingerprint">
      {release.fingerprint
        .toUpperCase()
        .match(/.{1,16}/g)
        ?.join('\n')}
    </pre>
  );
};
