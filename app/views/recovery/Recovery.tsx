/*
 * Leads the user through a check of the written-down seed, one step for each status that
 * `useRecovery` reports. `Recovery` keeps no step of its own: buttons call the hook's actions, and
 * the changed status selects what is rendered next. Model 1 has the number of words and the
 * recovery type chosen on the computer first, while model 2 goes from the introduction straight to
 * the check. During the check the dialog wraps whatever prompt comes in as `modal`.
 */
import { H2 } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useState } from 'react';
import { AppModal } from '../../components/common/AppModal.tsx';
import { CheckItem } from '../../components/common/CheckItem.tsx';
import { Image } from '../../components/common/Image.tsx';
import { Loading } from '../../components/common/Loading.tsx';
import { ExternalLink } from '../../components/common/TorAwareLink.tsx';
import type { ForegroundAppProps } from '../../components/Screens.ts';
import { ButtonCta, LeaveButton } from '../../components/setup/buttons.tsx';
import styles from '../../components/setup/dialog.module.css';
import { NumberedSteps } from '../../components/setup/NumberedSteps.tsx';
import { ReconnectModal } from '../../components/setup/ReconnectModal.tsx';
import { SelectRecoveryType, SelectWordCount } from '../../components/setup/recoveryChoices.tsx';
import { useDevice } from '../../hooks/useDevice.ts';
import { useRecovery } from '../../hooks/useRecovery.ts';
import type { RecoveryStatus } from '../../state/RecoveryState.ts';
import { URLS } from '../../tables/URLS.ts';
import { getModelNumber } from '../../utils/device/deviceTraits.ts';

/**
 * The order matters, as a status's position is its place in the progress bar: 'in-progress' is
 * step 4 of 5 for model 1 and step 2 of 3 for model 2. A status that isn't listed gives -1 + 1 =
 * 0.
 */
const RECOVERY_STEPS: Record<1 | 2, RecoveryStatus[]> = {
  1: ['initial', 'select-word-count', 'select-recovery-type', 'in-progress', 'finished'],
  2: ['initial', 'in-progress', 'finished'],
};

/**
 * Explains the check and holds back the start button until the box is ticked and the device isn't
 * locked. What starting means is left to the caller, as it differs by model.
 */
const Introduction = ({
  model,
  onStart,
  onCancel: cancel,
}: {
  /**
   * Becomes part of translation ids, so another model needs its own texts as well as its own list
   * in `RECOVERY_STEPS`.
   */
  model: 1 | 2;
  onStart(): void;
  onCancel(): void;
}) => {
  const { isLocked } = useDevice();
  // Lives only as long as the introduction is shown, so the box has to be ticked again whenever
  // this step is mounted anew.
  const [isUnderstood, setIsUnderstood] = useState(false);
  return (
    <>
      <p className={styles.text}>
        <Translation id={`TR_CHECK_RECOVERY_SEED_DESC_K${model}`} />
      </p>
      <div className={styles.list}>
        <NumberedSteps
          steps={[
            {
              title: <Translation id="TR_SELECT_NUMBER_OF_WORDS" />,
              content: <Translation id={`TR_YOU_EITHER_HAVE_K${model}`} />,
            },
            {
              title: <Translation id="TR_ENTER_ALL_WORDS_IN_CORRECT" />,
              content: (
                <Translation id={model === 1 ? 'TR_ON_YOUR_COMPUTER_ENTER' : 'TR_USING_TOUCHSCREEN'} />
              ),
            },
          ]}
        />
        <CheckItem
          title={<Translation id="TR_DRY_RUN_CHECK_ITEM_TITLE" />}
          description={<Translation id="TR_DRY_RUN_CHECK_ITEM_DESCRIPTION" />}
          link={
            <ExternalLink size="tiny" href={URLS.DRY_RUN_URL}>
              <Translation id="TR_LEARN_MORE" />
            </ExternalLink>
          }
          isChecked={isUnderstood}
          onClick={() => setIsUnderstood(!isUnderstood)}
        />
      </div>
      <div className={styles.buttons}>
        <ButtonCta isDisabled={!isUnderstood || isLocked()} onClick={onStart}>
          <Translation id="TR_START" />
        </ButtonCta>
        <LeaveButton label="TR_CANCEL" onClick={cancel} />
      </div>
    </>
  );
};

