import { useTranslation } from '@orvel/content';
import type { AppDevice } from '../../state/AppDevice.ts';

/** The name that a wallet has without a label of its own. */
export const WalletLabeling = ({
  device,
  useDeviceLabel,
}: {
  device: AppDevice;
  useDeviceLabel?: boolean;
}) => {
  const { translationString } = useTranslation();
  const name = device.useEmptyPassphrase
    ? translationString('TR_NO_PASSPHRASE_WALLET')
    : translationString('TR_PASSPHRASE_WALLET', { id: device.walletNumber ?? '' });
  return [useDeviceLabel && device.label, device.state && name].filter(Boolean).join(' ');
};
