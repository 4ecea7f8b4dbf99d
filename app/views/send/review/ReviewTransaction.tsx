/*
 * Shows the dialog that accompanies a payment from the device's questions to the signed
 * transaction. It reads the transaction, its form and the signed result from the store, derives
 * the rows and the current step from them, and hands these to the pill, the summary and the list.
 * It does not send by itself: it resolves `decision`, and the code that waits for this goes on.
 * Without the broadcast option it offers the signed transaction to copy or to save instead.
 */
import { Button } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useState } from 'react';
import { cancelSignTx } from '../../../actions/send/cancelSignTx.ts';
import { AppModal } from '../../../components/common/AppModal.tsx';
import { ConfirmOnDevicePill } from '../../../components/device/ConfirmOnDevicePill.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useCopyToClipboard } from '../../../hooks/useCopyToClipboard.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import { saveFile } from '../../../services/saveFile.ts';
import type { AppDevice } from '../../../state/AppDevice.ts';
import type { Deferred } from '../../../state/createDeferred.ts';
import {
  countConfirmations,
  getReviewOutputs,
  isWarningOfFee,
} from '../../../utils/send/getReviewOutputs.ts';
import { Detail } from './Detail.tsx';
import { OutputList } from './OutputList.tsx';
import styles from './ReviewTransaction.module.css';
import { Summary } from './Summary.tsx';

const WIDTH = ['95vw', '90vw', '760px', '820px'] as const;

/** Follows the device's questions; once it has signed, there is a `decision` whether to send. */
export const ReviewTransaction = ({ decision }: { device?: AppDevice; decision?: Deferred<boolean> }) => {
  const actions = useActions({ cancelSignTx });
  const copy = useCopyToClipboard();
  const [detailsOpen, setDetailsOpen] = useState(false);
  // The device is taken from the store, so the dialog renders again, with a newly counted step,
  // when the device's state changes there.
  const { device, selected, tx, form, signedTx, isPushing } = useSelector(({ orvel, wallet }) => ({
    device: orvel.device,
    selected: wallet.selectedAccount,
    tx: wallet.send.precomposedTx,
    form: wallet.send.precomposedForm,
    signedTx: wallet.send.signedTx?.tx,
    isPushing: wallet.send.isPushing,
  }));
  // Everything below needs these values, so the dialog is empty while one is missing. The hooks
  // must stay above this line, because React expects the same hooks in every render.
  if (selected.status !== 'loaded' || !device || !tx || !form) return null;

  const { account, network } = selected;
  const outputs = getReviewOutputs(tx, form, account);
  // Steps count from 1. A signed transaction is one step past the last row: with 3 rows that is 4,
  // so no row is active and all of them count as done.
  const activeStep = signedTx ? outputs.length + 1 : countConfirmations(tx, device);
  // Decides which buttons appear: one to send, or two that hand the signed transaction to the
  // user.
  const broadcast = form.options.includes('broadcast');
  const toggleDetails = () => setDetailsOpen(!detailsOpen);
  // Serves both phases. While the device is asking there is no `decision`, so only the action
  // runs. After signing, the decision is also resolved with false, as the code that awaits it
  // would otherwise wait on. During the push the pill gets no `cancel`, since a transaction on its
  // way can't be called back.
  const cancel = () => {
    actions.cancelSignTx();
    decision?.resolve(false);
  };

  // The buttons stay disabled until `signedTx` is there, which is what allows `signedTx!` in their
  // handlers. An empty lock time counts as none, so `isLocked` is false for it.
  return (
    <AppModal
      noPadding
      fixedWidth={WIDTH}
      data-test="@send/review"
      aria-labelledby="review-title"
      header={
        <ConfirmOnDevicePill
          device={device}
          steps={outputs.length}
          activeStep={activeStep}
          successText={<Translation id="TR_CONFIRMED_TX" />}
          animated={!decision}
          onCancel={isPushing ? undefined : cancel}
        />
      }
    >
      <div className={styles.review}>
        <Summary
          {...{ tx, account, network, broadcast, detailsOpen }}
          isLocked={!!form.bitcoinLockTime}
          onDetailsClick={toggleDetails}
        />
        <div className={styles.right}>
          {detailsOpen ? (
            <Detail tx={tx} signedTx={signedTx} onClose={toggleDetails} />
          ) : (
            <OutputList
              tx={tx}
              outputs={outputs}
              activeStep={activeStep}
              warnsOfFee={isWarningOfFee(device)}
              isSigned={!!signedTx}
              symbol={account.symbol}
            />
          )}
          <div className={styles.buttons}>
            {broadcast ? (
              <Button
                data-test="@modal/send"
                isDisabled={!signedTx}
                isLoading={isPushing}
                onClick={() => decision?.resolve(true)}
              >
                <Translation id={tx.prevTxid ? 'TR_REPLACE_TX' : 'SEND_TRANSACTION'} />
              </Button>
            ) : (
              <>
                <Button isDisabled={!signedTx} onClick={() => copy(signedTx!)}>
                  <Translation id="COPY_TRANSACTION_TO_CLIPBOARD" />
                </Button>
                <Button
                  variant="secondary"
                  isDisabled={!signedTx}
                  onClick={() =>
                    saveFile(
                      'signed-transaction.txt',
                      new Blob([signedTx!], { type: 'text/plain;charset=utf-8' }),
                    )
                  }
                >
                  <Translation id="DOWNLOAD_TRANSACTION" />
                </Button>
              </>
            )}
          </div>
        </div>
      </div>
    </AppModal>
  );
};
