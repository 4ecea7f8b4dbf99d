/*
 * Shows an account's extended public key as a QR code and as text, with a button that copies it.
 */
import { Box, Button, cx } from '@orvel/components';
import { Translation } from '@orvel/content';
import { AppModal } from '../../components/common/AppModal.tsx';
import { QrCode } from '../../components/common/QrCode.tsx';
import type { DialogProps } from '../../components/Screens.ts';
import { useCopyToClipboard } from '../../hooks/useCopyToClipboard.ts';
import styles from './address.module.css';

/**
 * Unlike the address dialog, this one has no `confirmed` state: copying is possible at once and
 * the dialog can be cancelled.
 */
export const ConfirmXpub = ({ xpub, accountIndex, symbol, accountLabel, onCancel }: DialogProps<'xpub'>) => {
  const copy = useCopyToClipboard();
  // An account's own label wins; a missing or empty one falls back to network and number.
  // `accountIndex` starts at zero, so index 0 of `btc` is shown as BTC and "#1".
  const heading = accountLabel ? (
    <Translation id="TR_XPUB_MODAL_TITLE_METADATA" values={{ accountLabel }} />
  ) : (
    <Translation
      id="TR_XPUB_MODAL_TITLE"
      values={{ networkName: symbol.toUpperCase(), accountIndex: `#${accountIndex + 1}` }}
    />
  );
  return (
    <AppModal size="small" cancelable onCancel={onCancel} heading={heading}>
      <QrCode value={xpub} className={styles.largeCode} />
      <Box className={cx(styles.text, styles.key)} data-test="@xpub-modal/xpub-field">
        {xpub}
      </Box>
      <Button onClick={() => copy(xpub)}>
        <Translation id="TR_XPUB_MODAL_CLIPBOARD" />
      </Button>
    </AppModal>
  );
};
