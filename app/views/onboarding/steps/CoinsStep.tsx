/*
 * Lets the user choose which networks the wallet shows and then end the step. The enabled symbols
 * live in the wallet settings of the store: a toggle goes out as an action, and both groups, the
 * advanced setup and the final button are drawn from the list that comes back. With an empty list
 * the user cannot go on.
 */
import { Translation } from '@orvel/content';
import { useEffect } from 'react';
import { goToNextStep } from '../../../actions/onboarding/onboardingActions.ts';
import { changeCoinVisibility } from '../../../actions/wallet/walletSettingsActions.ts';
import { ButtonCta } from '../../../components/setup/buttons.tsx';
import { OnboardingStepBox } from '../../../components/setup/OnboardingStepBox.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import { COIN_NETWORKS } from '../../../tables/NETWORKS.ts';
import { AdvancedSetup } from './AdvancedSetup.tsx';
import { CoinsGroup } from './CoinsGroup.tsx';

/**
 * Split once at module load, so both groups get the same arrays on each render.
 */
const MAINNETS = COIN_NETWORKS.filter(({ testnet }) => !testnet);
const TESTNETS = COIN_NETWORKS.filter(({ testnet }) => testnet);

export const CoinsStep = () => {
  const actions = useActions({ changeCoinVisibility, goToNextStep });
  const enabled = useSelector(({ wallet }) => wallet.settings.enabledNetworks);
  // Switches Bitcoin on after the first render, and again if `actions` changes identity. The
  // `void` keeps the action's result from React, which takes a returned value for a cleanup
  // function.
  useEffect(() => void actions.changeCoinVisibility('btc', true), [actions]);

  return (
    <OnboardingStepBox
      image="COINS"
      heading={<Translation id="TR_ONBOARDING_COINS_STEP" />}
      description={<Translation id="TR_ONBOARDING_COINS_STEP_DESCRIPTION" />}
      disableConfirmWrapper
      outerActions={
        <>
          <AdvancedSetup networks={COIN_NETWORKS.filter(({ symbol }) => enabled.includes(symbol))} />
          <ButtonCta isDisabled={!enabled.length} onClick={() => actions.goToNextStep()}>
            <Translation id="TR_COMPLETE_SETUP" />
          </ButtonCta>
        </>
      }
    >
      <CoinsGroup networks={MAINNETS} enabledNetworks={enabled} onToggleFn={actions.changeCoinVisibility} />
      <CoinsGroup
        testnet
        networks={TESTNETS}
        enabledNetworks={enabled}
        onToggleFn={actions.changeCoinVisibility}
      />
    </OnboardingStepBox>
  );
};
