import { Link, type LinkProps } from '@orvel/components';
import { useExternalLink } from '../../hooks/useExternalLink.ts';

/** Leads to the page's onion address while the user wants those. */
export const TorAwareLink = ({ href, ...rest }: LinkProps) => <Link {...rest} href={useExternalLink(href)} />;

export const ExternalLink = ({ iconProps, ...rest }: LinkProps) => (
  <TorAwareLink
    icon="EXTERNAL_LINK"
    iconProps={{ size: 14, color: 'currentColor', ...iconProps }}
    {...rest}
  />
);
