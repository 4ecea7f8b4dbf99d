/*
 * Edits transaction data in two linked text areas. A change in one is checked, converted and
 * filled into the other, then reported through onChange and composed. Filling a field in code
 * doesn't run its own onChange, so the two don't chase each other. OpReturn ties the pair to one
 * output; EthereumData ties it to the form's own data fields and lets the amount follow the data.
 */
import { Textarea } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import { checkDataText, checkEthereumHex, checkOpReturnHex } from '../../../utils/send/fieldRules.ts';
import { hexToText, textToHex } from '../../../utils/transaction/outputData.ts';
import { useSendFormContext } from '../SendContext.ts';
import { ExplainedLabel, RemoveButton } from './fieldParts.tsx';
import styles from './Outputs.module.css';
import { type TextField, useTextField } from './useTextField.tsx';

interface Props {
  textField: TextField;
  hexField: TextField;
  checkHex(hex: string): MessageId | undefined;
  label: ReactNode;
  remove: ReactNode;
  /**
   * Told whether the field just changed holds accepted data, after the other one has been filled.
   */
  onChange?(hasData: boolean): void;
}

/** Data as text and as hex, each following the other. The hex is what is signed. */
const DataFields = ({ textField, hexField, checkHex, label, remove, onChange }: Props) => {
  const { fill, composeTransaction } = useSendFormContext();
  const text = useTextField(textField, {
    check: checkDataText,
    onChange: (value, isValid) => {
      // A text that fails its check empties the hex, so data of an earlier text can't stay behind
      // to be signed.
      fill(hexField, isValid ? textToHex(value) : '');
      // Comes after the fill, as the amount's check reads the hex, and before composing, which
      // needs the amount it may set.
      onChange?.(isValid);
      composeTransaction(textField);
    },
  });
  const hex = useTextField(hexField, {
    check: checkHex,
    clean: (digits) => digits.trim(),
    onChange: (value, isValid) => {
      fill(textField, isValid ? hexToText(value) : '');
      onChange?.(isValid);
      composeTransaction(hexField);
    },
  });
  return (
    <div className={styles.pair}>
      <Textarea {...text.props} rows={3} label={label} />
      <span className={styles.between}>=</span>
      <Textarea {...hex.props} rows={3} label={<Translation id="TR_HEX_FORMAT" />} labelRight={remove} />
    </div>
  );
};

export const OpReturn = ({ outputId }: { outputId: number }) => {
  const { removeOutput } = useSendFormContext();
  return (
    <DataFields
      textField={`outputs.${outputId}.dataAscii`}
      hexField={`outputs.${outputId}.dataHex`}
      checkHex={checkOpReturnHex}
      label={<ExplainedLabel label="OP_RETURN" tooltip="OP_RETURN_TOOLTIP" article="op_return" />}
      remove={
        <RemoveButton data-test={`outputs[${outputId}].remove`} onClick={() => removeOutput(outputId)} />
      }
    />
  );
};

export const EthereumData = ({ close }: { close(): void }) => {
  const { form, setAmount } = useSendFormContext();
  // A call may carry no value, and a plain payment may not.
  const followData = (hasData: boolean) => {
    // With data, an empty amount becomes 0. When the data goes, an amount of 0 is emptied again.
    // An amount of 0.5 stays as it is both times.
    const amount = form.getValues('outputs.0.amount');
    // A typed 0.00 keeps its spelling but is set again, so that it is checked anew with the data
    // in place.
    if (hasData && (!amount || Number(amount) === 0)) setAmount(0, amount || '0');
    if (!hasData && amount && Number(amount) === 0) setAmount(0, '');
  };
  return (
    <DataFields
      textField="ethereumDataAscii"
      hexField="ethereumDataHex"
      checkHex={checkEthereumHex}
      label={<ExplainedLabel label="DATA_ETH" tooltip="DATA_ETH_TOOLTIP" />}
      remove={
        <RemoveButton
          data-test="send/close-ethereum-data"
          onClick={() => {
            // Closing changes no text and so runs no onChange; the amount of 0 has to be taken
            // back here.
            followData(false);
            close();
          }}
        />
      }
      onChange={followData}
    />
  );
};
