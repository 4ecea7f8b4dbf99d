/*
 * Asks for the PIN on a matrix and decides from the device's button requests how much to explain.
 * The explanation is shown for a new PIN or after a wrong one, and hidden otherwise.
 */
import { Translation } from '@orvel/content';
import { useContext } from 'react';
import { AppModal, EmbeddedModalContext } from '../../components/common/AppModal.tsx';
import { PinMatrix } from '../../components/device/PinMatrix.tsx';
import type { AppDevice } from '../../state/AppDevice.ts';

export const PinModal = ({ device }: { device: AppDevice }) => {
  const isEmbedded = useContext(EmbeddedModalContext);
  if (!device.features) return null;

  // A wrong PIN counts wherever it stands in the list, while `isNew` goes by the last request
  // alone.
  const invalid = device.buttonRequests.some(({ code }) => code === 'ui-invalid_pin');
  const isNew = device.buttonRequests.at(-1)?.code?.startsWith('PinMatrixRequestType_New');
  return (
    <AppModal
      embeddable
      useFixedWidth={false}
      noHeadingPadding={isEmbedded}
      heading={<Translation id="TR_ENTER_PIN" />}
      description={<Translation id="TR_THE_PIN_LAYOUT_IS_DISPLAYED" />}
      data-test="@modal/pin"
    >
      <PinMatrix device={device} hideExplanation={!isNew && !invalid} invalid={invalid} />
    </AppModal>
  );
};
