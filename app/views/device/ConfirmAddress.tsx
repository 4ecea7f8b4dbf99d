/*
 * Shows an address as text and as a QR code, to be compared with what the device displays. The
 * props drive the whole dialog: `device.connected` chooses between the pill in the header and a
 * notice at the bottom, and `confirmed` brings the copy button. Nothing is requested from the
 * device here.
 */
import { Box, Button, P } from '@orvel/components';
import { Translation } from '@orvel/content';
import { AppModal } from '../../components/common/AppModal.tsx';
import { Image } from '../../components/common/Image.tsx';
import { QrCode } from '../../components/common/QrCode.tsx';
import { ConfirmOnDevicePill } from '../../components/device/ConfirmOnDevicePill.tsx';
import type { DialogProps } from '../../components/Screens.ts';
import { useCopyToClipboard } from '../../hooks/useCopyToClipboard.ts';
import styles from './address.module.css';

/**
 * Takes over from the header's pill while the device is disconnected. The address stays visible
 * above it, so the dialog doesn't close or lose its content when the cable is pulled.
 */
const DeviceDisconnected = ({ label }: { label: string }) => (
  <div className={styles.disconnected}>
    <div>
      <P weight="bold">
        <Translation id="TR_DEVICE_LABEL_IS_NOT_CONNECTED" values={{ deviceLabel: label }} />
      </P>
      <P size="small">
        <Translation id="TR_PLEASE_CONNECT_YOUR_DEVICE" />
      </P>
    </div>
    <Image image="UNI_ERROR" height={60} />
  </div>
);

/** An address to compare with the device. It can be copied once it is confirmed there. */
export const ConfirmAddress = ({
  device,
  address,
  symbol,
  confirmed,
  cancelable,
  onCancel,
}: DialogProps<'address'>) => {
  // Address and QR code are there before confirmation, since the user needs them for the
  // comparison; only copying by button waits for `confirmed`. The same prop slides the pill down.
  // The pill gets `onCancel` only if the dialog is `cancelable`, so that it offers no way out that
  // the dialog itself denies.
  const copy = useCopyToClipboard();
  return (
    <AppModal
      useFixedWidth={false}
      cancelable={cancelable}
      onCancel={onCancel}
      heading={<Translation id="TR_ADDRESS_MODAL_TITLE" values={{ networkName: symbol.toUpperCase() }} />}
      header={
        device.connected && (
          <ConfirmOnDevicePill
            device={device}
            animation={confirmed ? 'SLIDE_DOWN' : 'SLIDE_UP'}
            onCancel={cancelable ? onCancel : undefined}
          />
        )
      }
    >
      <Box className={styles.box}>
        <QrCode value={address} className={styles.code} />
        <div className={styles.column}>
          <div className={styles.text} data-test="@modal/confirm-address/address-field">
            {address}
          </div>
          {confirmed && (
            <Button
              variant="tertiary"
              icon="COPY"
              data-test="@metadata/copy-address-button"
              onClick={() => copy(address)}
            >
              <Translation id="TR_ADDRESS_MODAL_CLIPBOARD" />
            </Button>
          )}
        </div>
      </Box>
      {!device.connected && <DeviceDisconnected label={device.label} />}
    </AppModal>
  );
};
