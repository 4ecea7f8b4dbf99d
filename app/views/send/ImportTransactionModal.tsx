/*
 * Lets the user pick a CSV file of payments and resolves the dialog's decision with the parsed
 * rows. The modal holds the delimiter, which DelimiterForm edits and parseCsv receives; undefined
 * leaves the detection to the parser. ExampleCSV shows the expected layout with the user's own
 * account. A file that can't be parsed leaves the dialog open for another try.
 */
import { Button, Input, Switch } from '@orvel/components';
import { type NestedMessage, Translation, useTranslation } from '@orvel/content';
import { useState } from 'react';
import { AppModal } from '../../components/common/AppModal.tsx';
import { DropZone } from '../../components/common/DropZone.tsx';
import { Expand } from '../../components/common/Expand.tsx';
import type { DialogProps } from '../../components/Screens.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import { CSV_COLUMNS, parseCsv } from '../../utils/send/parseCsv.ts';
import styles from './dialogs.module.css';

const ExampleCSV = () => {
  const account = useSelector(({ wallet }) => wallet.selectedAccount.account);
  const [isOpen, setIsOpen] = useState(false);
  if (!account) return null;
  // Falls back to the descriptor where there is no unused address at that index. With a single
  // unused one, the first row shows it and the second shows the descriptor.
  const address = (index: number) => account.addresses?.unused[index]?.address ?? account.descriptor;
  return (
    <div>
      <Button
        variant="tertiary"
        alignIcon="right"
        icon={isOpen ? 'ARROW_UP' : 'ARROW_DOWN'}
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
      >
        <Translation id={isOpen ? 'TR_IMPORT_CSV_MODAL_HIDE_EXAMPLE' : 'TR_IMPORT_CSV_MODAL_SHOW_EXAMPLE'} />
      </Button>
      <Expand isOpen={isOpen}>
        <pre className={styles.example}>
          {`address,amount,currency\n${address(0)},0.31337,${account.symbol.toUpperCase()}\n${address(1)},0.1,USD`}
        </pre>
      </Expand>
    </div>
  );
};

/** @param value absent while the delimiter is detected */
const DelimiterForm = ({ value, onChange }: { value?: string; onChange(delimiter?: string): void }) => {
  const { translationString } = useTranslation();
  // Compares with undefined because an empty string is a custom delimiter too: the switch sets it,
  // and emptying the input must not turn the detection back on.
  const isCustom = value !== undefined;
  return (
    <div className={styles.delimiter}>
      <Switch
        checked={!isCustom}
        aria-label={translationString('TR_IMPORT_CSV_MODAL_DELIMITER_DEFAULT')}
        onChange={(isDetected) => onChange(isDetected ? undefined : '')}
      />
      <Translation
        id={isCustom ? 'TR_IMPORT_CSV_MODAL_DELIMITER_CUSTOM' : 'TR_IMPORT_CSV_MODAL_DELIMITER_DEFAULT'}
      />
      {isCustom && (
        <Input
          autoFocus
          monospace
          noTopLabel
          noError
          variant="small"
          width={120}
          aria-label={translationString('TR_IMPORT_CSV_MODAL_DELIMITER_CUSTOM')}
          value={value}
          onChange={({ target }) => onChange(target.value)}
        />
      )}
    </div>
  );
};

export const ImportTransactionModal = ({ decision, onCancel }: DialogProps<'import-transaction'>) => {
  // Starts undefined, so the delimiter is detected until the user flips the switch.
  const [delimiter, setDelimiter] = useState<string>();
  // Uses the delimiter set at the moment the file is selected. Changing it later doesn't parse
  // that file again; the user has to select it once more.
  const read = async (file: File, setError: (error: NestedMessage) => void) => {
    try {
      decision.resolve(parseCsv(await file.text(), CSV_COLUMNS, delimiter));
      // Closing comes after the rows are handed over, because onCancel is also the way to leave
      // without a result.
      onCancel();
    } catch (error) {
      // Failures of reading and of parsing both end here, and the drop zone shows the message.
      setError({ id: 'TR_DROPZONE_ERROR', values: { error: (error as Error).message } });
    }
  };
  return (
    <AppModal cancelable onCancel={onCancel} heading={<Translation id="TR_IMPORT_CSV_MODAL_TITLE" />}>
      <div className={styles.import}>
        <ExampleCSV />
        <DropZone accept=".csv,.txt,text/csv" icon="CSV" onSelect={read} />
        <DelimiterForm value={delimiter} onChange={setDelimiter} />
      </div>
    </AppModal>
  );
};
