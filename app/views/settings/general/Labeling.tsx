/*
 * Renders the labeling switch and, below it, at most one row about storage. With a provider the
 * row offers to disconnect it; without one, but with labeling enabled on the device, it offers to
 * connect. The switch and the connect button share one set-up call, and the rows follow from the
 * metadata and device state in the store.
 */
import { Switch } from '@orvel/components';
import { Translation } from '@orvel/content';
import { initMetadata } from '../../../actions/labeling/initMetadata.ts';
import { disableMetadata } from '../../../actions/labeling/metadataActions.ts';
import { disconnectProvider } from '../../../actions/labeling/providerActions.ts';
import { ActionButton, SectionItem, SettingsSection } from '../../../components/settings/SettingsSection.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { MetadataProviderDetails } from '../../../state/MetadataState.ts';
import { capitalizeFirstLetter } from '../../../utils/capitalizeFirstLetter.ts';

/**
 * The user falls back to an empty string, so the title's placeholder is filled even when the
 * provider has no user name. The cloud flag picks the wording of title and description together.
 */
const Provider = ({ provider: { type, isCloud, user = '' } }: { provider: MetadataProviderDetails }) => {
  const actions = useActions({ disconnectProvider });
  return (
    <SectionItem
      title={
        <Translation
          id={isCloud ? 'TR_CONNECTED_TO_PROVIDER' : 'TR_CONNECTED_TO_PROVIDER_LOCALLY'}
          values={{ provider: capitalizeFirstLetter(type), user }}
        />
      }
      description={
        <Translation id={isCloud ? 'TR_YOUR_LABELING_IS_SYNCED' : 'TR_YOUR_LABELING_IS_SYNCED_LOCALLY'} />
      }
    >
      <ActionButton onClick={() => void actions.disconnectProvider()}>
        <Translation id="TR_DISCONNECT" />
      </ActionButton>
    </SectionItem>
  );
};

export const Labeling = () => {
  const actions = useActions({ initMetadata, disableMetadata });
  const { enabled, provider, isConnected, hasKeys } = useSelector(({ metadata, orvel: { device } }) => ({
    enabled: metadata.enabled,
    provider: metadata.provider,
    isConnected: !!device?.connected,
    hasKeys: device?.metadata.status === 'enabled',
  }));
  // Also runs when labeling is already enabled and just the provider is absent.
  const setUp = () => void actions.initMetadata(true);

  return (
    <SettingsSection title={<Translation id="TR_LABELING" />}>
      <SectionItem
        title={<Translation id="TR_LABELING_ENABLED" />}
        description={<Translation id="TR_LABELING_FEATURE_ALLOWS" />}
      >
        {(name) => (
          <Switch
            {...name}
            checked={enabled}
            isDisabled={!enabled && !isConnected}
            onChange={() => (enabled ? actions.disableMetadata() : setUp())}
          />
        )}
      </SectionItem>
      {enabled && provider && <Provider provider={provider} />}
      {enabled && !provider && hasKeys && (
        <SectionItem
          title={<Translation id="TR_LABELING_NOT_SYNCED" />}
          description={<Translation id="TR_TO_MAKE_YOUR_LABELS_PERSISTENT" />}
        >
          <ActionButton onClick={setUp}>
            <Translation id="TR_CONNECT" />
          </ActionButton>
        </SectionItem>
      )}
    </SettingsSection>
  );
};
