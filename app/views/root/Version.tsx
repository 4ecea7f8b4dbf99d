import { H2, P } from '@orvel/components';
import { AppModal } from '../../components/common/AppModal.tsx';
import { ExternalLink } from '../../components/common/TorAwareLink.tsx';
import { APP_VERSION, COMMIT_HASH } from '../../tables/RENDERER_CONSTANTS.ts';
import { URLS } from '../../tables/URLS.ts';

/** Tells support which build this is. */
export const Version = () => (
  <AppModal centerContent aria-label="Version" data-test="@modal/version">
    <P size="tiny">APPLICATION VERSION</P>
    <H2>{APP_VERSION}</H2>
    <P size="tiny" style={{ marginTop: 24 }}>
      LAST COMMIT HASH
    </P>
    <ExternalLink href={URLS.ORVEL_COMMIT_URL + COMMIT_HASH}>
      <H2 style={{ overflowWrap: 'anywhere' }}>{COMMIT_HASH}</H2>
    </ExternalLink>
  </AppModal>
);
