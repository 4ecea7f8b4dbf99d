/*
 * Renders the tokens of an account as a list, each with its name, balance, fiat value and a link
 * to the block explorer. The component keeps no state: the account supplies the rows, and the
 * network decides whether fiat values appear and where the links lead.
 */
import { Icon } from '@orvel/components';
import { useTranslation } from '@orvel/content';
import { Card } from '../../components/common/Card.tsx';
import { FiatValue } from '../../components/common/FiatValue.tsx';
import { FormattedCryptoAmount } from '../../components/common/FormattedCryptoAmount.tsx';
import { TorAwareLink } from '../../components/common/TorAwareLink.tsx';
import type { Account } from '../../state/wallet/Account.ts';
import type { NetworkEntry } from '../../tables/NETWORKS.ts';
import { capitalizeSymbol, getTokenSymbol } from '../../utils/account/tokenSymbol.ts';
import styles from './TokenList.module.css';

/**
 * Only the symbol and the tokens of the account are needed, so a caller may pass a smaller object.
 * The network should be the one the account's symbol belongs to, since the explorer link is built
 * from it.
 */
interface Props {
  account: Pick<Account, 'symbol' | 'tokens'>;
  network: NetworkEntry;
}

export const TokenList = ({ account, network }: Props) => {
  // Fetched once above the loop, because a hook may not be called inside the map callback, where
  // the number of calls would change with the tokens. It has to be a plain string for aria-label:
  // the link holds nothing but an icon.
  const openInExplorer = useTranslation().translationString('TR_OPEN_IN_BLOCK_EXPLORER');
  return (
    <Card noVerticalPadding className={styles.card}>
      <ul className={styles.list}>
        {account.tokens.map((token) => {
          // The address is also the React key, so it must be unique within the account's tokens.
          // The title uses getTokenSymbol, which gets the account too, while the amounts below use
          // the token's own symbol.
          const { address, symbol, name, balance } = token;
          // A token without a balance keeps its spans but leaves them empty. The fiat value needs
          // a symbol as well, and on a testnet its span is left out altogether. The link joins the
          // explorer's account prefix and the token's address with nothing between them, so the
          // prefix must already end in any separator it needs.
          return (
            <li key={address} className={styles.token} data-reveal-on-focus>
              <span className={styles.title}>
                {capitalizeSymbol(getTokenSymbol(token, account))}
                <span className={styles.name}> - {name}</span>
              </span>
              <span className={styles.balance}>
                {balance && <FormattedCryptoAmount value={balance} symbol={symbol} />}
              </span>
              {!network.testnet && (
                <span className={styles.fiat}>
                  {balance && symbol && (
                    <FiatValue
                      amount={balance}
                      symbol={symbol}
                      tokenAddress={address}
                      mainNetworkSymbol={account.symbol}
                    />
                  )}
                </span>
              )}
              <TorAwareLink
                href={network.explorer.account + address}
                aria-label={openInExplorer}
                className={styles.link}
              >
                <Icon icon="EXTERNAL_LINK" size={16} />
              </TorAwareLink>
            </li>
          );
        })}
      </ul>
    </Card>
  );
};
