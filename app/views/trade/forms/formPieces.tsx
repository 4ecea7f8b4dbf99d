/*
 * Supplies the building blocks that the trade forms are put together from: amount fields with a
 * unit inside, the frame around two of them, the buttons for parts of a balance and the form
 * element with its footer. Values and errors come in from the form that uses them and changes go
 * out through callbacks; the one state here is TradeForm's busy flag, which covers the time a
 * submission takes.
 */
import { Button, CoinLogo, cx, Icon, Input, Select } from '@orvel/components';
import { type MessageId, type NestedMessage, Translation, useTranslation } from '@orvel/content';
import { BigNumber } from 'bignumber.js';
import type { ReactNode } from 'react';
import type { NetworkSymbol } from '../../../tables/NETWORKS.ts';
import { Decimal } from '../../../utils/amount/Decimal.ts';
import { fieldInputState } from '../../../utils/send/formErrors.ts';
import type { AssetOption } from '../../../utils/trade/tradeAssets.ts';
import shared from '../trade.module.css';
import { useBusy } from '../useBusy.ts';
import styles from './forms.module.css';

interface AmountInputProps {
  /**
   * Also decides behaviour: the fiat field has a searchable unit list and another label for it.
   */
  name: 'fiatInput' | 'cryptoInput';
  value: string;
  error?: NestedMessage;
  onChange(value: string): void;
  /** The currency or the asset, chosen inside the field. */
  unit: string;
  /**
   * May be empty when the unit is fixed, as for the coin of a sale.
   */
  units: AssetOption[];
  onUnitChange?(unit: string): void;
  /** Whose logo stands beside each asset: the coin of the account that holds them. */
  coin?: NetworkSymbol;
}

export const AmountInput = ({
  name,
  value,
  error,
  onChange,
  unit,
  units,
  onUnitChange,
  coin,
}: AmountInputProps) => {
  const { translationString } = useTranslation();
  // The current unit may be missing from the list, for instance "eur" when providers take only
  // "czk". It is then shown as "EUR" all the same.
  const selected = units.find((option) => option.value === unit) ?? {
    value: unit,
    label: unit.toUpperCase(),
  };
  // The unit list is disabled when it has nothing else to offer. For an empty list "every" is
  // true, so it is disabled; a single "czk" beside the current "eur" leaves it enabled, and the
  // user can switch. Picking the current unit again calls nothing.
  return (
    <Input
      noTopLabel
      name={name}
      inputMode="decimal"
      placeholder="0"
      data-test={`@trade/${name}`}
      aria-label={`${translationString('AMOUNT')} (${selected.label})`}
      value={value}
      state={fieldInputState(error, value)}
      bottomText={error && <Translation {...error} />}
      onChange={({ target }) => onChange(target.value)}
      innerAddon={
        <Select
          isClean
          isSearchable={name === 'fiatInput'}
          isDisabled={units.every(({ value: other }) => other === unit)}
          minWidth="44px"
          data-test={`@trade/${name}/unit`}
          aria-label={translationString(name === 'fiatInput' ? 'TR_PRIMARY_FIAT' : 'TR_TRADE_SELECT_COIN')}
          options={units}
          value={selected}
          formatOptionLabel={({ label }) => (
            <span className={shared.row}>
              {coin && <CoinLogo symbol={coin} size={18} />}
              {label}
            </span>
          )}
          onChange={(option) => option && option.value !== unit && onUnitChange?.(option.value)}
        />
      }
    />
  );
};

/** What is given on the left, what is got on the right. */
export const Inputs = ({ from, to }: Record<'from' | 'to', ReactNode>) => (
  <div className={styles.inputs}>
    <div>{from}</div>
    <div className={styles.between}>
      <Icon icon="TRANSFER" size={16} />
    </div>
    <div>{to}</div>
  </div>
);

/** Between two fields that say the same amount. */
export const Connector = ({ hasError, isFilled }: Record<'hasError' | 'isFilled', boolean>) => (
  <div className={cx(styles.connector, hasError ? styles.wrong : isFilled && styles.right)} />
);

interface FractionProps {
  balance: string;
  /**
   * The most decimals that an amount of this coin or token can have.
   */
  decimals: number;
  onAmount(amount: string): void;
  /**
   * Kept apart from onAmount because the fee may have to come out of the whole balance, so the
   * caller must work out the figure.
   */
  onAll(): void;
}

export const CoinMarketFractionButtons = ({ balance, decimals, onAmount, onAll }: FractionProps) => {
  const whole = new Decimal(balance);
  // Rounds to what the coin can express: a third of 1 with 8 decimals is "0.33333333". toFixed
  // avoids exponents, so a tiny part doesn't end up as "1e-8" in the field.
  const getPart = (divisor: number) =>
    whole.div(divisor).decimalPlaces(decimals, BigNumber.ROUND_HALF_UP).toFixed();
  return (
    <div className={styles.fractions}>
      {[4, 3, 2].map((divisor) => (
        <Button
          key={divisor}
          variant="tertiary"
          isDisabled={!whole.gt(0)}
          onClick={() => onAmount(getPart(divisor))}
        >
          {`1/${divisor}`}
        </Button>
      ))}
      <Button variant="tertiary" isDisabled={!whole.gt(0)} onClick={onAll}>
        <Translation id="TR_FRACTION_BUTTONS_ALL" />
      </Button>
    </div>
  );
};

interface FormProps {
  submitLabel: MessageId;
  canSubmit: boolean;
  isComposing?: boolean;
  /**
   * The button shows that it is loading until this promise settles.
   */
  onSubmit(): Promise<void>;
  fees?: ReactNode;
  footer?: ReactNode;
  children: ReactNode;
}

export const TradeForm = ({
  submitLabel,
  canSubmit,
  isComposing,
  onSubmit,
  fees,
  footer,
  children,
}: FormProps) => {
  const [isSubmitting, run] = useBusy();
  // Composing shows on the button only while the form could be submitted; an invalid form has a
  // plain disabled button instead of one that seems to be working.
  return (
    <form
      className={styles.form}
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and load the page again.
        event.preventDefault();
        void run(onSubmit);
      }}
    >
      {children}
      {fees && <div className={styles.fees}>{fees}</div>}
      <div className={styles.footer}>
        {footer}
        <Button
          type="submit"
          data-test="@trade/show-offers"
          isDisabled={!canSubmit}
          isLoading={isSubmitting || (canSubmit && isComposing)}
        >
          <Translation id={submitLabel} />
        </Button>
      </div>
    </form>
  );
};
