/*
 * Renders the Tor section: the main switch, the address field and, while Tor is on, the switch for
 * onion links. Both switches work alike: they report the new value and then dispatch it, and what
 * they show comes from the store, not from local state.
 */
import { Switch } from '@orvel/components';
import { Translation } from '@orvel/content';
import { setOnionLinks } from '../../../actions/orvel/orvelActions.ts';
import { toggleTor } from '../../../actions/settings/settingsActions.ts';
import { ActionField, SectionItem, SettingsSection } from '../../../components/settings/SettingsSection.tsx';
import { TorAddressInput } from '../../../components/settings/TorAddressInput.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useAnalytics } from '../../../hooks/useAnalytics.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import { URLS } from '../../../tables/URLS.ts';

export const Tor = () => {
  // The two flags live in different places: whether Tor is on sits directly under orvel, while the
  // onion link preference is part of its settings.
  const { isOn, hasOnionLinks } = useSelector(({ orvel }) => ({
    isOn: orvel.tor,
    hasOnionLinks: orvel.settings.torOnionLinks,
  }));
  const actions = useActions({ toggleTor, setOnionLinks });
  const { report } = useAnalytics();

  // The value is the state being switched to, so turning Tor on reports and dispatches true.
  const switchTor = (value: boolean) => {
    report({ type: 'menu/toggle-tor', payload: { value } });
    actions.toggleTor(value);
  };
  // Can be reached just while Tor is on, as the row is absent otherwise. Hiding the row doesn't
  // touch the stored preference, so the switch shows it again when Tor returns.
  const switchOnionLinks = (value: boolean) => {
    report({ type: 'menu/toggle-onion-links', payload: { value } });
    actions.setOnionLinks(value);
  };

  return (
    <SettingsSection title={<Translation id="TR_TOR" />}>
      <SectionItem
        title={<Translation id="TR_TOR_TITLE" />}
        description={<Translation id="TR_TOR_DESCRIPTION" values={{ lineBreak: <br /> }} />}
        learnMore={URLS.TOR_PROJECT_URL}
      >
        {(name) => <Switch {...name} checked={isOn} onChange={switchTor} />}
      </SectionItem>
      <SectionItem
        title={<Translation id="TR_TOR_PARAM_TITLE" />}
        description={<Translation id="TR_TOR_PARAM_DESCRIPTION" />}
      >
        {(name) => (
          <ActionField>
            <TorAddressInput {...name} />
          </ActionField>
        )}
      </SectionItem>
      {isOn && (
        <SectionItem
          title={<Translation id="TR_ONION_LINKS_TITLE" />}
          description={<Translation id="TR_ONION_LINKS_DESCRIPTION" />}
        >
          {(name) => <Switch {...name} checked={hasOnionLinks} onChange={switchOnionLinks} />}
        </SectionItem>
      )}
    </SettingsSection>
  );
};
