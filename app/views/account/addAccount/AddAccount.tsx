/*
 * Lets the user pick a coin and then either adds an account of it or switches the coin on. The
 * chosen network is the one piece of state here, and it is shared by the coin lists, the type
 * select and the button. Whether that network is enabled in the wallet settings decides which
 * lists are shown and which button acts. Both buttons close the dialog and then dispatch their
 * action.
 */
import { Button, Icon, Tooltip } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useState } from 'react';
import { addAccount, addNetwork } from '../../../actions/account/addAccount.ts';
import { AppModal } from '../../../components/common/AppModal.tsx';
import type { DialogProps } from '../../../components/Screens.ts';
import { CoinsList } from '../../../components/settings/CoinsList.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import { COIN_NETWORKS, type NetworkEntry, type NetworkSymbol } from '../../../tables/NETWORKS.ts';
import { getNextAccount } from '../../../utils/account/getNextAccount.ts';
import { getNetwork } from '../../../utils/network/getNetwork.ts';
import { AccountTypeSelect } from './AccountTypeSelect.tsx';
import styles from './AddAccount.module.css';
import { MoreCoins } from './MoreCoins.tsx';

type Props = DialogProps<'add-account'>;
type ButtonProps = Props & { network: NetworkEntry };

/**
 * Filtered once when the module loads. Whether a coin is enabled can change at runtime, so that is
 * worked out in the component.
 */
const CANDIDATES = COIN_NETWORKS.filter(({ isHidden }) => !isHidden);

const AddButton = ({ device, network, noRedirect, onCancel }: ButtonProps) => {
  const actions = useActions({ addAccount });
  // Depends on the accounts, the device's state and the network entry, so picking another account
  // type gives another next account. With no result there is no button at all.
  const next = useSelector(({ wallet }) => getNextAccount(wallet.accounts, device.state, network));
  if (!next) return null;

  // A refusal is a message id with two uses: it disables the button and explains why in the
  // tooltip. Without one the tooltip has no content and the button works.
  const { account, refusal } = next;
  const add = () => {
    onCancel();
    actions.addAccount(account, noRedirect);
  };
  return (
    <Tooltip maxWidth={285} content={refusal && <Translation id={refusal} />}>
      <Button icon="PLUS" data-test="@add-account" isDisabled={!!refusal} onClick={add}>
        <Translation id="TR_ADD_ACCOUNT" />
      </Button>
    </Tooltip>
  );
};

/**
 * Passes on only the symbol, as a coin is enabled as a whole and not by account type.
 */
const EnableNetworkButton = ({ network, noRedirect, onCancel }: ButtonProps) => {
  const actions = useActions({ addNetwork });
  const enable = () => {
    onCancel();
    actions.addNetwork(network.symbol, noRedirect);
  };
  return (
    <Button data-test="@add-account/enable-network" onClick={enable}>
      <Translation id="TR_ENABLE_NETWORK_BUTTON" values={{ networkName: network.name }} />
    </Button>
  );
};

/**
 * With onEdit the heading is a real button, so it can be reached by keyboard; without it, plain
 * text that offers no way back.
 */
const SelectCoinHeader = ({ onEdit }: { onEdit?(): void }) =>
  onEdit ? (
    <button type="button" className={styles.heading} onClick={onEdit}>
      <Translation id="TR_SELECT_COIN" />
      <Icon icon="PENCIL" size={14} />
    </button>
  ) : (
    <div className={styles.heading}>
      <Translation id="TR_SELECT_COIN" />
    </div>
  );

/** Adds the next account of a coin, or switches a coin on. A coin that the opener names can't be changed. */
export const AddAccount = (props: Props) => {
  const { device, symbol: fixedSymbol, onCancel } = props;
  const enabledSymbols = useSelector(({ wallet }) => wallet.settings.enabledNetworks);
  // The opener's symbol is read only on the first render; later changes come from setNetwork. Null
  // means that nothing is chosen yet, and then no action button is rendered.
  const [network, setNetwork] = useState(fixedSymbol ? getNetwork(fixedSymbol) : null);

  const isEnabled = ({ symbol }: NetworkEntry) => enabledSymbols.includes(symbol);
  // Set only when the chosen coin is enabled. The coin list then shrinks to that coin and the type
  // select replaces MoreCoins. A chosen but disabled coin leaves this undefined, so both lists
  // stay open for another choice. The shrunken list asks getNetwork for the coin again, because
  // the state may hold the entry of another account type.
  const enabledNetwork = network && isEnabled(network) ? network : undefined;
  const disabled = CANDIDATES.filter((candidate) => !isEnabled(candidate));
  // Given to both coin lists, so a choice in one clears the mark in the other.
  const choice = {
    selectedNetworks: network ? [network.symbol] : [],
    onToggleFn: (symbol: NetworkSymbol) => {
      // A click on the coin already chosen is ignored. Otherwise it would put the coin's default
      // entry back and lose an account type picked in the select.
      if (!fixedSymbol && symbol !== network?.symbol) setNetwork(getNetwork(symbol));
    },
  };

  // For example, with only btc enabled, choosing btc gives AddButton and choosing ltc gives
  // EnableNetworkButton. Both take the same props, so one JSX element can render either.
  const Action = enabledNetwork ? AddButton : EnableNetworkButton;
  return (
    <AppModal
      cancelable
      onCancel={onCancel}
      heading={<Translation id="MODAL_ADD_ACCOUNT_TITLE" />}
      className={styles.dialog}
    >
      <div className={styles.content}>
        <div>
          <SelectCoinHeader onEdit={enabledNetwork && !fixedSymbol ? () => setNetwork(null) : undefined} />
          <CoinsList
            networks={enabledNetwork ? [getNetwork(enabledNetwork.symbol)!] : CANDIDATES.filter(isEnabled)}
            {...choice}
          />
        </div>
        {enabledNetwork ? (
          <AccountTypeSelect network={enabledNetwork} device={device} onSelect={setNetwork} />
        ) : (
          disabled.length > 0 && <MoreCoins networks={disabled} {...choice} />
        )}
      </div>
      {network && (
        <div className={styles.action}>
          <Action {...props} network={network} />
        </div>
      )}
    </AppModal>
  );
};
