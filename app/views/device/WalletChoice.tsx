/*
 * Lets the user open the standard wallet or a hidden one. Both cards end in the same `onSubmit`:
 * the standard card sends an empty passphrase, the other one what `PassphraseForm` collects. The
 * form begins folded to its bare field and opens its buttons once an input in the card has the
 * focus. No consent is asked for here, as `authConfirmation` isn't among the props passed on.
 */
import { cx, Icon, Tooltip } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useState } from 'react';
import { AppModal } from '../../components/common/AppModal.tsx';
import { OpenGuideFromTooltip } from '../../components/guide/OpenGuideFromTooltip.tsx';
import { PassphraseForm, type PassphraseFormProps } from './PassphraseForm.tsx';
import styles from './WalletChoice.module.css';

/** A card for the standard wallet and one for a hidden wallet. */
export const WalletChoice = (form: Pick<PassphraseFormProps, 'onSubmit' | 'offerPassphraseOnDevice'>) => {
  // Set once and not taken back, so the buttons stay when the focus moves from the field to one of
  // them.
  const [isTouched, setIsTouched] = useState(false);
  // A click on the hidden card focuses its first `input`, which has to be the passphrase field;
  // that focus in turn unfolds the form. Focus on a button doesn't. Enter on the standard card
  // counts once, because the key listener in `PassphraseForm` skips buttons.
  return (
    <AppModal size="small" heading={<Translation id="TR_SELECT_WALLET_TO_ACCESS" />}>
      <button
        type="button"
        className={cx(styles.card, styles.header, styles.standard)}
        data-test="@passphrase-type/standard"
        onClick={() => form.onSubmit('')}
      >
        <span className={styles.badge}>
          <Icon icon="WALLET" color="var(--TEXT_GREEN)" />
        </span>
        <span className={styles.texts}>
          <span className={styles.title}>
            <Translation id="TR_NO_PASSPHRASE_WALLET" />
          </span>
          <Translation id="TR_STANDARD_WALLET_DESCRIPTION" />
        </span>
        <Icon icon="ARROW_RIGHT" />
      </button>

      <hr className={styles.divider} />

      {/* biome-ignore lint/a11y/useKeyWithClickEvents: the keyboard reaches the field itself */}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: as above */}
      <div
        className={styles.card}
        data-test="@passphrase-type/hidden"
        onClick={({ currentTarget }) => currentTarget.querySelector('input')?.focus()}
        onFocus={({ target }) => target instanceof HTMLInputElement && setIsTouched(true)}
      >
        <div className={styles.header}>
          <span className={styles.badge}>
            <Icon icon="LOCK" />
          </span>
          <div className={styles.texts}>
            <Tooltip
              dashed
              title={<Translation id="TR_WHAT_IS_PASSPHRASE" />}
              content={<Translation id="TR_HIDDEN_WALLET_TOOLTIP" />}
              openGuide={{
                node: <OpenGuideFromTooltip id="/security/passphrase.md" dataTest="@tooltip/openGuide" />,
              }}
            >
              <span className={styles.title}>
                <Translation id="TR_WALLET_SELECTION_HIDDEN_WALLET" />
              </span>
            </Tooltip>
            <Translation id="TR_HIDDEN_WALLET_DESCRIPTION" />
          </div>
        </div>
        <PassphraseForm
          {...form}
          submitLabel="TR_WALLET_SELECTION_ACCESS_HIDDEN_WALLET"
          isFolded={!isTouched}
        />
      </div>
    </AppModal>
  );
};
