/*
 * Maps two firmware app names to screens whose modules load by dynamic import.
 */
import { lazyScreen, type Screens } from '../../components/Screens.ts';

export const firmware = {
  apps: {
    firmware: lazyScreen(() => import('./Firmware.tsx'), 'Firmware'),
    'firmware-custom': lazyScreen(() => import('./FirmwareCustom.tsx'), 'FirmwareCustom'),
  },
} satisfies Screens;
