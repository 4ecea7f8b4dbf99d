/*
 * Lays out signing and verifying as one form whose fields change their role with the tab.
 * `useSignVerifyForm` owns the values, the rules and the submitting; this component shows its
 * `values`, passes input back through its setters or the field handlers, and turns field errors
 * into props. When signing, the address is picked and the signature is output; when verifying,
 * both are typed in.
 */
import { Button, Input, Switch, Textarea } from '@orvel/components';
import { Translation, useTranslation } from '@orvel/content';
import { useId } from 'react';
import type { ControllerFieldState } from 'react-hook-form';
import { WalletLayoutHeader } from '../../components/account/WalletLayoutHeader.tsx';
import {
  WalletLayoutNavigation,
  WalletLayoutNavLink,
} from '../../components/account/WalletLayoutNavigation.tsx';
import { Card } from '../../components/common/Card.tsx';
import { CharacterCount } from '../../components/common/CharacterCount.tsx';
import { InputError } from '../../components/common/InputError.tsx';
import { useCopyToClipboard } from '../../hooks/useCopyToClipboard.ts';
import { useDevice } from '../../hooks/useDevice.ts';
import type { Account } from '../../state/wallet/Account.ts';
import { getNetwork } from '../../utils/network/getNetwork.ts';
import {
  formatSignedMessage,
  MAX_MESSAGE_LENGTH,
  MAX_SIGNATURE_LENGTH,
} from '../../utils/signMessage/signedMessage.ts';
import { SignAddressInput } from './SignAddressInput.tsx';
import styles from './SignVerifyForm.module.css';
import { type SignVerifyTab, useSignVerifyForm } from './useSignVerifyForm.ts';

interface Props {
  account: Account;
  tab: SignVerifyTab;
  /**
   * The caller keeps the tab and keys this form by it, so a change of tab mounts a new form and
   * what was typed is gone.
   */
  setTab(tab: SignVerifyTab): void;
}

/**
 * `as const` keeps the keys literal, so that they fit `setTab`. They also end the test ids of the
 * links.
 */
const TABS = [
  { key: 'sign', title: 'TR_SIGN_MESSAGE' },
  { key: 'verify', title: 'TR_VERIFY_MESSAGE' },
] as const;

/**
 * Props to spread into a field. Without an error the result is undefined, and spreading that adds
 * nothing, so the field keeps its normal look.
 */
const showError = ({ error }: ControllerFieldState) =>
  error && { state: 'error' as const, bottomText: <InputError error={error} /> };

/**
 * `useId` ties the label to the switch with an id that is unique on the page, so a click on the
 * text toggles it too.
 */
const HexSwitch = ({ isOn, onChange }: { isOn: boolean; onChange(isOn: boolean): void }) => {
  const id = useId();
  return (
    <div className={styles.hex}>
      <label htmlFor={id}>
        <Translation id="TR_HEX_FORMAT" />
      </label>
      <Switch id={id} isSmall checked={isOn} onChange={onChange} />
    </div>
  );
};

export const SignVerifyForm = ({ account, tab, setTab }: Props) => {
  // A placeholder has to be a plain string, which the `Translation` element is not.
  const { translationString } = useTranslation();
  const { isLocked } = useDevice();
  const copy = useCopyToClipboard();
  // `form` collects the rest of the hook's result: the setters, `isDirty`, `reset` and `submit`.
  const { values, fields, ...form } = useSignVerifyForm(tab, account);
  const { message, address, signature } = fields;
  const isSigning = tab === 'sign';

  // Copying needs both an address and a signature. A change to the fields above empties the
  // signature, so the copied text cannot pair an old signature with a new message. The message and
  // the hex switch go through the hook's own setters, because each must check the message at once.
  // A typed address is trimmed on its way in, so spaces pasted around it never reach the check.
  // While signing, the signature is read-only and filled by the hook alone, and its character
  // count is left out.
  return (
    <>
      <WalletLayoutHeader title="TR_NAV_SIGN_VERIFY">
        {isSigning && values.address && values.signature && (
          <Button
            variant="tertiary"
            isWhite
            onClick={() => copy(formatSignedMessage(values, getNetwork(account.symbol)?.name))}
          >
            <Translation id="TR_COPY_TO_CLIPBOARD" />
          </Button>
        )}
        {form.isDirty && (
          <Button variant="tertiary" isWhite onClick={form.reset}>
            <Translation id="TR_CLEAR_ALL" />
          </Button>
        )}
      </WalletLayoutHeader>
      <Card noPadding>
        <WalletLayoutNavigation>
          {TABS.map(({ key, title }) => (
            <WalletLayoutNavLink
              key={key}
              title={title}
              active={key === tab}
              data-test={`@sign-verify/navigation/${key}`}
              onClick={() => setTab(key)}
            />
          ))}
        </WalletLayoutNavigation>
        <form className={styles.form} onSubmit={(event) => void form.submit(event)}>
          <Textarea
            label={<Translation id="TR_MESSAGE" />}
            labelRight={<HexSwitch isOn={values.hex} onChange={form.setHex} />}
            rows={4}
            data-test="@sign-verify/message"
            innerRef={message.field.ref}
            value={values.message}
            onChange={({ target }) => form.setMessage(target.value)}
            {...showError(message.fieldState)}
          >
            <CharacterCount current={values.message.length} max={MAX_MESSAGE_LENGTH} />
          </Textarea>
          {isSigning ? (
            <SignAddressInput
              account={account}
              path={values.path}
              onChange={form.chooseAddress}
              onBlur={address.field.onBlur}
              {...showError(address.fieldState)}
            />
          ) : (
            <Input
              label={<Translation id="TR_ADDRESS" />}
              monospace
              data-test="@sign-verify/select-address"
              innerRef={address.field.ref}
              value={values.address}
              onChange={({ target }) => address.field.onChange(target.value.trim())}
              onBlur={address.field.onBlur}
              {...showError(address.fieldState)}
            />
          )}
          <Textarea
            label={<Translation id="TR_SIGNATURE" />}
            rows={4}
            monospace={!!values.signature}
            maxLength={MAX_SIGNATURE_LENGTH}
            readOnly={isSigning}
            placeholder={isSigning ? translationString('TR_SIGNATURE_AFTER_SIGNING_PLACEHOLDER') : undefined}
            data-test="@sign-verify/signature"
            innerRef={signature.field.ref}
            value={values.signature}
            onChange={signature.field.onChange}
            onBlur={signature.field.onBlur}
            {...showError(signature.fieldState)}
          >
            {!isSigning && <CharacterCount current={values.signature.length} max={MAX_SIGNATURE_LENGTH} />}
          </Textarea>
          <Button
            type="submit"
            className={styles.submit}
            data-test="@sign-verify/submit"
            isDisabled={isLocked()}
          >
            <Translation id={isSigning ? 'TR_SIGN' : 'TR_VERIFY'} />
          </Button>
        </form>
      </Card>
    </>
  );
};
