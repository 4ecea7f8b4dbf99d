/*
 * Renders the step from the installed firmware version to the offered one, with the changelog in a
 * tooltip on the new number. A device without firmware gets the new version alone, and custom
 * firmware gets a fixed text in place of number and tooltip.
 */
import { cx, Icon, Tooltip } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import type { AppDevice } from '../../state/AppDevice.ts';
import { getFirmwareVersion, isBitcoinOnly } from '../../utils/device/deviceTraits.ts';
import { getOfferedRelease } from '../../utils/firmware/getOfferedRelease.ts';
import styles from './FirmwareOffer.module.css';

/**
 * One labelled version. FirmwareOffer uses it for both sides of the arrow, and isNew only adds a
 * style.
 */
const Version = ({ label, isNew, children }: { label: MessageId; isNew?: boolean; children: ReactNode }) => (
  <div className={styles.version}>
    <span className={styles.label}>
      <Translation id={label} />
    </span>
    <div className={cx(styles.number, isNew && styles.new)}>{children}</div>
  </div>
);

/** The version that a device has, and the one that it gets. */
export const FirmwareOffer = ({
  device,
  customFirmware,
}: {
  device?: AppDevice;
  customFirmware?: boolean;
}) => {
  const release = device && getOfferedRelease(device);
  // Also covers a missing device, so everything below can rely on both device and release.
  if (!release) return null;
  const version = release.version.join('.');
  // The changelog is one text with an asterisk before each entry. '* Faster * Smaller' splits into
  // '', ' Faster ' and ' Smaller'; trimming and the filter leave 'Faster' and 'Smaller'. An empty
  // list gives the tooltip no content.
  const changes = device.firmwareRelease?.changelog?.length
    ? release.changelog
        .split('*')
        .map((change) => change.trim())
        .filter(Boolean)
    : [];

  return (
    <div className={styles.offer} data-test="@firmware/offer">
      {device.firmware !== 'none' && (
        <>
          <Version label="TR_ONBOARDING_CURRENT_VERSION">
            {getFirmwareVersion(device)}
            {isBitcoinOnly(device) && ' (bitcoin-only)'}
          </Version>
          <Icon icon="ARROW_RIGHT_LONG" size={20} />
        </>
      )}
      <Version label="TR_ONBOARDING_NEW_VERSION" isNew>
        {customFirmware ? (
          <Translation id="TR_CUSTOM_FIRMWARE_VERSION" />
        ) : (
          <Tooltip
            rich
            dashed
            placement="top"
            title={<Translation id="TR_VERSION" values={{ version }} />}
            content={
              changes.length ? (
                <ul className={styles.changes}>
                  {changes.map((change) => (
                    <li key={change}>{change}</li>
                  ))}
                </ul>
              ) : undefined
            }
          >
            <span>{version}</span>
          </Tooltip>
        )}
      </Version>
    </div>
  );
};
