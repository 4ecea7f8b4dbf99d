/*
 * Holds the values and rules of the form for signing and verifying, and sends them to the matching
 * action. Changes to the message, the hex format or the chosen address empty the signature while
 * signing, and a result is accepted only if these are still what was sent. The tab and account set
 * the defaults at mount, so a change of either needs a new mount.
 */
import type { MessageId } from '@orvel/content';
import { useController, useForm } from 'react-hook-form';
import { signMessageAction, verifyMessageAction } from '../../actions/signMessage/signMessageActions.ts';
import { useActions } from '../../hooks/useActions.ts';
import type { Account } from '../../state/wallet/Account.ts';
import type { SignAddress } from '../../utils/signMessage/getSignAddresses.ts';
import { checkMessage, type SignedMessage } from '../../utils/signMessage/signedMessage.ts';
import { validateAddress } from '../../utils/validation/validateAddress.ts';

export type SignVerifyTab = 'sign' | 'verify';

interface Values extends SignedMessage {
  /** Of the address that signs. */
  path: string;
  /** The message is hexadecimal data. */
  hex: boolean;
}

const SIGN_VERIFY_DEFAULT_VALUES: Values = { message: '', path: '', address: '', signature: '', hex: false };
const EMPTY: MessageId = 'TR_SELL_VALIDATION_ERROR_EMPTY';

/**
 * Only signing with Ethereum starts with an address, the account's own, as its select is disabled.
 */
const getDefaults = (tab: SignVerifyTab, { networkType, path, descriptor }: Account): Values =>
  tab === 'sign' && networkType === 'ethereum'
    ? { ...SIGN_VERIFY_DEFAULT_VALUES, path, address: descriptor }
    : SIGN_VERIFY_DEFAULT_VALUES;

/** One form for both tabs. On the sign tab, the signature shown always belongs to the fields above it. */
export const useSignVerifyForm = (tab: SignVerifyTab, account: Account) => {
  const actions = useActions({ sign: signMessageAction, verify: verifyMessageAction });
  const form = useForm({ mode: 'onTouched', defaultValues: getDefaults(tab, account) });
  const { control, setValue, getValues } = form;
  const isSigning = tab === 'sign';

  const dropSignature = () => {
    if (isSigning) setValue('signature', '');
  };

  const message = useController({
    control,
    name: 'message',
    rules: { validate: (text, { hex }) => checkMessage(text, hex), onChange: dropSignature },
  });
  const hex = useController({ control, name: 'hex', rules: { onChange: dropSignature } });
  const address = useController({
    control,
    name: 'address',
    rules: {
      required: EMPTY,
      // A failed check turns into the message id that is shown as the error.
      validate: (text) =>
        validateAddress(text, account.symbol) || ('TR_ADD_TOKEN_ADDRESS_NOT_VALID' satisfies MessageId),
    },
  });
  const signature = useController({ control, name: 'signature', rules: { required: !isSigning && EMPTY } });

  // The user may edit the form while the device is asked. The values are therefore read again
  // afterwards, and a signature for "a" is dropped if the message is "ab" by then.
  const sign = async (signed: Values) => {
    const result = await actions.sign(signed.path, signed.message, signed.hex);
    const now = getValues();
    const isUnchanged = now.path === signed.path && now.message === signed.message && now.hex === signed.hex;
    if (result && isUnchanged) setValue('signature', result, { shouldDirty: true });
  };

  return {
    values: form.watch(),
    fields: { message, address, signature },
    isDirty: form.formState.isDirty,
    // In `onTouched` mode a change alone is not checked before the first blur, hence the explicit
    // trigger.
    setMessage(text: string) {
      message.field.onChange(text);
      void form.trigger('message');
    },
    // The rule for the message depends on this switch: "xyz" is fine as text but is not
    // hexadecimal.
    setHex(isOn: boolean) {
      hex.field.onChange(isOn);
      void form.trigger('message');
    },
    chooseAddress(choice?: SignAddress) {
      // `path` has no controller and `address` no `onChange` rule, so the signature has to be
      // dropped by hand.
      setValue('path', choice?.path ?? '');
      address.field.onChange(choice?.address ?? '');
      dropSignature();
    },
    // Wrapped because the button passes its click event, which a bare `reset` would take for new
    // values.
    reset: () => form.reset(),
    submit: form.handleSubmit((values) =>
      isSigning
        ? sign(values)
        : actions.verify(values.address, values.message, values.signature.trim(), values.hex),
    ),
  };
};
