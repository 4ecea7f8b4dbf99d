/*
 * Closes the onboarding with a success screen, from which the user may name the device, change its
 * homescreen or go on to the app. Renaming takes the place of the two option buttons until it
 * reports that it is done. The buttons here are disabled while the device is locked, and when a
 * device prompt is open the surrounding box is told which model to show for it.
 */
import { Button, Dropdown, type DropdownHandle, Input } from '@orvel/components';
import { Translation, useTranslation } from '@orvel/content';
import type { FormEvent } from 'react';
import { useRef, useState } from 'react';
import { applySettings } from '../../../actions/device/applySettings.ts';
import { goto } from '../../../actions/router/goto.ts';
import { ButtonCta } from '../../../components/setup/buttons.tsx';
import { DeviceAnimation } from '../../../components/setup/DeviceAnimation.tsx';
import { HomescreenGallery } from '../../../components/setup/HomescreenGallery.tsx';
import { OnboardingStepBox } from '../../../components/setup/OnboardingStepBox.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useDevice } from '../../../hooks/useDevice.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { AppDevice } from '../../../state/AppDevice.ts';
import { MAX_LENGTH } from '../../../tables/MAX_LENGTH.ts';
import { DEFAULT_DEVICE_LABEL } from '../../../tables/RENDERER_CONSTANTS.ts';
import { getModelNumber } from '../../../utils/device/deviceTraits.ts';
import styles from './FinalStep.module.css';

/**
 * A small form for the device label. It calls `onDone` after a submit has gone through, or at once
 * on Escape, which sends nothing to the device.
 */
const Rename = ({ onDone }: { onDone(): void }) => {
  const { translationString } = useTranslation();
  const { isLocked } = useDevice();
  const actions = useActions({ applySettings });
  // Starts empty instead of with the present label; the default name shows as a placeholder only.
  // An empty label cannot be sent, because the button is disabled for it.
  const [label, setLabel] = useState('');
  // The limit itself is still allowed: with a limit of 16, a label of length 16 passes and one of
  // 17 marks the field and disables the button. `length` counts UTF-16 units, so many emoji count
  // as two or more.
  const isTooLong = label.length > MAX_LENGTH.LABEL;

  const submit = async (event: FormEvent) => {
    // Without this the browser would submit the form itself and reload the page.
    event.preventDefault();
    // The form stays open until the action has finished, because `onDone` removes it from the
    // screen.
    await actions.applySettings({ label });
    onDone();
  };

  return (
    <form className={styles.row} onSubmit={submit} onKeyDown={({ key }) => key === 'Escape' && onDone()}>
      <div className={styles.field}>
        <Input
          autoFocus
          noTopLabel
          noError
          variant="medium"
          aria-label={translationString('TR_DEVICE_SETTINGS_DEVICE_EDIT_LABEL')}
          placeholder={DEFAULT_DEVICE_LABEL}
          state={isTooLong ? 'error' : undefined}
          value={label}
          onChange={({ target }) => setLabel(target.value)}
        />
      </div>
      <Button type="submit" isDisabled={isLocked() || !label || isTooLong}>
        <Translation id="TR_DEVICE_SETTINGS_DEVICE_EDIT_LABEL" />
      </Button>
    </form>
  );
};

/**
 * Opens the gallery as the single entry of a dropdown. The entry has no hover effect or padding,
 * since it holds a whole panel and not a line of text.
 */
const ChangeHomescreen = ({ device, isDisabled }: { device: AppDevice; isDisabled: boolean }) => {
  // Lets the gallery close the menu after a homescreen is confirmed. The handle is null while the
  // dropdown is not mounted, hence the optional call.
  const dropdown = useRef<DropdownHandle>(null);
  const label = (
    <div className={styles.gallery}>
      <HomescreenGallery device={device} onConfirm={() => dropdown.current?.close()} />
    </div>
  );
  return (
    <Dropdown
      ref={dropdown}
      alignMenu="right"
      offset={16}
      isDisabled={isDisabled}
      items={[
        {
          key: 'gallery',
          options: [{ key: 'gallery', label, noHover: true, noPadding: true, callback: () => false }],
        },
      ]}
    >
      <Button variant="tertiary" className={styles.option} icon="DASHBOARD" isDisabled={isDisabled}>
        <Translation id="TR_ONBOARDING_FINAL_CHANGE_HOMESCREEN" />
      </Button>
    </Dropdown>
  );
};

export const FinalStep = () => {
  const { device, isLocked } = useDevice();
  const actions = useActions({ goto });
  // True while the modal state belongs to the device. The box then gets the model number,
  // otherwise `false`.
  const isAsking = useSelector(({ modal }) => modal.context === '@modal/context-device');
  const [isRenaming, setIsRenaming] = useState(false);
  // The hooks stand above this return, since React needs them to run in the same order on each
  // render. Below it the device and its features are known to exist.
  if (!device?.features) return null;

  return (
    <OnboardingStepBox confirmOnDevice={isAsking && getModelNumber(device)}>
      <div className={styles.final}>
        <DeviceAnimation type="SUCCESS" device={device} className={styles.film} />
        <div className={styles.texts}>
          <h2 className={styles.heading}>
            <Translation id="TR_FINAL_HEADING" />
          </h2>
          {isRenaming ? (
            <Rename onDone={() => setIsRenaming(false)} />
          ) : (
            <div className={styles.row}>
              <Button
                variant="tertiary"
                className={styles.option}
                icon="SIGN"
                isDisabled={isLocked()}
                onClick={() => setIsRenaming(true)}
              >
                <Translation id="TR_DEVICE_SETTINGS_DEVICE_EDIT_LABEL" />
              </Button>
              <ChangeHomescreen device={device} isDisabled={isLocked()} />
            </div>
          )}
          <ButtonCta
            icon="ARROW_RIGHT_LONG"
            alignIcon="right"
            isDisabled={isLocked()}
            data-test="@onboarding/exit-app-button"
            onClick={() => void actions.goto('orvel-index')}
          >
            <Translation id="TR_GO_TO_ORVEL" />
          </ButtonCta>
        </div>
      </div>
    </OnboardingStepBox>
  );
};
