/*
 * Offers two foldable sections during setup: custom backends for the enabled networks, and Tor.
 * AdvancedSetup reads the stored backends and the Tor state and passes them down, while changes go
 * out through actions and return through the store. Each fold keeps only whether it is open.
 */
import { CoinLogo, cx, Icon, Switch } from '@orvel/components';
import { type MessageId, Translation, useTranslation } from '@orvel/content';
import { type ReactNode, useEffect, useId, useState } from 'react';
import { getDefaultBackends, toggleTor } from '../../../actions/settings/settingsActions.ts';
import { removeTallymoorUrl } from '../../../actions/wallet/walletSettingsActions.ts';
import { Expand } from '../../../components/common/Expand.tsx';
import { CustomTallymoorUrls } from '../../../components/settings/CustomTallymoorUrls.tsx';
import { TorAddressInput } from '../../../components/settings/TorAddressInput.tsx';
import { ButtonAlt } from '../../../components/setup/buttons.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useAnalytics } from '../../../hooks/useAnalytics.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { NetworkEntry } from '../../../tables/NETWORKS.ts';
import styles from './AdvancedSetup.module.css';

interface FoldProps {
  heading: MessageId;
  description: ReactNode;
  /** The user has changed something in it. */
  isSet: boolean;
  children: ReactNode;
}

/**
 * Starts closed. The isSet flag changes the icon alone, so a section with changes is recognisable
 * even when folded.
 */
const Fold = ({ heading, description, isSet, children }: FoldProps) => {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <div className={styles.fold}>
      <button
        type="button"
        className={styles.summary}
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
      >
        <Icon icon={isSet ? 'CHECK' : 'PLUS'} size={24} color={isSet ? 'var(--TEXT_GREEN)' : undefined} />
        <Translation id={heading} />
        <span className={styles.tag}>
          <Translation id={isOpen ? 'TR_CLOSE' : 'TR_ONBOARDING_ADVANCED'} />
        </span>
      </button>
      <Expand isOpen={isOpen}>
        <div className={styles.content}>
          <p className={styles.description}>{description}</p>
          {children}
        </div>
      </Expand>
    </div>
  );
};

/**
 * Renders nothing until the default backends have been fetched, and stays empty if the answer is
 * missing. An empty list still counts as support, because only its presence is tested.
 */
const CustomBackend = ({ network: { symbol, name } }: { network: NetworkEntry }) => {
  const actions = useActions({ getDefaultBackends });
  const [isSupported, setIsSupported] = useState(false);
  // The void matters: an effect may return only a cleanup function or nothing, and the arrow would
  // otherwise return the promise. A new symbol asks again.
  useEffect(
    () => void actions.getDefaultBackends(symbol).then((urls) => setIsSupported(!!urls)),
    [actions, symbol],
  );
  return (
    isSupported && (
      <div className={styles.row}>
        <div className={styles.name}>
          <CoinLogo symbol={symbol} size={24} />
          {name}
        </div>
        <CustomTallymoorUrls coin={symbol} />
      </div>
    )
  );
};

/**
 * The label belongs to the address field through the shared id, so the switch needs its own
 * aria-label. The switch keeps no state and shows what the store says.
 */
const Tor = ({ isOn }: { isOn: boolean }) => {
  const { translationString } = useTranslation();
  const { report } = useAnalytics();
  const actions = useActions({ toggleTor });
  const id = useId();
  // Reports the value asked for, before the action runs, so the report says nothing about whether
  // the change succeeded.
  const switchTor = (value: boolean) => {
    report({ type: 'menu/toggle-tor', payload: { value } });
    actions.toggleTor(value);
  };
  return (
    <div className={styles.row}>
      <label htmlFor={id} className={styles.name}>
        <Translation id="TR_TOR_PARAM_TITLE" />
      </label>
      <div className={styles.tor}>
        <TorAddressInput id={id} />
        <Switch aria-label={translationString('TR_TOR')} checked={isOn} onChange={switchTor} />
      </div>
    </div>
  );
};

/** The user's own servers and Tor, before the first request for an account goes out. */
export const AdvancedSetup = ({ networks }: { networks: NetworkEntry[] }) => {
  const actions = useActions({ removeTallymoorUrl });
  const { backends, hasTor } = useSelector(({ wallet, orvel }) => ({
    backends: wallet.settings.tallymoorUrls,
    hasTor: orvel.tor,
  }));
  // Goes through all stored backends, including those of coins not listed here, just as the check
  // mark of the fold looks at the whole list.
  const restore = () => {
    for (const backend of backends) actions.removeTallymoorUrl(backend);
  };

  // Without enabled networks the backend section would have no rows, so it is left out; Tor
  // doesn't depend on a coin and stays.
  return (
    <div className={styles.folds}>
      {networks.length > 0 && (
        <Fold
          heading="TR_ONBOARDING_CUSTOM_BACKEND_HEADING"
          description={<Translation id="TR_ONBOARDING_CUSTOM_BACKEND_DESCRIPTION" />}
          isSet={backends.length > 0}
        >
          <div className={cx(styles.row, styles.columns)}>
            <span>
              {networks.length} <Translation id="TR_ACTIVE" />
            </span>
            <Translation id="SETTINGS_ADV_COIN_SERVER_TITLE" />
          </div>
          {networks.map((network) => (
            <CustomBackend key={network.symbol} network={network} />
          ))}
          {backends.length > 0 && (
            <ButtonAlt className={styles.restore} onClick={restore}>
              <Translation id="TR_RESTORE_DEFAULT_SETTINGS" />
            </ButtonAlt>
          )}
        </Fold>
      )}
      <Fold
        heading="TR_TOR"
        description={<Translation id="TR_TOR_DESCRIPTION" values={{ lineBreak: <br /> }} />}
        isSet={hasTor}
      >
        <Tor isOn={hasTor} />
      </Fold>
    </div>
  );
};
