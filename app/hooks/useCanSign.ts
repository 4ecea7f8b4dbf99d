import { useFormState, useWatch } from 'react-hook-form';
import type { ComposedLevels } from '../state/wallet/SendState.ts';
import { hasErrors } from '../utils/send/formErrors.ts';
import { useDevice } from './useDevice.ts';
import type { SendForm } from './useFormCompose.ts';

/** The form's payment is complete at its level, and the device is free to sign it. */
export const useCanSign = ({ control }: SendForm, composedLevels?: ComposedLevels): boolean => {
  const { device, isLocked } = useDevice();
  const selectedFee = useWatch({ control, name: 'selectedFee' }) ?? 'normal';
  const { errors } = useFormState({ control });
  return (
    composedLevels?.[selectedFee]?.type === 'final' &&
    !hasErrors(errors) &&
    !isLocked() &&
    !!device?.available
  );
};
