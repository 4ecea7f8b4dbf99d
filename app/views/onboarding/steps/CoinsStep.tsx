import { Translation } from '@orvel/content';
import { useEffect } from 'react';
import { goToNextStep } from '../../../actions/onboarding/onboardingActions.ts';
import { changeCoinVisibility } from '../../../actions/wallet/walletSettingsActions.ts';
import { CoinsList } from '../../../components/settings/CoinsList.tsx';
import { ButtonCta } from '../../../components/setup/buttons.tsx';
import { OnboardingStepBox } from '../../../components/setup/OnboardingStepBox.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import { COIN_NETWORKS } from '../../../tables/NETWORKS.ts';
import { AdvancedSetup } from './AdvancedSetup.tsx';
import styles from './CoinsStep.module.css';

const GROUPS = [
  { label: 'TR_ONBOARDING_STEP_COINS', networks: COIN_NETWORKS.filter(({ testnet }) => !testnet) },
  { label: 'TR_TESTNET_COINS', networks: COIN_NETWORKS.filter(({ testnet }) => testnet) },
] as const;

export const CoinsStep = () => {
  const actions = useActions({ changeCoinVisibility, goToNextStep });
  const enabled = useSelector(({ wallet }) => wallet.settings.enabledNetworks);
  useEffect(() => void actions.changeCoinVisibility('btc', true), [actions]);

  return (
    <OnboardingStepBox
      image="COINS"
      heading={<Translation id="TR_ONBOARDING_COINS_STEP" />}
      description={<Translation id="TR_ONBOARDING_COINS_STEP_DESCRIPTION" />}
      disableConfirmWrapper
      outerActions={
        <>
          <AdvancedSetup
            networks={GROUPS.flatMap(({ networks }) => networks).filter(({ symbol }) =>
              enabled.includes(symbol),
            )}
          />
          <ButtonCta isDisabled={!enabled.length} onClick={() => actions.goToNextStep()}>
            <Translation id="TR_COMPLETE_SETUP" />
          </ButtonCta>
        </>
      }
    >
      {GROUPS.map(({ label, networks }) => (
        <div key={label} className={styles.group}>
          <h3 className={styles.title}>
            {networks.length} <Translation id={label} /> •{' '}
            {networks.filter(({ symbol }) => enabled.includes(symbol)).length} <Translation id="TR_ACTIVE" />
          </h3>
          <CoinsList
            networks={networks}
            selectedNetworks={enabled}
            onToggleFn={actions.changeCoinVisibility}
          />
        </div>
      ))}
    </OnboardingStepBox>
  );
};
