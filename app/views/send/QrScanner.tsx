/*
 * Opens the camera in a dialog and turns a scanned code into a payment request for the selected
 * account's coin. The reader reports loading, errors and texts; this component keeps one state for
 * each and chooses what to show. A valid request resolves the decision and closes the dialog, an
 * unsuitable code shows its problem below the picture, and a camera error replaces the reader.
 */
import { Icon } from '@orvel/components';
import { type MessageId, type NestedMessage, Translation } from '@orvel/content';
import { Suspense, useState } from 'react';
import { AppModal } from '../../components/common/AppModal.tsx';
import { BundleLoader } from '../../components/common/BundleLoader.tsx';
import { ExternalLink } from '../../components/common/TorAwareLink.tsx';
import { type DialogProps, lazyScreen } from '../../components/Screens.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import { URLS } from '../../tables/URLS.ts';
import { parsePaymentRequest } from '../../utils/send/parsePaymentRequest.ts';
import styles from './dialogs.module.css';

/**
 * Loaded on demand, so the QR decoder comes only with the dialog that needs it. Suspense shows the
 * loader meanwhile.
 */
const LazyQrReader = lazyScreen(() => import('./QrReader.tsx'), 'QrReader');

/**
 * Keyed by the error's name. Browsers have used different names for the same cause, so several
 * lead to one message.
 */
const CAMERA_ERRORS: Record<string, MessageId> = {
  NotAllowedError: 'TR_CAMERA_PERMISSION_DENIED',
  PermissionDeniedError: 'TR_CAMERA_PERMISSION_DENIED',
  NotReadableError: 'TR_CAMERA_PERMISSION_DENIED',
  TrackStartError: 'TR_CAMERA_PERMISSION_DENIED',
  NotFoundError: 'TR_CAMERA_NOT_RECOGNIZED',
  DevicesNotFoundError: 'TR_CAMERA_NOT_RECOGNIZED',
};

export const QrScanner = ({ decision, onCancel }: DialogProps<'qr-reader'>) => {
  const [isLoaded, setIsLoaded] = useState(false);
  const [error, setError] = useState<MessageId>();
  const [problem, setProblem] = useState<NestedMessage>();
  const symbol = useSelector(({ wallet }) => wallet.selectedAccount.account?.symbol);
  // Setting the error unmounts the reader, which stops the camera. Nothing clears it, so another
  // try needs the dialog opened again.
  const fail = (cause: Error) => {
    // A name outside the table, such as OverconstrainedError, is logged, since the general message
    // sends the user to the console.
    const known = CAMERA_ERRORS[cause.name];
    if (!known) console.error(cause);
    setError(known ?? 'TR_UNKNOWN_ERROR_SEE_CONSOLE');
  };
  const finish = (text: string) => {
    // Without a selected account there is no coin to read the text for, so the scan is dropped.
    if (!symbol) return;
    const request = parsePaymentRequest(text, symbol);
    // The camera stays on for another code.
    if ('problem' in request) return setProblem(request.problem);
    // The request is handed over before closing, as onCancel alone means leaving without one.
    decision.resolve(request);
    onCancel();
  };

  // The reader is mounted while still hidden, because only a mounted video can ask for the camera
  // and report its first picture. Until then the placeholder asks for permission.
  return (
    <AppModal
      cancelable
      size="small"
      onCancel={onCancel}
      heading={<Translation id="TR_SCAN_QR_CODE" />}
      description={
        <>
          <Translation id="TR_FOR_EASIER_AND_SAFER_INPUT" />{' '}
          <ExternalLink size="small" href={URLS.WIKI_QR_CODE}>
            <Translation id="TR_LEARN_MORE" />
          </ExternalLink>
        </>
      }
    >
      {error ? (
        <div role="alert" className={styles.placeholder}>
          <span className={styles.errorTitle}>
            <Translation id="TR_GENERIC_ERROR_TITLE" />
          </span>
          <Translation id={error} />
        </div>
      ) : (
        <Suspense fallback={<BundleLoader />}>
          {!isLoaded && (
            <div className={styles.placeholder}>
              <Icon icon="QR" size={100} />
              <Translation id="TR_PLEASE_ALLOW_YOUR_CAMERA" />
            </div>
          )}
          <LazyQrReader
            isHidden={!isLoaded}
            onLoad={() => setIsLoaded(true)}
            onError={fail}
            onScan={finish}
          />
          {problem && (
            <p role="alert" className={styles.problem}>
              <Translation {...problem} />
            </p>
          )}
        </Suspense>
      )}
    </AppModal>
  );
};
