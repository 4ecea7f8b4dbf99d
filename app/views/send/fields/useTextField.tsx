import type { MessageId, TranslationValues } from '@orvel/content';
import type { ChangeEvent } from 'react';
import { type FieldPathByValue, useController } from 'react-hook-form';
import { InputError } from '../../../components/common/InputError.tsx';
import type { SendFormValues } from '../../../state/wallet/SendState.ts';
import { fieldInputState } from '../../../utils/send/formErrors.ts';
import { useSendFormContext } from '../SendContext.ts';

export type TextField = FieldPathByValue<SendFormValues, string | undefined>;

interface Options {
  check(text: string): MessageId | undefined;
  /** After the field has taken the text. */
  onChange(text: string, isValid: boolean): void;
  /** Removes characters that pasted text may contain, such as spaces. */
  clean?(text: string): string;
  /** Of its messages. */
  values?: TranslationValues;
}

export const getTestId = (name: string) => name.replace(/\.(\d+)/, '[$1]');

/** Binds an input to a field of the send form. It renders for no other field's changes. */
export const useTextField = (name: TextField, { check, onChange, clean, values }: Options) => {
  const { control } = useSendFormContext().form;
  const {
    field,
    fieldState: { error },
  } = useController({ control, name, rules: { validate: (text) => check(text ?? '') } });
  const value = field.value ?? '';
  return {
    error,
    props: {
      value,
      innerRef: field.ref,
      monospace: true,
      'data-test': getTestId(name),
      state: fieldInputState(error, value),
      bottomText: error && <InputError error={error} values={values} />,
      onChange: ({ target }: ChangeEvent<HTMLInputElement | HTMLTextAreaElement>) => {
        const text = clean ? clean(target.value) : target.value;
        field.onChange(text);
        onChange(text, !check(text));
      },
    },
  };
};
