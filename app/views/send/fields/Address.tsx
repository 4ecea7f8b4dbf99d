/*
 * Renders the address field of one payment output, which can be filled by typing, by a scanned
 * code or by the conversion offered in a message. useTextField ties it to the form and runs
 * checkAddress. Each of the three ways ends in composing under the name of this output's amount,
 * so an error from composing shows there and not at the address.
 */
import { Button, Input } from '@orvel/components';
import { Translation } from '@orvel/content';
import { openQrModal } from '../../../actions/send/sendFormActions.ts';
import { LearnMoreLink } from '../../../components/common/LearnMoreLink.tsx';
import { AddressLabeling } from '../../../components/labeling/AddressLabeling.tsx';
import { FixButton } from '../../../components/send/FixButton.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import { checkAddress } from '../../../utils/send/fieldRules.ts';
import { toChecksumAddress } from '../../../utils/validation/ethereumAddress.ts';
import { useSendFormContext } from '../SendContext.ts';
import { RemoveButton } from './fieldParts.tsx';
import styles from './Outputs.module.css';
import { useTextField } from './useTextField.tsx';

export const Address = ({ outputId, isAlone }: { outputId: number; isAlone: boolean }) => {
  const { form, account, composeTransaction, fill, fillRequest, removeOutput } = useSendFormContext();
  const actions = useActions({ openQrModal });
  // A missing device, or one that reports nothing about taproot, counts as having it.
  const lacksTaproot = useSelector(({ orvel }) => !!orvel.device?.unavailableCapabilities?.taproot);
  const name = `outputs.${outputId}.address` as const;
  const compose = () => composeTransaction(`outputs.${outputId}.amount`);

  // Gives an Ethereum address its checksum capitals and makes other addresses lower case. Setting
  // a value in code doesn't run the field's onChange, so compose is called by hand.
  const convert = () => {
    const address = form.getValues(name);
    fill(name, account.networkType === 'ethereum' ? toChecksumAddress(address) : address.toLowerCase());
    compose();
  };
  const scan = async () => {
    const request = await actions.openQrModal();
    // Without a request, the fields stay as they are.
    if (request) fillRequest(outputId, request);
  };

  const { props } = useTextField(name, {
    // The token is read from the form at the time of the check, because choosing a token checks
    // the address again before this component has rendered with it.
    check: (text) => checkAddress(text, account, lacksTaproot, form.getValues(`outputs.${outputId}.token`)),
    clean: (text) => text.trim(),
    onChange: compose,
    values: {
      a: (text) => (
        <FixButton key="convert" onClick={convert}>
          {text}
        </FixButton>
      ),
      TR_LEARN_MORE: (
        <LearnMoreLink
          key="more"
          url={account.symbol === 'ltc' ? 'LTC_ADDRESS_INFO_URL' : 'BCH_ADDRESS_INFO_URL'}
        />
      ),
    },
  });

  return (
    <Input
      {...props}
      className={styles.address}
      label={
        <>
          {!isAlone && `${outputId + 1}. `}
          <Translation id="RECIPIENT_ADDRESS" />
        </>
      }
      labelAddonIsVisible
      labelAddon={
        <Button variant="tertiary" icon="QR" onClick={scan}>
          <Translation id="RECIPIENT_SCAN" />
        </Button>
      }
      labelRight={
        !isAlone && (
          <RemoveButton data-test={`outputs[${outputId}].remove`} onClick={() => removeOutput(outputId)} />
        )
      }
      bottomText={props.bottomText ?? <AddressLabeling address={props.value} knownOnly />}
    />
  );
};
