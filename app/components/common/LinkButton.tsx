import { Button, type ButtonProps } from '@orvel/components';
import { useExternalLink } from '../../hooks/useExternalLink.ts';

/** A button that opens an address outside of the application. */
export const LinkButton = ({ href, ...rest }: ButtonProps & { href: string }) => {
  const url = useExternalLink(href);
  return <Button role="link" {...rest} onClick={() => window.open(url, '_blank', 'noopener,noreferrer')} />;
};
