/*
 * Renders the developer settings: a switch for the bridge, a prefilled issue, the API server and
 * an editor for the dark palette. The values shown come from the store and changes go back through
 * actions, so the page keeps no state of its own. The palette editor lays the stored colours over
 * those of the dark theme and stores the merged result as a custom theme.
 */
import { Switch, THEME } from '@orvel/components';
import { setAutodetect, setDebugMode, setTheme } from '../../actions/orvel/orvelActions.ts';
import { SettingsLayout } from '../../components/settings/SettingsLayout.tsx';
import {
  ActionButton,
  ActionSelect,
  SectionItem,
  SettingsSection,
} from '../../components/settings/SettingsSection.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import { SWAPRY_SERVERS } from '../../tables/SWAPRY_SERVERS.ts';
import { openBugReportIssue } from './openBugReportIssue.ts';

/**
 * Each server is its own label, and the select finds the current option by comparing values.
 */
const SERVERS = Object.values(SWAPRY_SERVERS).map((value) => ({ value, label: value }));
/**
 * Each entry is made a string so that the pattern below can test it. It wants exactly six hex
 * digits: #1a2b3c passes, while #fff or an rgba() value gets no input.
 */
const DARK = Object.fromEntries(Object.entries(THEME.dark).map(([key, value]) => [key, `${value}`]));
/** The palette also holds shadows and filters, which a colour input can't show. */
const COLOR_KEYS = Object.keys(DARK).filter((key) => /^#[\da-f]{6}$/i.test(DARK[key]!));

/** For developers, so in plain English. */
export const SettingsDebug = () => {
  const { device, debug, theme } = useSelector(({ orvel }) => ({ device: orvel.device, ...orvel.settings }));
  const actions = useActions({ setAutodetect, setDebugMode, setTheme });
  // The later spread wins, so a stored colour replaces the dark one of the same key. Without
  // stored colours, the dark palette stays as it is.
  const colors = { ...DARK, ...theme.colors };

  // Given a palette, it selects the custom theme; given none, as on reset, it goes back to the
  // dark one. An edit hands over the merged palette with one key replaced, so that earlier edits
  // to other keys are kept.
  const setPalette = (colors?: Record<string, string>) => {
    // The system's scheme would take its place at once.
    actions.setAutodetect({ theme: false });
    actions.setTheme(colors ? 'custom' : 'dark', colors);
  };

  // The server select shows the first entry when the stored value is unset or not in the list.
  // That is display only: nothing is stored until the user picks an option.
  return (
    <SettingsLayout data-test="@settings/debug">
      <SettingsSection title="Debug">
        <SectionItem
          title="Vexlon Bridge dev mode (desktop)"
          description="Starts Vexlon Bridge on port 21324"
        >
          {(name) => (
            <Switch
              {...name}
              checked={debug.bridgeDevMode}
              onChange={(bridgeDevMode) => actions.setDebugMode({ bridgeDevMode })}
            />
          )}
        </SectionItem>
        <SectionItem
          title="Open issue on Github"
          description="Open issue on Github with pre-filled details. Do not use with sensitive data!"
        >
          <ActionButton onClick={() => openBugReportIssue(device)}>Open issue</ActionButton>
        </SectionItem>
      </SettingsSection>
      <SettingsSection title="Swapry">
        <SectionItem title="API server" description="Set the server url for buy and exchange features">
          {(name) => (
            <ActionSelect
              {...name}
              isWide
              options={SERVERS}
              value={SERVERS.find(({ value }) => value === debug.swapryAPIUrl) ?? SERVERS[0]}
              onChange={(option) => actions.setDebugMode({ swapryAPIUrl: option?.value })}
            />
          )}
        </SectionItem>
      </SettingsSection>
      <SettingsSection title="Dark mode palette">
        <SectionItem title="Reset palette">
          <ActionButton onClick={() => setPalette()}>Reset</ActionButton>
        </SectionItem>
        {COLOR_KEYS.map((key) => (
          <SectionItem key={key} title={key}>
            {(name) => (
              <input
                {...name}
                type="color"
                value={colors[key]}
                onChange={({ target }) => setPalette({ ...colors, [key]: target.value })}
              />
            )}
          </SectionItem>
        ))}
      </SettingsSection>
    </SettingsLayout>
  );
};
