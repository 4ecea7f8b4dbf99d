import type { DeviceReport } from './AppDevice.ts';
import type { UserModalPayload } from './UserModalPayload.ts';

/** Who has opened the one modal. */
export type ModalState =
  | { context: '@modal/context-none' }
  | {
      context: '@modal/context-device';
      device: DeviceReport;
      /** The event's type, the code of a button request or the type of a word request. */
      windowType?: string;
    }
  | { context: '@modal/context-device-confirmation'; windowType: string }
  | { context: '@modal/context-user'; payload: UserModalPayload };
