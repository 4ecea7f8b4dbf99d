import { Translation } from '@orvel/content';
import { URLS } from '../../tables/URLS.ts';
import { TorAwareLink } from '../common/TorAwareLink.tsx';

/** What a backup is, with a link to the manual. */
export const SeedExplanation = () => (
  <Translation
    id="TR_BACKUP_SUBHEADING_1"
    values={{
      TR_SEED_MANUAL_LINK: (
        <TorAwareLink variant="underline" href={URLS.SEED_MANUAL_URL}>
          <Translation id="TR_SEED_MANUAL_LINK" isNested />
        </TorAwareLink>
      ),
    }}
  />
);
