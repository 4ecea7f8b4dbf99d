/*
 * Shows the field for the destination tag of an XRP payment and composes the transaction again
 * whenever its text changes.
 */
import { Input } from '@orvel/components';
import { checkDestinationTag } from '../../../utils/send/fieldRules.ts';
import { ExplainedLabel, RemoveButton } from '../fields/fieldParts.tsx';
import { useTextField } from '../fields/useTextField.tsx';
import { useSendFormContext } from '../SendContext.ts';

export const DestinationTag = ({ close }: { close(): void }) => {
  const { composeTransaction } = useSendFormContext();
  const { props } = useTextField('rippleDestinationTag', {
    check: checkDestinationTag,
    // Trimmed before the text is stored and checked, so a pasted " 123 " is kept as "123".
    clean: (text) => text.trim(),
    // Runs for an invalid tag too.
    onChange: () => composeTransaction('rippleDestinationTag'),
  });
  return (
    <Input
      {...props}
      inputMode="numeric"
      label={<ExplainedLabel label="DESTINATION_TAG" tooltip="DESTINATION_TAG_EXPLAINED" />}
      labelRight={<RemoveButton onClick={close} />}
    />
  );
};
