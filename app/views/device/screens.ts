/*
 * Maps the device screens to the names they are opened by. Those given to `lazyScreen` are
 * imported only when their function is called; the three dialogs imported at the top load together
 * with this module.
 */
import { lazyScreen, type Screens } from '../../components/Screens.ts';
import { ConfirmAddress } from './ConfirmAddress.tsx';
import { PassphraseDuplicate } from './PassphraseDuplicate.tsx';
import { PinMismatch } from './PinMismatch.tsx';

export const device = {
  apps: { 'switch-device': lazyScreen(() => import('./SwitchDevice.tsx'), 'SwitchDevice') },
  dialogs: {
    address: ConfirmAddress,
    'disconnect-device': lazyScreen(() => import('./DisconnectDevice.tsx'), 'DisconnectDevice'),
    'passphrase-duplicate': PassphraseDuplicate,
    'pin-mismatch': PinMismatch,
    'unverified-address': lazyScreen(() => import('./UnverifiedAddress.tsx'), 'UnverifiedAddress'),
    xpub: lazyScreen(() => import('./ConfirmXpub.tsx'), 'ConfirmXpub'),
  },
} satisfies Screens;
