/*
 * Offers the places where labels can be kept and connects the one that is clicked. A connection
 * that succeeds resolves the decision and closes the dialog; one that fails shows the returned
 * text and frees the buttons for another try. While one is being made all buttons are disabled, so
 * there is one sign-in at a time and the ref holds its controller.
 */
import { Button, type IconName } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import { useEffect, useRef, useState } from 'react';
import { connectProvider } from '../../actions/labeling/providerActions.ts';
import { AppModal } from '../../components/common/AppModal.tsx';
import type { DialogProps } from '../../components/Screens.ts';
import { useActions } from '../../hooks/useActions.ts';
import type { MetadataProviderType } from '../../services/labeling/AbstractMetadataProvider.ts';
import { WINDOW_CLOSED } from '../../services/labeling/runOauthFlow.ts';
import type { FeatureName } from '../../tables/FEATURE_FLAG_DEFAULTS.ts';
import { isFeatureEnabled } from '../../utils/env/isFeatureEnabled.ts';
import styles from './MetadataProviderModal.module.css';

/**
 * An entry without a feature is always offered, the others only while their feature is enabled.
 */
const CHOICES: { type: MetadataProviderType; name: MessageId; icon?: IconName; feature?: FeatureName }[] = [
  { type: 'dropbox', name: 'TR_DROPBOX', icon: 'DROPBOX' },
  { type: 'google', name: 'TR_GOOGLE_DRIVE', icon: 'GOOGLE_DRIVE', feature: 'GOOGLE_DRIVE_SYNC' },
  { type: 'fileSystem', name: 'TR_LOCAL_FILE_SYSTEM', feature: 'FILE_SYSTEM_SYNC' },
];

/** Asks where labels are kept, and stays until that place is connected. */
export const MetadataProviderModal = ({ decision, onCancel }: DialogProps<'metadata-provider'>) => {
  const actions = useActions({ connectProvider });
  const [connecting, setConnecting] = useState<MetadataProviderType>();
  const [error, setError] = useState<string>();
  const signIn = useRef<AbortController>(null);
  // The cleanup runs on unmount and reads the ref only then, so closing the dialog aborts the
  // latest sign-in and not the first.
  useEffect(() => () => signIn.current?.abort(), []);

  const connect = async (type: MetadataProviderType) => {
    // Each try needs a new controller, as an aborted signal stays aborted.
    signIn.current = new AbortController();
    setConnecting(type);
    setError(undefined);
    const result = await actions.connectProvider(type, signIn.current.signal);
    // Compared with true itself, because a failure is a text and would be truthy as well.
    if (result === true) {
      // The answer is given before the dialog is told to close.
      decision.resolve(true);
      onCancel();
      return;
    }
    setConnecting(undefined);
    // Closing the sign-in window is the user's own choice, so it brings the buttons back without
    // an error.
    if (result !== WINDOW_CLOSED) setError(result);
  };

  return (
    <AppModal
      cancelable
      size="small"
      heading={<Translation id="METADATA_MODAL_HEADING" />}
      data-test="@modal/metadata-provider"
      onCancel={onCancel}
    >
      <p className={styles.description}>
        <Translation id="METADATA_MODAL_DESCRIPTION" />
      </p>
      <div className={styles.choices}>
        {CHOICES.filter(({ feature }) => !feature || isFeatureEnabled(feature)).map(
          ({ type, name, icon }) => (
            <Button
              key={type}
              variant="tertiary"
              icon={icon}
              size={20}
              isDisabled={!!connecting}
              isLoading={connecting === type}
              onClick={() => void connect(type)}
            >
              <Translation id={name} />
            </Button>
          ),
        )}
      </div>
      {error && (
        <p role="alert" className={styles.error}>
          {error}
        </p>
      )}
    </AppModal>
  );
};