/** The seed check: the device compares the words that the user wrote down with its own. */
export const Recovery = ({ modal, closeModalApp: leave }: ForegroundAppProps) => {
  const { device } = useDevice();
  const { status, error, ...actions } = useRecovery();
  // Calls `leave` without arguments, so that nothing a button passes to its handler, such as a
  // click event, reaches it.
  const close = () => leave();
  // Comes before anything that needs the model, and applies at every status: a device that goes
  // away in the middle of a check leads here too. All hooks are above it, so the early return
  // doesn't change their order.
  if (!device?.features) return <ReconnectModal onClose={close} />;

  const model = getModelNumber(device);
  // Compared with undefined because an empty message is a failure too; a plain truth test would
  // report such a check as a success.
  const hasFailed = error !== undefined;
  const renderStep = () => {
    switch (status) {
      // For model 1 starting only moves on to the word count; for model 2 it begins the check at
      // once.
      case 'initial':
        return (
          <Introduction
            model={model}
            onStart={() => (model === 1 ? actions.setStatus('select-word-count') : actions.checkSeed())}
            onCancel={close}
          />
        );
      case 'select-word-count':
        return (
          <>
            <H2>
              <Translation id="TR_SELECT_NUMBER_OF_WORDS" />
            </H2>
            <SelectWordCount
              onSelect={(count) => {
                // The count is stored before the status moves on, because this step and its choice
                // are gone from the screen afterwards.
                actions.setWordsCount(count);
                actions.setStatus('select-recovery-type');
              }}
            />
            <LeaveButton label="TR_CANCEL" onClick={close} />
          </>
        );
      // Last choice before the check on model 1. The type is stored first, so that `checkSeed`
      // starts with both choices in place.
      case 'select-recovery-type':
        return (
          <>
            <H2>
              <Translation id="TR_CHOSE_RECOVERY_TYPE" />
            </H2>
            <SelectRecoveryType
              onSelect={(isAdvanced) => {
                actions.setAdvancedRecovery(isAdvanced);
                // Not awaited: the progress and the outcome come back through `status` and
                // `error`, not through the promise.
                void actions.checkSeed();
              }}
            />
            <LeaveButton label="TR_CANCEL" onClick={close} />
          </>
        );
      // Success and failure share this status, and only `hasFailed` tells them apart in picture,
      // title and text.
      case 'finished':
        return (
          <>
            <Image image={hasFailed ? 'UNI_ERROR' : 'UNI_SUCCESS'} />
            <H2>
              <Translation id={hasFailed ? 'TR_SEED_CHECK_FAIL_TITLE' : 'TR_SEED_CHECK_SUCCESS_TITLE'} />
            </H2>
            <p className={styles.text}>
              {hasFailed ? (
                <Translation id="TR_RECOVERY_ERROR" values={{ error }} />
              ) : (
                <Translation id="TR_SEED_CHECK_SUCCESS_DESC" />
              )}
            </p>
            <LeaveButton onClick={close} />
          </>
        );
      // Covers 'in-progress' and any status without a case of its own. Between two prompts there
      // is no `modal`, so the loader fills the gap.
      default:
        if (!modal) return <Loading noBackground />;
        return (
          <>
            {model === 2 && (
              <p className={styles.text}>
                <Translation id="TR_ALL_THE_WORDS" />
              </p>
            )}
            {modal}
          </>
        );
    }
  };

  // The frame stays the same through all steps and only its body changes, with the bar's length
  // and position taken from the model's list.
  return (
    <AppModal
      heading={<Translation id="TR_CHECK_RECOVERY_SEED" />}
      useFixedHeight
      totalProgressBarSteps={RECOVERY_STEPS[model].length}
      currentProgressBarStep={RECOVERY_STEPS[model].indexOf(status) + 1}
      data-test="@recovery"
    >
      <div className={styles.body}>{renderStep()}</div>
    </AppModal>
  );
};
