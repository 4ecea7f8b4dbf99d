/*
 * Offers a text field and a row of coin buttons that both write to the shared account search, from
 * which the menu takes its accounts. Nothing is kept locally, so the fields show whatever the
 * shared state holds. Text and coin are set independently but cleared together by the field's
 * clear button.
 */
import { CoinLogo, cx, Icon, Input } from '@orvel/components';
import { useTranslation } from '@orvel/content';
import { useAccountSearch } from '../../../hooks/useAccountSearch.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import { getNetworkTitleId } from '../../../utils/network/getNetworkTitleId.ts';
import styles from './AccountSearchBox.module.css';

/** Narrows the accounts menu down by a text and by a coin. */
export const AccountSearchBox = ({ isMobile }: { isMobile?: boolean }) => {
  const { translationString } = useTranslation();
  // The default keeps the input controlled while no search is set.
  const { searchString = '', setSearchString, coinFilter, setCoinFilter } = useAccountSearch();
  // Enabled coins that the device reports as unavailable are left out. Without a device all
  // enabled ones stay.
  const coins = useSelector(({ orvel, wallet }) =>
    wallet.settings.enabledNetworks.filter((symbol) => !orvel.device?.unavailableCapabilities?.[symbol]),
  );

  const clear = () => {
    setSearchString(undefined);
    setCoinFilter(undefined);
  };

  // The coin row needs at least two coins, as one leaves nothing to choose. A click in the gaps
  // between the buttons has the row itself as its target and drops the filter, while a click on a
  // button sets its coin, or drops the filter if that coin was already chosen.
  return (
    <search className={styles.box}>
      <Input
        variant="small"
        noTopLabel
        noError
        borderWidth={1}
        borderRadius={8}
        textIndent={[16, 12]}
        innerAddon={<Icon icon="SEARCH" size={16} />}
        addonAlign="left"
        placeholder={translationString('TR_SEARCH')}
        aria-label={translationString('TR_SEARCH')}
        data-test="@account-menu/search-input"
        value={searchString}
        onChange={({ target }) => setSearchString(target.value)}
        clearButton
        onClear={clear}
      />
      {coins.length > 1 && (
        // biome-ignore lint/a11y: a shortcut for the pointer; the keyboard presses the chosen coin again
        <div
          className={styles.coins}
          onClick={({ target, currentTarget }) => target === currentTarget && setCoinFilter(undefined)}
        >
          {coins.map((symbol) => (
            <button
              key={symbol}
              type="button"
              className={cx(styles.coin, coinFilter && coinFilter !== symbol && styles.dimmed)}
              aria-label={translationString(getNetworkTitleId(symbol))}
              aria-pressed={coinFilter === symbol}
              onClick={() => setCoinFilter(coinFilter === symbol ? undefined : symbol)}
            >
              <CoinLogo symbol={symbol} size={isMobile ? 24 : 16} />
            </button>
          ))}
        </div>
      )}
    </search>
  );
};
