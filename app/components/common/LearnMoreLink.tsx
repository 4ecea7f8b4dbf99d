/*
 * Makes a translated link to an entry of `URLS`, which either stands alone or is set into a longer
 * translated message. Inside a message it takes the `nostyle` variant.
 */
import { type MessageId, Translation } from '@orvel/content';
import { URLS, type UrlKey } from '../../tables/URLS.ts';
import { TorAwareLink } from './TorAwareLink.tsx';

interface LearnMoreLinkProps {
  url: UrlKey;
  /** A text that holds the link as its value TR_LEARN_MORE. */
  message?: MessageId;
  linkLabel?: MessageId;
}

export const LearnMoreLink = ({ url, message, linkLabel = 'TR_LEARN_MORE' }: LearnMoreLinkProps) => {
  const link = (
    <TorAwareLink href={URLS[url]} variant={message && 'nostyle'}>
      <Translation id={linkLabel} isNested />
    </TorAwareLink>
  );
  return message ? <Translation id={message} values={{ TR_LEARN_MORE: link }} /> : link;
};
