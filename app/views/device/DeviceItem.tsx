/*
 * Draws one device in the switcher: a header with image, connection, label and action, and below
 * it a list of wallets that can be folded. The list appears only for an acquired device whose
 * status needs no attention; otherwise the header button is what the user has to deal with first.
 * Folding is local state, while device and wallets come in through the props.
 */
import { cx, DeviceImage, Icon, Tooltip } from '@orvel/components';
import { type MessageId, Translation, useTranslation } from '@orvel/content';
import { useState } from 'react';
import { Expand } from '../../components/common/Expand.tsx';
import { OpenGuideFromTooltip } from '../../components/guide/OpenGuideFromTooltip.tsx';
import type { AppDevice } from '../../state/AppDevice.ts';
import { getModelNumber } from '../../utils/device/deviceTraits.ts';
import { getDeviceStatus, statusNeedsAttention } from '../../utils/device/getDeviceStatus.ts';
import { AddWalletButton } from './AddWalletButton.tsx';
import { DeviceHeaderButton } from './DeviceHeaderButton.tsx';
import styles from './SwitchDevice.module.css';
import { WalletInstance } from './WalletInstance.tsx';

/**
 * Heading of a wallet column with a tooltip. Both columns link to the same guide page, as it
 * covers remembering and ejecting.
 */
const ColHeader = ({ title, tooltip }: { title: MessageId; tooltip: MessageId }) => (
  <div className={styles.column}>
    <Tooltip
      dashed
      maxWidth={285}
      content={<Translation id={tooltip} />}
      openGuide={{ node: <OpenGuideFromTooltip id="/privacy/remember-and-eject.md" /> }}
    >
      <Translation id={title} />
    </Tooltip>
  </div>
);

/** One physical device with its wallets. */
export const DeviceItem = ({ device, instances }: { device: AppDevice; instances: AppDevice[] }) => {
  // Only for the `aria-label` of the arrow, which needs a plain string where `Translation` would
  // give an element.
  const { translationString } = useTranslation();
  // Unset until the first toggle, so that the arrow doesn't turn when it appears.
  const [isToggledOpen, setIsToggledOpen] = useState<boolean>();
  // Open by default. The first click stores false, the second true; from the first on, the state
  // is no longer undefined and the arrow may animate.
  const isExpanded = isToggledOpen ?? true;
  // Hides both the arrow and the list, so there is no control left that would fold nothing.
  const needsAttention = statusNeedsAttention(getDeviceStatus(device));
  // Instances without `state` are neither counted nor listed, which also gives each row a `state`
  // to use as its key. `AddWalletButton` still gets the full `instances`, because it may have to
  // select one that has no state yet.
  const wallets = instances.filter(({ state }) => state);

  return (
    <section className={styles.device} aria-label={device.label}>
      <div className={styles.header}>
        <DeviceImage brenikModel={getModelNumber(device)} height={36} />
        <div className={styles.names}>
          <div className={cx(styles.status, device.connected && styles.connected)}>
            <Translation id={device.connected ? 'TR_CONNECTED' : 'TR_DISCONNECTED'} />
          </div>
          <div className={styles.label}>{device.label}</div>
        </div>
        <DeviceHeaderButton device={device} />
        {!needsAttention && (
          <Icon
            icon="ARROW_UP"
            canAnimate={isToggledOpen !== undefined}
            isActive={!isExpanded}
            hoverColor="var(--TYPE_DARK_GREY)"
            aria-label={translationString('TR_CHOOSE_WALLET')}
            aria-expanded={isExpanded}
            onClick={() => setIsToggledOpen(!isExpanded)}
          />
        )}
      </div>
      {!needsAttention && device.type === 'acquired' && (
        <Expand isOpen={isExpanded} className={styles.wallets}>
          {wallets.length > 0 && (
            <div className={styles.columns}>
              <div className={styles.count}>
                <Translation id="TR_COUNT_WALLETS" values={{ count: wallets.length }} />
              </div>
              <ColHeader title="TR_REMEMBER_HEADING" tooltip="TR_REMEMBER_ALLOWS_YOU_TO" />
              <ColHeader title="TR_EJECT_HEADING" tooltip="TR_EJECT_WALLET_EXPLANATION" />
            </div>
          )}
          {wallets.map((wallet, index) => (
            <WalletInstance key={wallet.state} instance={wallet} index={index} />
          ))}
          <AddWalletButton device={device} instances={instances} />
        </Expand>
      )}
    </section>
  );
};
