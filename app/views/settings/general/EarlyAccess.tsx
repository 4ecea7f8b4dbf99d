/*
 * Renders the section for joining or leaving early access, with texts that depend on whether
 * prereleases are allowed now. The button changes nothing itself: it reports the click and opens
 * the setup with the current setting.
 */
import { Translation } from '@orvel/content';
import { openEarlyAccessSetup } from '../../../actions/updates/desktopUpdateActions.ts';
import { ActionButton, SectionItem, SettingsSection } from '../../../components/settings/SettingsSection.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useAnalytics } from '../../../hooks/useAnalytics.ts';
import { useSelector } from '../../../hooks/useSelector.ts';

/**
 * Order matters in both tuples: they are unpacked by position as title, description and button.
 * The const assertion keeps the literal ids, which Translation needs for its typed id.
 */
const TO_JOIN = ['TR_EARLY_ACCESS', 'TR_EARLY_ACCESS_DESCRIPTION', 'TR_EARLY_ACCESS_ENABLE'] as const;
const TO_LEAVE = [
  'TR_EARLY_ACCESS_ENABLED',
  'TR_EARLY_ACCESS_DESCRIPTION_ENABLED',
  'TR_EARLY_ACCESS_DISABLE',
] as const;

export const EarlyAccess = () => {
  const { enabled, allowPrerelease } = useSelector(({ desktopUpdate }) => desktopUpdate);
  const actions = useActions({ openEarlyAccessSetup });
  const { report } = useAnalytics();
  // Where desktop updates are not enabled, the whole section disappears.
  if (!enabled) return null;

  const [title, description, button] = allowPrerelease ? TO_LEAVE : TO_JOIN;
  const open = () => {
    report({ type: 'settings/general/goto/early-access', payload: { allowPrerelease } });
    actions.openEarlyAccessSetup(allowPrerelease);
  };
  return (
    <SettingsSection title={<Translation id="TR_EXPERIMENTAL_FEATURES" />}>
      <SectionItem title={<Translation id={title} />} description={<Translation id={description} />}>
        <ActionButton onClick={open}>
          <Translation id={button} />
        </ActionButton>
      </SectionItem>
    </SettingsSection>
  );
};
