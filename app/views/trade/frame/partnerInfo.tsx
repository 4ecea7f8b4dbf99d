/*
 * Shows the partner's side of a trade: provider names and logos, coin icons and payment methods.
 * Names and the server's base address come from the store, and the pictures share one component
 * that builds their address and hides those that fail to load, so the text next to them has to be
 * enough alone.
 */
import { type MessageId, messageDescriptors, Translation } from '@orvel/content';
import { useState } from 'react';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { TradeType } from '../../../state/wallet/CoinmarketState.ts';
import { selectPartnerServer, selectProvider } from '../../../utils/trade/tradeSelectors.ts';
import shared from '../trade.module.css';
import styles from './partnerInfo.module.css';

/** A picture of the partner's server; one that can't be had leaves no gap. */
const PartnerImage = ({ folder, file, size = 20 }: { folder: string; file: string; size?: number }) => {
  // Encoding keeps the name a single path segment: 'a/b.svg' becomes 'a%2Fb.svg'.
  const src = `${useSelector(selectPartnerServer)}/images/${folder}/${encodeURIComponent(file)}`;
  // Keeps the address that failed rather than a flag, so a new file or server is tried again
  // without a reset.
  const [failed, setFailed] = useState<string>();
  if (failed === src) return null;
  return (
    <img
      src={src}
      alt=""
      width={size}
      height={size}
      className={styles.image}
      onError={() => setFailed(src)}
    />
  );
};

export const PartnerCoinIcon = ({ ticker, size }: { ticker?: string; size?: number }) =>
  ticker && <PartnerImage folder="coins/orvel" file={`${ticker}.svg`} size={size} />;

/**
 * Falls back from the company's name to the raw exchange id, and to a fixed text if that is
 * missing too.
 */
export const useProvider = (type: TradeType, exchange?: string) => {
  const provider = useSelector((state) => selectProvider(state, type, exchange));
  return { provider, providerName: provider?.companyName ?? exchange ?? 'Unknown provider' };
};

export const CoinmarketProviderInfo = ({ type, exchange }: { type: TradeType; exchange?: string }) => {
  const { provider, providerName } = useProvider(type, exchange);
  return (
    <div className={shared.row}>
      {provider?.logo && <PartnerImage folder="exchange" file={provider.logo} />}
      {providerName}
    </div>
  );
};

export const CoinmarketPaymentType = ({ method }: { method?: string }) => {
  if (!method) return <Translation id="TR_PAYMENT_METHOD_UNKOWN" />;
  // A method 'bankTransfer' looks for TR_PAYMENT_METHOD_BANKTRANSFER. The check with 'in'
  // justifies the cast below; a method without a message shows its raw name.
  const id = `TR_PAYMENT_METHOD_${method.toUpperCase()}`;
  return (
    <div className={shared.row}>
      <PartnerImage folder="paymentMethods/orvel" file={`${method}.svg`} />
      {id in messageDescriptors ? <Translation id={id as MessageId} /> : method}
    </div>
  );
};
