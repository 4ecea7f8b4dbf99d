/*
 * Draws one wallet as a row with its name, its accounts and their worth, and, once discovered, a
 * switch to remember it and an icon to eject it. It counts as discovered when a discovery record
 * has the same `deviceState`. A click on the main part selects the wallet and closes the switcher;
 * the other two controls stand outside that part, so using them doesn't select it. Both also
 * report to analytics.
 */
import { Box, Icon, Switch } from '@orvel/components';
import { Translation, useTranslation } from '@orvel/content';
import { useId } from 'react';
import { forgetDevice, toggleRememberDevice } from '../../actions/device/deviceActions.ts';
import { selectAndClose } from '../../actions/device/switchDeviceActions.ts';
import { TotalFiatValue } from '../../components/common/TotalFiatValue.tsx';
import { MetadataLabeling } from '../../components/labeling/MetadataLabeling.tsx';
import { WalletLabeling } from '../../components/labeling/WalletLabeling.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useAnalytics } from '../../hooks/useAnalytics.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { AppDevice } from '../../state/AppDevice.ts';
import { getDeviceAccounts } from '../../utils/account/findAccounts.ts';
import { isSameInstance } from '../../utils/device/isSameDevice.ts';
import { areAccountsMissing } from '../../utils/discovery/areAccountsMissing.ts';
import { getDiscovery } from '../../utils/discovery/getDiscovery.ts';
import styles from './SwitchDevice.module.css';

/**
 * Counts the accounts of one wallet and adds a note while some of them may be missing.
 */
const Summary = ({ deviceState }: { deviceState: string }) => {
  const allAccounts = useSelector(({ wallet }) => wallet.accounts);
  const accounts = getDeviceAccounts(deviceState, allAccounts);
  const fiatValue = <TotalFiatValue key="value" accounts={accounts} />;
  // Two grounds for the note: an account that failed to load, or accounts still missing. Without a
  // record the first is false and the second decides.
  const isIncomplete = useSelector((state) => {
    const record = getDiscovery(state, deviceState);
    return !!record?.failed.length || areAccountsMissing(state, record);
  });
  return (
    <div className={styles.summary}>
      <Translation id="TR_NUM_ACCOUNTS_FIAT_VALUE" values={{ accountsCount: accounts.length, fiatValue }} />
      {isIncomplete && (
        <>
          {' • '}
          <Translation id="TR_ACCOUNTS_MISSING" />
        </>
      )}
    </div>
  );
};

/** The row of one wallet. */
export const WalletInstance = ({ instance, index }: { instance: AppDevice; index: number }) => {
  // The fallback keeps `deviceState` a string for a wallet that has no state yet.
  const { state: deviceState = '', metadata } = instance;
  const actions = useActions({ forgetDevice, selectAndClose, toggleRememberDevice });
  const { report } = useAnalytics();
  const { translationString } = useTranslation();
  const { isSelected, isDiscovered, isEditing } = useSelector((state) => ({
    isSelected: isSameInstance(state.orvel.device, instance),
    isDiscovered: state.wallet.discovery.some((record) => record.deviceState === deviceState),
    isEditing: !!state.metadata.editing,
  }));
  // A selected wallet that isn't discovered yet is neither highlighted nor marked as current.
  const isHighlighted = isSelected && isDiscovered;
  const nameId = useId();
  // The label in `metadata` is read only when this holds; otherwise the editor gets an empty
  // value.
  const hasKeys = metadata.status === 'enabled';
  const dataTest = `@switch-device/wallet-on-index/${index}`;

  const select = () => {
    // `isEditing` is true for a label edited anywhere, so a click made during the edit doesn't
    // switch wallets and close the view.
    if (!isEditing) void actions.selectAndClose(instance);
  };

  // The button has no handler of its own: its click, from the mouse or the keyboard, bubbles up to
  // the `div`, which calls `select` once. It's empty and takes its name from the element with
  // `nameId`.
  return (
    <Box className={styles.wallet} state={isHighlighted ? 'success' : undefined} data-test={dataTest}>
      {/* biome-ignore lint/a11y: the keyboard has the button, which may not hold the label's editor */}
      <div className={styles.main} onClick={select}>
        <button
          type="button"
          className={styles.choose}
          aria-labelledby={nameId}
          aria-current={isHighlighted}
        />
        <div id={nameId} className={styles.name}>
          {isDiscovered && !instance.useEmptyPassphrase && (
            <Icon icon="LOCK_ACTIVE" size={12} color="var(--TYPE_DARK_GREY)" />
          )}
          {isDiscovered ? (
            <MetadataLabeling
              payload={{
                type: 'walletLabel',
                deviceState,
                defaultValue: deviceState,
                value: hasKeys ? metadata.walletLabel : '',
              }}
              defaultVisibleValue={<WalletLabeling device={instance} />}
              // Only the selected wallet can be asked for its keys.
              isDisabled={!isSelected && !hasKeys}
            />
          ) : (
            <Translation id="TR_UNDISCOVERED_WALLET" />
          )}
        </div>
        <Summary deviceState={deviceState} />
      </div>
      {isDiscovered && (
        <>
          <div className={styles.column}>
            <Switch
              checked={instance.remember}
              aria-label={translationString('TR_REMEMBER_HEADING')}
              dataTest={`${dataTest}/toggle-remember-switch`}
              onChange={() => {
                actions.toggleRememberDevice(instance);
                // `instance` is still the one of this render, from before the toggle: if
                // `remember` was true, the click has asked to turn it off, so `forget` is
                // reported.
                report({ type: instance.remember ? 'switch-device/forget' : 'switch-device/remember' });
              }}
            />
          </div>
          <div className={styles.column}>
            <Icon
              icon="EJECT"
              size={22}
              hoverColor="var(--TYPE_DARK_GREY)"
              aria-label={translationString('TR_EJECT_HEADING')}
              data-test={`${dataTest}/eject-button`}
              onClick={() => {
                actions.forgetDevice(instance);
                report({ type: 'switch-device/eject' });
              }}
            />
          </div>
        </>
      )}
    </Box>
  );
};
