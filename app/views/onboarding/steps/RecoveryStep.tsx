/*
 * Leads the user through recovering a wallet from its words. The recovery hook holds the status,
 * the error and the kind of word input, and each render picks its screen from them. Model 2 starts
 * straight away, while other models first choose a word count and then a recovery type. A
 * successful recovery goes on to the PIN step.
 */
import { Translation } from '@orvel/content';
import { onWordSubmit } from '../../../actions/modal/modalActions.ts';
import { WordInput } from '../../../components/device/WordInput.tsx';
import { WordInputAdvanced } from '../../../components/device/WordInputAdvanced.tsx';
import { ButtonBack, ButtonCta, ContinueButton } from '../../../components/setup/buttons.tsx';
import {
  OnboardingStepBox,
  type OnboardingStepBoxProps,
} from '../../../components/setup/OnboardingStepBox.tsx';
import { SelectRecoveryType, SelectWordCount } from '../../../components/setup/recoveryChoices.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useDevice } from '../../../hooks/useDevice.ts';
import { useOnboarding } from '../../../hooks/useOnboarding.ts';
import { useRecovery } from '../../../hooks/useRecovery.ts';
import { getModelNumber } from '../../../utils/device/deviceTraits.ts';
import styles from './steps.module.css';

/**
 * Shows nothing until a word is asked for. A type other than `plain` is handed to the advanced
 * input as its `count`.
 */
const RecoveryWordInput = () => {
  const actions = useActions({ onWordSubmit });
  const { wordRequestInputType: type } = useRecovery();
  if (!type) return null;
  if (type !== 'plain') return <WordInputAdvanced count={type} onSubmit={actions.onWordSubmit} />;
  return (
    <div className={styles.words}>
      <WordInput onSubmit={actions.onWordSubmit} />
    </div>
  );
};

/**
 * Follows the same type as `RecoveryWordInput`, so text and input change together. With no type
 * set, that empty value is returned and no instruction appears.
 */
const WordInstruction = () => {
  const { wordRequestInputType: type } = useRecovery();
  if (type !== 'plain') return type && <Translation id="TR_ADVANCED_RECOVERY_TEXT" />;
  return (
    <>
      <Translation id="TR_ENTER_SEED_WORDS_INSTRUCTION" />{' '}
      <Translation id="TR_RANDOM_SEED_WORDS_DISCLAIMER" />
    </>
  );
};

/**
 * Holds the defaults that the recovery screens share. `rest` is spread last, so a heading given by
 * the caller replaces the default one. Without `onBack` there is no back button.
 */
const RecoveryStepBox = ({ onBack, ...rest }: OnboardingStepBoxProps & { onBack?(): void }) => (
  <OnboardingStepBox
    image="RECOVERY"
    heading={<Translation id="TR_RECOVER_YOUR_WALLET_FROM" />}
    outerActions={
      onBack && (
        <ButtonBack onClick={() => onBack()}>
          <Translation id="TR_BACK" />
        </ButtonBack>
      )
    }
    {...rest}
  />
);

/** The first model takes the words from the computer, the second on its own screen. */
export const RecoveryStep = () => {
  const { device } = useDevice();
  const flow = useOnboarding();
  const { status, error, ...actions } = useRecovery();
  if (!device?.features) return null;

  const model = getModelNumber(device);
  const onDevice = <Translation id="TR_RECOVER_SUBHEADING_MODEL_SORN" />;
  // Clears the recovery state before going back. The screen depends on the status, so one left
  // over would decide what the user sees on returning to this step.
  const leave = () => {
    actions.resetReducer();
    flow.goToPreviousStep();
  };

  // Not each status ends here. Those not listed, and `finished` without an error on a device that
  // is not in normal mode, go on to the start screens below the switch.
  switch (status) {
    case 'select-recovery-type':
      return (
        <RecoveryStepBox
          heading={<Translation id="TR_SELECT_RECOVERY_METHOD" />}
          description={<Translation id="TR_RECOVERY_TYPES_DESCRIPTION" />}
          onBack={() => actions.setStatus('initial')}
        >
          <SelectRecoveryType
            onSelect={(isAdvanced) => {
              // The choice is stored first, because `recoverDevice` gets no arguments and starts
              // the recovery at once.
              actions.setAdvancedRecovery(isAdvanced);
              void actions.recoverDevice();
            }}
          />
        </RecoveryStepBox>
      );
    // Neither status offers a way back, so the user cannot leave this screen while the device is
    // busy. Model 1 explains the typing of words; other models point to the device.
    case 'waiting-for-confirmation':
    case 'in-progress':
      return (
        <RecoveryStepBox description={model === 1 ? <WordInstruction /> : onDevice} confirmOnDevice={model}>
          <RecoveryWordInput />
        </RecoveryStepBox>
      );
    case 'finished':
      // On model 1 both retry and back reset the recovery, since its word count and type are
      // chosen in this step. Other models have no such choices to redo: retry calls
      // `recoverDevice` again, and back leaves the step.
      if (error !== undefined) {
        return (
          <RecoveryStepBox
            heading={<Translation id="TR_RECOVERY_FAILED" />}
            description={<Translation id="TR_RECOVERY_ERROR" values={{ error }} />}
            innerActions={
              <ButtonCta onClick={() => (model === 1 ? actions.resetReducer() : actions.recoverDevice())}>
                <Translation id="TR_RETRY" />
              </ButtonCta>
            }
            onBack={model === 1 ? actions.resetReducer : leave}
          />
        );
      }
      // Success is shown only once the device reports normal mode. The next step is given by name,
      // so the flow goes to the PIN and not to whatever would follow by default.
      if (device.mode === 'normal') {
        return (
          <RecoveryStepBox
            heading={<Translation id="TR_WALLET_RECOVERED_FROM_SEED" />}
            innerActions={<ContinueButton onClick={() => flow.goToNextStep('set-pin')} />}
          />
        );
      }
  }

  // Needs no word count or recovery type from the computer, so one button starts the recovery.
  if (model === 2) {
    return (
      <RecoveryStepBox
        description={onDevice}
        innerActions={
          <ButtonCta onClick={() => void actions.recoverDevice()}>
            <Translation id="TR_START_RECOVERY" />
          </ButtonCta>
        }
        onBack={leave}
      />
    );
  }
  return (
    <RecoveryStepBox description={<Translation id="TR_RECOVER_SUBHEADING" />} onBack={leave}>
      <SelectWordCount
        onSelect={(count) => {
          // Stores the count before the status brings up the choice of type, from where the
          // recovery is started.
          actions.setWordsCount(count);
          actions.setStatus('select-recovery-type');
        }}
      />
    </RecoveryStepBox>
  );
};
