/*
 * Renders the amount of a payment output with its token choice and maximum button, and the fiat
 * field beside it when the coin is sent and has a rate. Typing lifts the maximum, works out the
 * fiat worth and composes, in that order. Choosing a token clears what doesn't fit it, sets the
 * amount again and composes. The form holds the token as a contract address, with null for the
 * coin.
 */
import { Button, Icon, Input, Select } from '@orvel/components';
import { Translation, useTranslation } from '@orvel/content';
import { useWatch } from 'react-hook-form';
import { HiddenPlaceholder } from '../../../components/common/HiddenPlaceholder.tsx';
import { capitalizeSymbol, getTokenSymbol } from '../../../utils/account/tokenSymbol.ts';
import { checkAmount, getAmountLimits } from '../../../utils/send/fieldRules.ts';
import { findAccountToken } from '../../../utils/send/singleOutput.ts';
import { useSendFormContext } from '../SendContext.ts';
import { Fiat } from './Fiat.tsx';
import styles from './Outputs.module.css';
import { useTextField } from './useTextField.tsx';

/**
 * Stands for a token without a symbol and for one the account no longer lists.
 */
const NO_SYMBOL = 'N/A';

const TokenSelect = ({ outputId, contract }: { outputId: number; contract: string | null }) => {
  const { form, account, fill, setAmount, setOption, composeTransaction } = useSendFormContext();
  const { translationString } = useTranslation();
  // The coin's option has an empty value, which choose turns into null for the form.
  const coin = { value: '', label: account.symbol.toUpperCase() };
  const tokens = account.tokens.map((token) => ({
    value: token.address,
    label: capitalizeSymbol(getTokenSymbol(token, account)) || NO_SYMBOL,
  }));
  // The contract is looked up first and the option is then matched by the address as the account's
  // list has it.
  const known = findAccountToken(account.tokens, contract)?.address;
  // A draft's token that the account has lost must not pass for the coin.
  const token =
    contract && (tokens.find(({ value }) => value === known) ?? { value: contract, label: NO_SYMBOL });

  const choose = (value: string) => {
    const { setMaxOutputId, options } = form.getValues();
    const name = `outputs.${outputId}.amount` as const;
    // Taken before the data option is switched off below. An amount is dropped if it belonged to a
    // maximum or went along with Ethereum data, which may have made it 0. A plainly typed 1.5
    // stays. The maximum mark itself is kept, so composing goes on with the new token's maximum.
    const isStale = setMaxOutputId === outputId || options.includes('ethereumData');
    // The token comes first, since the checks of address and amount that follow read it from the
    // form.
    form.setValue(`outputs.${outputId}.token`, value || null);
    // A token can't go to its own contract.
    fill(`outputs.${outputId}.address`, form.getValues(`outputs.${outputId}.address`));
    // The data goes before the amount is set, because the amount's check asks whether there is any
    // hex data.
    setOption('ethereumData', false);
    fill('ethereumDataAscii', '');
    fill('ethereumDataHex', '');
    // Even an unchanged amount is set again: that checks it against the new token's limits and
    // renews the fiat field, which is emptied for a token.
    setAmount(outputId, isStale ? '' : form.getValues(name));
    composeTransaction(name);
  };

  return (
    <Select
      isClean
      isSearchable
      hideTextCursor
      data-test={`outputs[${outputId}].token`}
      aria-label={translationString('SEND_CURRENCY')}
      options={[coin, ...tokens]}
      value={token || coin}
      isDisabled={!tokens.length && !token}
      onChange={(option) => option && option.value !== (contract ?? '') && choose(option.value)}
    />
  );
};

export const Amount = ({ outputId }: { outputId: number }) => {
  const context = useSendFormContext();
  const { form, account, fiatRates, localCurrencyOption, composeTransaction } = context;
  const { control, getValues } = form;
  const name = `outputs.${outputId}.amount` as const;
  const tokenField = `outputs.${outputId}.token` as const;
  const contract = useWatch({ control, name: tokenField, exact: true });
  // The form has one mark for all outputs, so turning on the maximum at another output turns it
  // off here.
  const isMax = useWatch({ control, name: 'setMaxOutputId' }) === outputId;
  // These limits go with the rendered token and fill the label and the messages; the check below
  // fetches its own.
  const { token, decimals, dust, reserve } = getAmountLimits(context, contract);

  const { props, error } = useTextField(name, {
    // From the form: a token that was just chosen is checked before this renders again.
    check: (text) =>
      checkAmount(text, getAmountLimits(context, getValues(tokenField)), !!getValues('ethereumDataHex')),
    // The mark is lifted first, so that composing takes the typed amount and not the maximum. An
    // invalid text passes no amount on, which empties the fiat field instead of leaving an old
    // worth there.
    onChange: (text, isValid) => {
      context.endMax(outputId);
      context.calculateFiat(outputId, isValid ? text : undefined);
      composeTransaction(name);
    },
    values: { decimals, reserve, dust: `${dust} ${account.symbol.toUpperCase()}` },
  });

  return (
    <div className={styles.pair}>
      <Input
        {...props}
        inputMode="decimal"
        label={
          <>
            <Translation id="AMOUNT" />
            {token && (
              <span className={styles.balance}>
                <Translation
                  id="TOKEN_BALANCE"
                  values={{
                    balance: (
                      <HiddenPlaceholder key="balance">{`${token.balance} ${capitalizeSymbol(getTokenSymbol(token, account))}`}</HiddenPlaceholder>
                    ),
                  }}
                />
              </span>
            )}
          </>
        }
        labelAddonIsVisible={isMax}
        labelAddon={
          <Button
            variant="tertiary"
            icon={isMax ? 'CHECK' : 'SEND'}
            data-test={`outputs[${outputId}].setMax`}
            data-only-when-valid={isMax || error ? undefined : ''}
            aria-pressed={isMax}
            onClick={() => context.setMax(outputId, isMax)}
          >
            <Translation id="AMOUNT_SEND_MAX" />
          </Button>
        }
        innerAddon={<TokenSelect outputId={outputId} contract={contract} />}
      />
      {!contract && !!fiatRates?.[localCurrencyOption.value] && (
        <>
          <span className={styles.between}>
            <Icon icon="TRANSFER" size={16} />
          </span>
          <Fiat outputId={outputId} amountError={props.bottomText} />
        </>
      )}
    </div>
  );
};
