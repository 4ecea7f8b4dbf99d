/*
 * Shows the terms of a swap, lets the user change the slippage and offers the button to pay. A new
 * slippage is first held as wanted, checked, and after a pause passed to onChange; the trade that
 * comes back through the props then supplies the figures. While a wish is pending or invalid the
 * pay button is disabled, so the figures, which are worked out from the trade's own slippage, are
 * what gets signed.
 */
import { Button, cx, Icon, Input, SelectBar } from '@orvel/components';
import { type MessageId, Translation, useTranslation } from '@orvel/content';
import { useEffect, useEffectEvent, useState } from 'react';
import { Monospace } from '../../../components/common/Monospace.tsx';
import type { ExchangeTrade } from '../../../state/wallet/partnerRecords.ts';
import { DEFAULT_SLIPPAGE } from '../../../tables/TRADE_FLOWS.ts';
import { Decimal } from '../../../utils/amount/Decimal.ts';
import { isApproval } from '../../../utils/trade/preparePayment.ts';
import { formatCryptoAmount } from '../../../utils/trade/tradeAmounts.ts';
import { useProvider } from '../frame/partnerInfo.tsx';
import shared from '../trade.module.css';
import { CallData } from './ApprovalStep.tsx';
import { PayButton, SendFrom } from './paying.tsx';
import { Field } from './SelectedOffer.tsx';
import styles from './steps.module.css';
import type { Offers } from './useOffers.ts';

/**
 * Compared as text, so "1" is a preset while "1.0" counts as custom.
 */
const PRESETS = ['0.1', '0.5', '1', '3'];
/**
 * Stands for the input field in the bar and is no slippage itself; it never becomes the wanted
 * value.
 */
const CUSTOM = 'CUSTOM';
const SLIPPAGE_OPTIONS = [
  ...PRESETS.map((value) => ({ value, label: `${value}%` })),
  { value: CUSTOM, label: <Translation id="TR_EXCHANGE_SWAP_SLIPPAGE_CUSTOM" /> },
];
/**
 * Milliseconds without a keystroke before a typed value is requested, so "1.25" doesn't cause a
 * request for "1" on the way.
 */
const TYPING_PAUSE = 500;

interface Props {
  offers: Offers;
  trade: ExchangeTrade;
  /** The offer as the user took it. Its price may have moved since, as an approval takes its time. */
  taken?: ExchangeTrade;
  onChange(changes: ExchangeTrade): Promise<boolean>;
}

/**
 * Accepts plain decimals from 0.01 to 50, both included. "0.5" passes, "0.005" and "51" are out of
 * range, and ".5", "1." and "1,5" are not numbers. The pattern is tested before the text is turned
 * into a Decimal.
 */
const checkSlippage = (text: string): MessageId | undefined => {
  if (!text) return 'TR_EXCHANGE_SWAP_SLIPPAGE_NOT_SET';
  if (!/^\d+(\.\d+)?$/.test(text)) return 'TR_EXCHANGE_SWAP_SLIPPAGE_NOT_NUMBER';
  const percent = new Decimal(text);
  return percent.lt('0.01') || percent.gt(50) ? 'TR_EXCHANGE_SWAP_SLIPPAGE_NOT_IN_RANGE' : undefined;
};

