/*
 * Frames an onboarding step: a header with logo, progress bar and help link, above the step's own
 * content. The active step's id goes through findStep to a group index, and the bar compares that
 * index with each group's position.
 */
import { BrenikLogo, cx, Icon } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import { LinkButton } from '../../components/common/LinkButton.tsx';
import { useOnboarding } from '../../hooks/useOnboarding.ts';
import { URLS } from '../../tables/URLS.ts';
import { findStep } from '../../utils/onboarding/onboardingSteps.ts';
import styles from './OnboardingLayout.module.css';

/**
 * Order matters: an entry's position is what stepGroup is compared with. The entry without a label
 * shows the NEW icon in place of a number or check.
 */
const GROUPS: { key: string; label?: MessageId }[] = [
  { key: 'fw', label: 'TR_ONBOARDING_STEP_FIRMWARE' },
  { key: 'wallet', label: 'TR_ONBOARDING_STEP_WALLET' },
  { key: 'pin', label: 'TR_ONBOARDING_STEP_PIN' },
  { key: 'coins', label: 'TR_ONBOARDING_STEP_COINS' },
  { key: 'final' },
];

/**
 * With activeStep 2, positions 0 and 1 show a check, position 2 shows "3" and is the current step,
 * and position 3 shows "4". An undefined group counts as 0.
 */
const OnboardingProgressBar = ({ activeStep = 0 }: { activeStep?: number }) => (
  <ol className={styles.progress}>
    {GROUPS.map(({ key, label }, index) => (
      <li
        key={key}
        className={cx(styles.group, index < activeStep && styles.completed)}
        aria-current={index === activeStep ? 'step' : undefined}
      >
        <span className={styles.circle}>
          {label && index >= activeStep ? (
            index + 1
          ) : (
            <Icon icon={label ? 'CHECK' : 'NEW'} size={18} color="currentColor" />
          )}
        </span>
        {label && (
          <span className={styles.label}>
            <Translation id={label} />
          </span>
        )}
      </li>
    ))}
  </ol>
);

export const OnboardingLayout = ({ children }: { children: ReactNode }) => {
  const { activeStepId } = useOnboarding();
  // The key makes React mount the page anew when the step changes, so local state of one step
  // doesn't leak into the next.
  return (
    <div key={activeStepId} className={styles.page}>
      <header className={styles.header}>
        <h1 className={cx(styles.side, styles.logo)}>
          <BrenikLogo type="orvel" width={128} role="img" aria-label="Vexlon Orvel" />
        </h1>
        <OnboardingProgressBar activeStep={findStep(activeStepId)?.stepGroup} />
        <LinkButton
          variant="tertiary"
          isWhite
          icon="EXTERNAL_LINK"
          alignIcon="right"
          href={URLS.SUPPORT_URL}
          className={cx(styles.side, styles.help)}
        >
          <Translation id="TR_HELP" />
        </LinkButton>
      </header>
      <main className={styles.content}>{children}</main>
    </div>
  );
};
