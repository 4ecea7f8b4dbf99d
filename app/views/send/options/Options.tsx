/*
 * Shows the fields of the options that are on, then buttons for the options that can still be
 * chosen. The form's `options` list decides both: a button toggles its entry there, and the next
 * render opens the field and drops the button. A switch stays when it is turned on and shows its
 * state instead. Each change of an option made here ends by composing the transaction again.
 */
import { Button, type IconName, Tooltip } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import { memo } from 'react';
import { useWatch } from 'react-hook-form';
import { OnOffSwitcher } from '../../../components/common/OnOffSwitcher.tsx';
import type { SendField } from '../../../hooks/useFormCompose.ts';
import type { SendOption } from '../../../state/wallet/SendState.ts';
import { isRbfAvailable } from '../../../utils/send/formValues.ts';
import { EthereumData } from '../fields/DataFields.tsx';
import { guideLink } from '../fields/fieldParts.tsx';
import { useSendFormContext } from '../SendContext.ts';
import { DestinationTag } from './DestinationTag.tsx';
import { Locktime } from './Locktime.tsx';
import styles from './Options.module.css';

interface OptionButton {
  icon: IconName;
  label: MessageId;
  tooltip: MessageId;
  article?: string;
  /** Says whether it is on; the others open a field. */
  isSwitch?: true;
  dataTest?: string;
}

/**
 * The order of the keys is the order of the buttons, as the component walks over `Object.keys`.
 * The `Record` type demands an entry for each option.
 */
const BUTTONS: Record<SendOption, OptionButton> = {
  bitcoinLockTime: {
    icon: 'CALENDAR',
    label: 'LOCKTIME_ADD',
    tooltip: 'LOCKTIME_ADD_TOOLTIP',
    article: 'locktime',
  },
  bitcoinRBF: {
    icon: 'RBF',
    label: 'RBF',
    tooltip: 'RBF_TOOLTIP',
    article: 'rbf-replace-by-fee',
    isSwitch: true,
  },
  ethereumData: {
    icon: 'DATA',
    label: 'DATA_ETH_ADD',
    tooltip: 'DATA_ETH_ADD_TOOLTIP',
    dataTest: 'send/open-ethereum-data',
  },
  rippleDestinationTag: { icon: 'DATA', label: 'DESTINATION_TAG', tooltip: 'DESTINATION_TAG_TOOLTIP' },
  broadcast: {
    icon: 'BROADCAST',
    label: 'BROADCAST',
    tooltip: 'BROADCAST_TOOLTIP',
    isSwitch: true,
    dataTest: 'send/broadcast',
  },
};

/** The options of the account's kind of network, and the fields that they open. */
export const Options = memo(() => {
  const { form, network, fill, setOption, toggleOption, addOutput, composeTransaction } =
    useSendFormContext();
  // Watches these two values alone, so typing an address or an amount causes no render through
  // this hook.
  const [options, token] = useWatch({ control: form.control, name: ['options', 'outputs.0.token'] });
  const isOn = (option: SendOption) => options.includes(option);
  const { networkType } = network;
  // While a lock time is open, its own field carries the RBF switch, so neither of the two buttons
  // is offered.
  const isPlainBitcoin = networkType === 'bitcoin' && !isOn('bitcoinLockTime');
  // Chooses the buttons by the kind of network and by what is open already. Data is not offered
  // once the first output has a token, because a token transfer on Ethereum uses the transaction's
  // data for itself.
  const isOffered: Record<SendOption, boolean> = {
    bitcoinLockTime: isPlainBitcoin,
    bitcoinRBF: isPlainBitcoin && isRbfAvailable(network),
    ethereumData: networkType === 'ethereum' && !isOn('ethereumData') && !token,
    rippleDestinationTag: networkType === 'ripple' && !isOn('rippleDestinationTag'),
    broadcast: true,
  };

  // Empties the fields before it composes, so that the text of a closed field does not stay in the
  // transaction. An option with several fields must name them all, as Ethereum data does with its
  // ASCII and hex forms.
  const close = (option: SendOption, ...fields: SendField[]) => {
    for (const field of fields) fill(field, '');
    setOption(option, false);
    composeTransaction();
  };
  // A valid lock time turned both options off, so they are turned on here, not restored to what
  // they were before. This comes first because `close` composes the transaction.
  const closeLocktime = () => {
    setOption('bitcoinRBF', true);
    setOption('broadcast', true);
    close('bitcoinLockTime', 'bitcoinLockTime');
  };

  return (
    <div className={styles.options}>
      {isOn('bitcoinLockTime') && <Locktime hasRbf={isOn('bitcoinRBF')} close={closeLocktime} />}
      {isOn('ethereumData') && (
        <EthereumData close={() => close('ethereumData', 'ethereumDataAscii', 'ethereumDataHex')} />
      )}
      {isOn('rippleDestinationTag') && (
        <DestinationTag close={() => close('rippleDestinationTag', 'rippleDestinationTag')} />
      )}
      <div className={styles.buttons}>
        {(Object.keys(BUTTONS) as SendOption[])
          .filter((option) => isOffered[option])
          .map((option) => {
            const { icon, label, tooltip, article, isSwitch, dataTest } = BUTTONS[option];
            return (
              <Tooltip
                key={option}
                content={<Translation id={tooltip} />}
                openGuide={guideLink(article)}
                cursor="pointer"
              >
                <Button
                  variant="tertiary"
                  icon={icon}
                  data-test={dataTest}
                  onClick={() => {
                    toggleOption(option);
                    composeTransaction();
                  }}
                >
                  <Translation id={label} />
                  {isSwitch && <OnOffSwitcher isOn={isOn(option)} />}
                </Button>
              </Tooltip>
            );
          })}
        {networkType === 'bitcoin' && (
          <Button
            variant="tertiary"
            icon="PLUS"
            className={styles.add}
            data-test="add-output"
            onClick={addOutput}
          >
            <Translation id="RECIPIENT_ADD" />
          </Button>
        )}
      </div>
    </div>
  );
});
