/*
 * Draws the consent box for usage data, with a list of what is collected and a switch. The switch
 * changes local state only; the analytics hook hears of the choice on confirm. Confirming also
 * moves the flow on, either to the security check or back into a recovery that is still running.
 */
import { Switch } from '@orvel/components';
import { Translation } from '@orvel/content';
import { Fragment, useId, useState } from 'react';
import { CollapsibleBox } from '../../../components/common/CollapsibleBox.tsx';
import { TorAwareLink } from '../../../components/common/TorAwareLink.tsx';
import { ButtonCta } from '../../../components/setup/buttons.tsx';
import { OnboardingBox } from '../../../components/setup/OnboardingBox.tsx';
import { useAnalytics } from '../../../hooks/useAnalytics.ts';
import { useOnboarding } from '../../../hooks/useOnboarding.ts';
import { useRecovery } from '../../../hooks/useRecovery.ts';
import { URLS } from '../../../tables/URLS.ts';
import styles from './Welcome.module.css';

/**
 * The `as const` keeps the numbers as literal types, so the ids built from them below stay exact.
 * The number 2, for example, gives `TR_DATA_ANALYTICS_CATEGORY_2` and
 * `TR_DATA_ANALYTICS_CATEGORY_2_ITEM_1`.
 */
const CATEGORIES = [1, 2, 3] as const;

/** Asks once whether usage data may be collected. Nothing is kept before the user confirms. */
export const DataAnalytics = () => {
  const analytics = useAnalytics();
  const flow = useOnboarding();
  const { status } = useRecovery();
  const switchId = useId();
  // Starts from an earlier choice, with an unset value counting as off. It is read at mount only,
  // so a later change of `analytics.enabled` does not move the switch.
  const [isAllowed, setIsAllowed] = useState(!!analytics.enabled);

  const confirm = () => {
    // A refusal is passed on too, through `dispose`, so both answers reach the analytics hook
    // before the view changes.
    if (isAllowed) analytics.enable();
    else analytics.dispose();
    // A recovery in progress is taken up again instead of leading the user through the security
    // check first.
    if (status === 'in-progress') void flow.rerun();
    else flow.goToSubStep('security-check');
  };

  return (
    <OnboardingBox
      variant="small"
      heading={<Translation id="TR_ONBOARDING_DATA_COLLECTION_HEADING" />}
      description={
        <Translation
          id="TR_ONBOARDING_DATA_COLLECTION_DESCRIPTION"
          values={{
            // Gets the text that the message marks with `a`, so the wording of the link stays in
            // the translation.
            a: (text) => (
              <TorAwareLink variant="underline" href={URLS.TOS_URL}>
                {text}
              </TorAwareLink>
            ),
          }}
        />
      }
    >
      <div className={styles.rows}>
        <CollapsibleBox heading={<Translation id="TR_WHAT_DATA_WE_COLLECT" />}>
          <dl className={styles.categories}>
            {CATEGORIES.map((number) => (
              <Fragment key={number}>
                <dt>
                  <Translation id={`TR_DATA_ANALYTICS_CATEGORY_${number}`} />
                </dt>
                <dd>
                  <Translation id={`TR_DATA_ANALYTICS_CATEGORY_${number}_ITEM_1`} />
                </dd>
              </Fragment>
            ))}
          </dl>
        </CollapsibleBox>
        <div className={styles.consent}>
          <label htmlFor={switchId}>
            <Translation id="TR_ONBOARDING_ALLOW_ANALYTICS" />
          </label>
          <Switch id={switchId} checked={isAllowed} onChange={setIsAllowed} />
        </div>
      </div>
      <ButtonCta data-test="@onboarding/continue-button" onClick={confirm}>
        <Translation id="TR_CONFIRM" />
      </ButtonCta>
    </OnboardingBox>
  );
};
