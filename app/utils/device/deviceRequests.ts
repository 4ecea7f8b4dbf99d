import type { AppState } from '../../state/AppState.ts';
import type { ModalState } from '../../state/ModalState.ts';

export const isPinRequested = ({ modal }: AppState): boolean =>
  getDeviceWindowType(modal) === 'ui-request_pin';

/** What a device asks of the user right now. */
export const getDeviceWindowType = (modal: ModalState): string | undefined =>
  modal.context === '@modal/context-device' ? modal.windowType : undefined;
