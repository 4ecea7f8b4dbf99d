/*
 * Lays out the general settings page and holds its smaller rows, currency and analytics, itself.
 * Larger topics come from sibling components that read the store on their own, so the page passes
 * them no props and keeps no state. Changes go straight to actions or to the analytics hook, and
 * the rows render again from the new values.
 */
import { Switch } from '@orvel/components';
import { Translation } from '@orvel/content';
import { openModal } from '../../../actions/modal/modalActions.ts';
import { resetApp } from '../../../actions/settings/settingsActions.ts';
import { setLocalCurrency } from '../../../actions/wallet/walletSettingsActions.ts';
import { SettingsLayout } from '../../../components/settings/SettingsLayout.tsx';
import {
  ActionButton,
  ActionSelect,
  SectionItem,
  SettingsSection,
} from '../../../components/settings/SettingsSection.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useAnalytics } from '../../../hooks/useAnalytics.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import { FIAT_TABLE } from '../../../tables/FIAT_TABLE.ts';
import { EarlyAccess } from './EarlyAccess.tsx';
import { Labeling } from './Labeling.tsx';
import { Language } from './Language.tsx';
import { Theme } from './Theme.tsx';
import { Tor } from './Tor.tsx';
import { Version } from './Version.tsx';

/**
 * Also builds the selected value, so the current currency has the same shape as the options: "usd"
 * becomes { value: "usd", label: "USD" }.
 */
const buildOption = (value: string) => ({ value, label: value.toUpperCase() });
/**
 * Built once on load, as these labels don't depend on the language.
 */
const CURRENCIES = FIAT_TABLE.currencies.map(buildOption);

const Currency = () => {
  const currency = useSelector(({ wallet }) => wallet.settings.localCurrency);
  const actions = useActions({ setLocalCurrency });
  const { report } = useAnalytics();
  return (
    <SectionItem title={<Translation id="TR_PRIMARY_FIAT" />}>
      {(name) => (
        <ActionSelect
          {...name}
          data-test="@settings/fiat-select"
          options={CURRENCIES}
          value={buildOption(currency)}
          onChange={(option) => {
            // The select may hand over no option, and then neither the setting nor the report
            // should happen.
            if (!option) return;
            actions.setLocalCurrency(option.value);
            report({ type: 'settings/general/change-fiat', payload: { fiat: option.value } });
          }}
        />
      )}
    </SectionItem>
  );
};

const Analytics = () => {
  // An undefined flag counts as off, which also keeps the switch controlled: React treats an
  // undefined checked value as uncontrolled.
  const { enabled = false, enable, dispose } = useAnalytics();
  return (
    <SectionItem
      title={<Translation id="TR_ALLOW_ANALYTICS" />}
      description={<Translation id="TR_ALLOW_ANALYTICS_DESCRIPTION" />}
    >
      {(name) => <Switch {...name} checked={enabled} onChange={() => (enabled ? dispose() : enable())} />}
    </SectionItem>
  );
};

/**
 * Language and Currency sit inside a section made here, as do Theme and Version, because they
 * return bare rows. Labeling, Tor and EarlyAccess bring their own section, so wrapping them would
 * nest one in another.
 */
export const SettingsGeneral = () => {
  const actions = useActions({ openModal, resetApp });
  return (
    <SettingsLayout data-test="@settings/index">
      <SettingsSection title={<Translation id="TR_LOCALIZATION" />}>
        <Language />
        <Currency />
      </SettingsSection>
      <Labeling />
      <Tor />
      <SettingsSection title={<Translation id="TR_APPLICATION" />}>
        <Theme />
        <Analytics />
        <SectionItem title={<Translation id="TR_LOG" />} description={<Translation id="LOG_DESCRIPTION" />}>
          <ActionButton onClick={() => actions.openModal({ type: 'log' })}>
            <Translation id="TR_SHOW_LOG" />
          </ActionButton>
        </SectionItem>
        <SectionItem
          title={<Translation id="TR_ORVEL_STORAGE" />}
          description={<Translation id="TR_CLEAR_STORAGE_DESCRIPTION" />}
        >
          <ActionButton onClick={() => void actions.resetApp()}>
            <Translation id="TR_CLEAR_STORAGE" />
          </ActionButton>
        </SectionItem>
        <Version />
      </SettingsSection>
      <EarlyAccess />
    </SettingsLayout>
  );
};
