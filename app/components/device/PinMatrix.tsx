/*
 * Shows the PIN entry with an explanation beside it, and decides when the entry is busy. A PIN
 * goes from PinInput to the onPinSubmit action, and the request that it answered is remembered.
 * The entry stays busy until the device sends another PIN request.
 */
import { Translation } from '@orvel/content';
import { useState } from 'react';
import { onPinSubmit } from '../../actions/modal/modalActions.ts';
import { useActions } from '../../hooks/useActions.ts';
import type { AppDevice, ButtonRequest } from '../../state/AppDevice.ts';
import { URLS } from '../../tables/URLS.ts';
import { ExternalLink } from '../common/TorAwareLink.tsx';
import { DeviceMatrixExplanation, type MatrixExplanationItem } from './DeviceMatrixExplanation.tsx';
import styles from './matrix.module.css';
import { PinInput } from './PinInput.tsx';

/**
 * Takes the place of MATRIX as the first item when the last PIN was wrong; the hints follow in
 * both cases.
 */
const INVALID: MatrixExplanationItem = {
  key: 'invalid',
  title: <Translation id="TR_WRONG_PIN_ENTERED" />,
  icon: 'WARNING_ACTIVE',
  iconSize: 40,
  iconColor: 'var(--TYPE_RED)',
};

const MATRIX: MatrixExplanationItem = {
  key: 'matrix',
  title: <Translation id="TR_PIN_MATRIX_DISPLAYED_ON_BRENIK" />,
  deviceImage: 1,
};

const HINTS: MatrixExplanationItem[] = [
  {
    key: 'maxlength',
    title: <Translation id="TR_MAXIMUM_LENGTH_IS_9_DIGITS" />,
    icon: 'ASTERISK',
    iconSize: 20,
  },
  {
    key: 'pin',
    title: (
      <ExternalLink variant="underline" href={URLS.PIN_MANUAL_URL}>
        <Translation id="TR_HOW_PIN_WORKS" />
      </ExternalLink>
    ),
    icon: 'PIN',
  },
];

/** Not every firmware tells which PIN it wants. */
const isPinRequest = ({ code }: ButtonRequest) =>
  code === 'ui-request_pin' || !!code?.startsWith('PinMatrixRequestType');

interface Props {
  device: AppDevice;
  hideExplanation?: boolean;
  /** A wrong PIN was entered before. */
  invalid?: boolean;
}

/** Answers the device's requests for a PIN. */
export const PinMatrix = ({ device, hideExplanation, invalid }: Props) => {
  const actions = useActions({ onPinSubmit });
  const [answered, setAnswered] = useState<{ request?: ButtonRequest }>();
  if (!device.features) return null;

  // The last match is the newest request, as older ones may still be in the list. It is later
  // compared by identity, so a repeated request with the same code counts as new if it is a new
  // object.
  const request = device.buttonRequests.findLast(isPinRequest);
  return (
    <div className={styles.matrix} data-test="@pin">
      {!hideExplanation && <DeviceMatrixExplanation items={[invalid ? INVALID : MATRIX, ...HINTS]} />}
      <PinInput
        isSubmitting={!!answered && (!request || request === answered.request)}
        onPinSubmit={(pin) => {
          actions.onPinSubmit(pin);
          // The request is wrapped in an object, so that an answer given without any known request
          // still differs from no answer at all.
          setAnswered({ request });
        }}
      />
    </div>
  );
};