/** The last step of a swap. It is signed only while the partner's transaction is for the slippage that is shown. */
export const SwapStep = ({ offers, trade, taken, onChange }: Props) => {
  const { dexTx, receive, receiveStringAmount: offered = '0', swapSlippage = DEFAULT_SLIPPAGE } = trade;
  const { translationString } = useTranslation();
  const { providerName } = useProvider('exchange', trade.exchange);
  const [isOpen, setIsOpen] = useState(false);
  // Set by picking the custom entry or by typing. It keeps the input in place when the text
  // happens to equal a preset, as "1" does on the way to "1.5".
  const [isCustom, setIsCustom] = useState(false);
  /** What the user asks for, until the partner has answered or failed to. */
  const [wanted, setWanted] = useState<string>();
  // An empty input is a wish too: only undefined falls back to the trade's value, so '' is shown
  // and reported as not set.
  const text = wanted ?? swapSlippage;
  const error = checkSlippage(text);
  const showsInput = isCustom || !PRESETS.includes(text);

  // As an effect event it sees the current trade and onChange when the timer fires, without either
  // of them restarting the timer.
  const request = useEffectEvent(async (slippage: string) => {
    // Returning to the value the trade already has needs no request and just clears the wish.
    if (slippage !== swapSlippage) await onChange({ swapSlippage: slippage, approvalType: undefined });
    // Clears the wish only if it is still the one that was asked for. If "2" was typed while "1.5"
    // was under way, "2" stays and is requested next. When onChange resolves to false the wish
    // goes as well, and the text returns to the trade's slippage.
    setWanted((newest) => (newest === slippage ? undefined : newest));
  });
  const canRequest = !error && !offers.callInProgress;
  // The cleanup stops the earlier timer at each change, so only the last value is sent. A wish
  // made during another call waits: canRequest is a dependency, so the effect runs again when the
  // call ends. Presets go out without the typing pause.
  useEffect(() => {
    if (wanted === undefined || !canRequest) return;
    const timer = setTimeout(request, isCustom ? TYPING_PAUSE : 0, wanted);
    return () => clearTimeout(timer);
  }, [wanted, canRequest, isCustom]);

  // With 200 offered and a slippage of 0.5, the loss is 200 × 0.5 / 100 = 1 and the least amount
  // is 199.
  const loss = new Decimal(offered).times(swapSlippage).div(100);
  const least = new Decimal(offered).minus(loss);
  const format = (amount: string) => `${formatCryptoAmount(amount, offered)} ${receive}`;
  const { receiveStringAmount: agreed = '0' } = taken ?? {};
  // True when the present offer lies below what the slippage would have allowed on the offer as
  // taken. With 200 agreed and a slippage of 1 the limit is 198: an offer of 197 warns, one of 199
  // doesn't. Without a taken offer the limit is 0 and there is no warning.
  const hasFallen = new Decimal(agreed).times(new Decimal(100).minus(swapSlippage)).div(100).gt(offered);

  return (
    <>
      <SendFrom type="exchange" offers={offers} />
      <Field label={<Translation id="TR_EXCHANGE_SWAP_SEND_TO" values={{ provider: providerName }} />}>
        <Monospace>{dexTx?.to}</Monospace>
      </Field>
      <Field
        label="TR_EXCHANGE_SWAP_SLIPPAGE_TOLERANCE"
        tooltip="TR_EXCHANGE_SWAP_SLIPPAGE_INFO"
        action={
          <Button
            variant="tertiary"
            icon={isOpen ? 'ARROW_UP' : 'ARROW_DOWN'}
            alignIcon="right"
            data-test="@trade/slippage"
            aria-expanded={isOpen}
            onClick={() => setIsOpen(!isOpen)}
          >
            {`${swapSlippage}%`}
          </Button>
        }
      >
        {isOpen && (
          <SelectBar
            aria-label={translationString('TR_EXCHANGE_SWAP_SLIPPAGE')}
            options={SLIPPAGE_OPTIONS}
            selectedOption={showsInput ? CUSTOM : text}
            onChange={(value) => {
              // Picking the custom entry opens the input with the present value and requests
              // nothing; picking a preset closes it and makes that preset the wish.
              setIsCustom(value === CUSTOM);
              if (value !== CUSTOM) setWanted(value);
            }}
          />
        )}
        {(isOpen || error) && showsInput && (
          <Input
            noTopLabel
            monospace
            variant="small"
            data-test="CustomSlippage"
            aria-label={translationString('TR_EXCHANGE_SWAP_SLIPPAGE')}
            value={text}
            state={error ? 'error' : 'success'}
            noError={!error}
            bottomText={error && <Translation id={error} />}
            onChange={({ target }) => {
              // Needed when the input shows because the trade's slippage is no preset: typing then
              // counts as custom too and gets the pause.
              setIsCustom(true);
              setWanted(target.value);
            }}
          />
        )}
      </Field>
      <Field label="TR_EXCHANGE_SWAP_SLIPPAGE_SUMMARY">
        <div className={cx(styles.box, styles.figures)}>
          <Translation id="TR_EXCHANGE_SWAP_SLIPPAGE_OFFERED" />
          <span>{format(offered)}</span>
          <Translation id="TR_EXCHANGE_SWAP_SLIPPAGE_AMOUNT" />
          <span>-{format(loss.toFixed())}</span>
          <Translation id="TR_EXCHANGE_SWAP_SLIPPAGE_MINIMUM" />
          <span>{format(least.toFixed())}</span>
        </div>
      </Field>
      {hasFallen && (
        <div className={cx(shared.row, styles.box)} role="alert">
          <Icon icon="WARNING" size={20} color="var(--TYPE_ORANGE)" />
          <Translation id="TR_EXCHANGE_SWAP_PRICE_FELL" values={{ amount: format(agreed) }} />
        </div>
      )}
      <CallData label="TR_EXCHANGE_SWAP_DATA" data={dexTx?.data} />
      <PayButton
        type="exchange"
        offers={offers}
        isDisabled={wanted !== undefined || !!error || isApproval(trade)}
      />
    </>
  );
};
