/*
 * Lets the user type a contract address, looks up the token behind it and adds it to the shown
 * account. The text goes from the form's state into useTokenLookup, which checks it locally and
 * asks the backend only once that check passes. What comes back is one Lookup, from which the form
 * derives the message under the field, the field's state and whether the button works. A submit
 * hands the found tokens to addToken, closes the dialog and then reports the event.
 */
import { Button, Input, Tooltip } from '@orvel/components';
import type { TokenInfo } from '@orvel/connect';
import { type NestedMessage, Translation, useTranslation } from '@orvel/content';
import { type FormEvent, useEffect, useState } from 'react';
import { addToken } from '../../actions/account/accountActions.ts';
import { findToken } from '../../actions/account/findToken.ts';
import { AppModal } from '../../components/common/AppModal.tsx';
import type { DialogProps } from '../../components/Screens.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useAnalytics } from '../../hooks/useAnalytics.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { Account } from '../../state/wallet/Account.ts';
import { selectShownAccount } from '../../utils/account/findAccounts.ts';
import { formatTokens } from '../../utils/account/formatTokens.ts';
import { fieldInputState } from '../../utils/send/formErrors.ts';
import { validateAddress } from '../../utils/validation/validateAddress.ts';
import styles from './AddToken.module.css';

/**
 * An empty field gives no tokens, no error and no isFetching. The button works only while tokens
 * is filled, so an answer with an error or one still awaited can't be submitted.
 */
interface Lookup {
  tokens?: TokenInfo[];
  error?: NestedMessage;
  isFetching?: boolean;
}

/**
 * The format is checked before the duplicates, so a malformed address gets the first message. An
 * empty text passes the format check on purpose: an untouched field shows no error.
 */
const checkContract = (contract: string, { symbol, tokens }: Account): NestedMessage | undefined => {
  if (contract && !validateAddress(contract, symbol)) return { id: 'TR_ADD_TOKEN_ADDRESS_NOT_VALID' };
  // Compared in lower case, because the same address may be written with different capitals: 0xAB
  // and 0xab count as one.
  const isKnown = tokens.some(({ address }) => address.toLowerCase() === contract.toLowerCase());
  return isKnown ? { id: 'TR_ADD_TOKEN_ADDRESS_DUPLICATE' } : undefined;
};

/** The backend may describe an address that is no token: it has no symbol then, and couldn't be listed. */
const checkTokens = (tokens: TokenInfo[]): Lookup =>
  !tokens.length || formatTokens(tokens).length < tokens.length
    ? { error: { id: 'TR_ADD_TOKEN_TOKEN_NOT_VALID' } }
    : { tokens };

/**
 * Combines the local check with the backend's answer for the current text. The stored answer
 * carries the contract it was asked for, so the hook can tell during render whether it still fits.
 */
const useTokenLookup = (account: Account, contract: string): Lookup => {
  const actions = useActions({ findToken });
  const [answer, setAnswer] = useState<Lookup & { contract: string }>();
  const { descriptor, symbol, deviceState } = account;
  const error = checkContract(contract, account);
  // An empty text has no error either, so it needs its own test to keep it from being sent.
  const isWorthAsking = !!contract && !error;

  useEffect(() => {
    if (!isWorthAsking) return;
    // Each run of the effect has its own flag. The cleanup below sets it when an input changes or
    // the form unmounts, so a slow answer to an earlier text can't replace the answer to a later
    // one.
    let isOvertaken = false;
    void actions.findToken({ descriptor, symbol, deviceState }, contract).then((response) => {
      if (isOvertaken) return;
      // A successful response may still end as an error, since checkTokens turns down an empty
      // list or one with an unlistable token. A failed response puts the backend's own error text
      // into the message.
      const lookup: Lookup = response.success
        ? checkTokens(response.payload)
        : { error: { id: 'TR_ADD_TOKEN_TOAST_ERROR', values: { error: response.payload.error } } };
      setAnswer({ ...lookup, contract });
    });
    return () => {
      isOvertaken = true;
    };
  }, [actions, descriptor, symbol, deviceState, contract, isWorthAsking]);

  // Local errors are returned in the same render, without waiting for the effect.
  if (!isWorthAsking) return { error };
  // After a change from A to B the stored answer still says A, so the lookup counts as fetching
  // from the first render with B, before the effect has even run. The tokens of A can therefore
  // not be submitted under B.
  return answer?.contract === contract ? answer : { isFetching: true };
};

const AddTokenForm = ({ account, onAdded }: { account: Account; onAdded(): void }) => {
  const { translationString } = useTranslation();
  const { report } = useAnalytics();
  const actions = useActions({ addToken });
  // The input's onChange trims the text, so an address pasted with spaces around it is checked and
  // looked up without them.
  const [contract, setContract] = useState('');
  const { tokens, error, isFetching } = useTokenLookup(account, contract);

  const submit = (event: FormEvent) => {
    event.preventDefault();
    // Stops a submit without found tokens and narrows the type for the calls below.
    if (!tokens?.length) return;
    actions.addToken(account, tokens);
    onAdded();
    // Only the first found token is named in the report; one without a symbol is reported as an
    // empty text.
    const token = tokens[0]?.symbol?.toLowerCase() ?? '';
    // The position is counted from the account of this render: with 3 tokens in it, addedNth is 4,
    // however many tokens the lookup returned.
    report({
      type: 'add-token',
      payload: { networkSymbol: account.symbol, addedNth: account.tokens.length + 1, token },
    });
  };

  return (
    <form className={styles.form} onSubmit={submit}>
      <Input
        label={
          <Tooltip dashed content={<Translation id="TR_ADD_TOKEN_TOOLTIP" />}>
            <Translation id="TR_ADD_TOKEN_LABEL" />
          </Tooltip>
        }
        placeholder={translationString('TR_ADD_TOKEN_PLACEHOLDER')}
        data-test="@add-token/contract"
        autoFocus
        monospace
        value={contract}
        onChange={({ target }) => setContract(target.value.trim())}
        state={isFetching ? undefined : fieldInputState(error, contract)}
        bottomText={error && <Translation {...error} />}
      />
      <Button type="submit" className={styles.submit} isDisabled={!tokens?.length} isLoading={isFetching}>
        <Translation id="TR_ADD_TOKEN_SUBMIT" />
      </Button>
    </form>
  );
};

/** Lists a token that the account has never held. */
export const AddToken = ({ onCancel }: DialogProps<'add-token'>) => {
  const account = useSelector(selectShownAccount);
  // The form is mounted only with an account, so its hooks and the submit can rely on one.
  if (!account) return null;
  return (
    <AppModal cancelable onCancel={onCancel} size="small" heading={<Translation id="TR_ADD_TOKEN_TITLE" />}>
      <AddTokenForm account={account} onAdded={onCancel} />
    </AppModal>
  );
};
