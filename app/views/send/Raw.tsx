/*
 * Renders a form of one field that takes a signed transaction as text, checks it at each change by
 * the rules of the network type, and hands it to the push action. The text lives in a form
 * instance of its own, so the values of the ordinary send form are neither read nor changed. One
 * state, computed from the error and the text, drives both the look of the field and whether the
 * button can be pressed.
 */
import { Button, Textarea } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useController, useForm } from 'react-hook-form';
import { pushRawTransaction, sendRaw } from '../../actions/send/sendFormActions.ts';
import { Card } from '../../components/common/Card.tsx';
import { InputError } from '../../components/common/InputError.tsx';
import { useActions } from '../../hooks/useActions.ts';
import type { NetworkEntry } from '../../tables/NETWORKS.ts';
import { checkRawTx } from '../../utils/send/fieldRules.ts';
import { fieldInputState } from '../../utils/send/formErrors.ts';
import { ExplainedLabel, RemoveButton } from './fields/fieldParts.tsx';
import styles from './SendForm.module.css';

/** Broadcasts a transaction that is signed already. */
export const Raw = ({ network }: { network: NetworkEntry }) => {
  const { networkType } = network;
  const actions = useActions({ pushRawTransaction, sendRaw });
  const { control, handleSubmit, reset, formState } = useForm({
    mode: 'onChange',
    defaultValues: { rawTx: '' },
  });
  // The ref is taken out because the text area wants it as innerRef. What remains is spread first,
  // so the trimming onChange below replaces the one in the spread, and blanks around a pasted text
  // never reach the validation.
  const {
    field: { ref, ...field },
    fieldState: { error },
  } = useController({ control, name: 'rawTx', rules: { validate: (text) => checkRawTx(text, networkType) } });
  const state = fieldInputState(error, field.value);
  // The callback runs only when validation passes, and isSubmitting stays true until its promise
  // settles. On ethereum "f86b" goes out as "0xf86b", while a text that has the prefix is left
  // alone.
  const submit = handleSubmit(async ({ rawTx }) => {
    // Ethereum's nodes insist on the prefix.
    const tx = networkType === 'ethereum' && !rawTx.startsWith('0x') ? `0x${rawTx}` : rawTx;
    // A push without a truthy result leaves the text in the field for another try.
    if (await actions.pushRawTransaction(tx, network)) reset();
  });

  return (
    <div className={styles.form}>
      <Card className={styles.card}>
        <Textarea
          {...field}
          onChange={({ target }) => field.onChange(target.value.trim())}
          innerRef={ref}
          data-test="rawTx"
          monospace
          rows={8}
          state={state}
          label={
            <ExplainedLabel
              label="SEND_RAW_TRANSACTION"
              tooltip="SEND_RAW_TRANSACTION_TOOLTIP"
              article="send-raw"
            />
          }
          labelRight={<RemoveButton onClick={() => actions.sendRaw(false)} />}
          bottomText={error && <InputError error={error} />}
        />
      </Card>
      <Button
        className={styles.submit}
        data-test="@send/raw-button"
        isDisabled={state !== 'success'}
        isLoading={formState.isSubmitting}
        onClick={submit}
      >
        <Translation id="SEND_TRANSACTION" />
      </Button>
    </div>
  );
};
