/*
 * Shows what to look at on the device and its packaging before the setup begins. The list depends
 * on whether the device has firmware, and terms in its messages can open a tooltip about the
 * hologram. The button below depends on the device and on the recovery: an initialized device goes
 * to the app, a running recovery is resumed, and otherwise the next step opens.
 */
import { H3, Icon, type IconName, Tooltip } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import { TorAwareLink } from '../../../components/common/TorAwareLink.tsx';
import { ButtonCta } from '../../../components/setup/buttons.tsx';
import { DeviceAnimation } from '../../../components/setup/DeviceAnimation.tsx';
import { OnboardingBox } from '../../../components/setup/OnboardingBox.tsx';
import { useDevice } from '../../../hooks/useDevice.ts';
import { useOnboarding } from '../../../hooks/useOnboarding.ts';
import { useRecovery } from '../../../hooks/useRecovery.ts';
import type { AppDevice } from '../../../state/AppDevice.ts';
import { URLS } from '../../../tables/URLS.ts';
import { getConnectedDeviceStatus } from '../../../utils/device/getDeviceStatus.ts';
import styles from './Welcome.module.css';

/**
 * Pairs an icon with the message beside it. The message id also serves as the React key, so it
 * must not occur twice in one list.
 */
type Check = [icon: IconName, text: MessageId];

/**
 * Used when the device reports its firmware as `none`, which is how a device that was never set up
 * is told apart here.
 */
const NEW_DEVICE: Check[] = [
  ['HOLOGRAM', 'TR_ONBOARDING_DEVICE_CHECK_1'],
  ['VERIFIED', 'TR_ONBOARDING_DEVICE_CHECK_2'],
  ['PACKAGE', 'TR_ONBOARDING_DEVICE_CHECK_3'],
];
/**
 * Used in each other case, also while no device is known, because the comparison with `none` then
 * fails.
 */
const USED_DEVICE: Check[] = [['PACKAGE', 'TR_ONBOARDING_DEVICE_CHECK_4']];

/**
 * Builds a link that is placed inside another message, which is why its own text is marked as
 * nested.
 */
const link = (href: string, id: MessageId) => (
  <TorAwareLink variant="underline" href={href}>
    <Translation id={id} isNested />
  </TorAwareLink>
);

/**
 * The content of the tooltip. The keys in `values` match the placeholders of the message, and each
 * link takes its text from the message of the same name. The device may be missing, so the
 * animation has to cope without one.
 */
const Hologram = ({ device }: { device?: AppDevice }) => (
  <div className={styles.hologram}>
    <H3>
      <Translation id="TR_HOLOGRAM_STEP_HEADING" />
    </H3>
    <Translation id="TR_HOLOGRAM_STEP_SUBHEADING" />
    <DeviceAnimation type="HOLOGRAM" shape="ROUNDED-SMALL" loop device={device} />
    <p className={styles.warning}>
      <Translation
        id="TR_DID_YOU_PURCHASE"
        values={{
          TR_PACKAGING_LINK: link(URLS.BRENIK_PACKAGING_URL, 'TR_PACKAGING_LINK'),
          TR_RESELLERS_LINK: link(URLS.BRENIK_RESELLERS_URL, 'TR_RESELLERS_LINK'),
          TR_CONTACT_OUR_SUPPORT_LINK: link(URLS.SUPPORT_URL, 'TR_CONTACT_OUR_SUPPORT_LINK'),
        }}
      />
    </p>
  </div>
);

/** Has the user make sure that nobody has had the device before. */
export const SecurityCheck = () => {
  const { device } = useDevice();
  const flow = useOnboarding();
  const { status } = useRecovery();
  // Passed as a value to each check message, which calls it with the text to stress. It is built
  // inside the component because the tooltip needs the current device. The tooltip is interactive,
  // since its content holds links that the user must be able to reach.
  const strong = (text: ReactNode) => (
    <Tooltip
      rich
      dashed
      interactive
      placement="left"
      className={styles.term}
      content={<Hologram device={device} />}
    >
      <strong>{text}</strong>
    </Tooltip>
  );

  // An initialized device is offered only the way to the app, because its setup is already behind
  // it. Otherwise the start button appears with the expected duration, and a recovery in progress
  // is rerun instead of starting the steps from the front.
  return (
    <>
      <OnboardingBox variant="small" image="PIN" heading={<Translation id="TR_ONBOARDING_DEVICE_CHECK" />}>
        <ul className={styles.rows}>
          {(device?.firmware === 'none' ? NEW_DEVICE : USED_DEVICE).map(([icon, id]) => (
            <li key={id} className={styles.check}>
              <span className={styles.badge}>
                <Icon icon={icon} size={24} color="var(--TYPE_DARK_GREY)" />
              </span>
              <div>
                <Translation id={id} values={{ strong }} />
              </div>
            </li>
          ))}
        </ul>
        <div className={styles.start}>
          {getConnectedDeviceStatus(device) === 'initialized' ? (
            <ButtonCta data-test="@onboarding/exit-app-button" onClick={() => void flow.goto('orvel-index')}>
              <Translation id="TR_GO_TO_ORVEL" />
            </ButtonCta>
          ) : (
            <>
              <ButtonCta onClick={() => (status === 'in-progress' ? flow.rerun() : flow.goToNextStep())}>
                <Translation id="TR_ONBOARDING_START_CTA" />
              </ButtonCta>
              <span className={styles.duration}>
                <Icon icon="CLOCK" size={12} />
                <Translation id="TR_TAKES_N_MINUTES" values={{ n: '5' }} />
              </span>
            </>
          )}
        </div>
      </OnboardingBox>
      <TorAwareLink variant="underline" size="small" href={URLS.SUPPORT_URL}>
        <Translation id="TR_SECURITY_CHECK_CONTACT_SUPPORT" />
      </TorAwareLink>
    </>
  );
};
