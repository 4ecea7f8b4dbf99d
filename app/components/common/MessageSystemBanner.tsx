/*
 * Shows one message from the store as a banner, with a call to action and a dismiss button where
 * the message has them. Candidates come from the config, and must be listed as valid for banners
 * and not be dismissed there. Dismissing only dispatches an action: the banner moves on to the
 * next candidate, or vanishes, once the store marks the message.
 */
import { Button, cx, Icon } from '@orvel/components';
import { useTranslation } from '@orvel/content';
import { dismissNotification } from '../../actions/messageSystem/messageSystemActions.ts';
import { goto } from '../../actions/router/goto.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useExternalLink } from '../../hooks/useExternalLink.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { AppState } from '../../state/AppState.ts';
import type { RouteName } from '../../tables/ROUTES.ts';
import styles from './MessageSystemBanner.module.css';

type Variant = 'info' | 'warning' | 'critical';

interface BannerProps {
  body: string;
  variant: Variant;
  action?: { label: string; onClick(): void; 'data-test': string };
  dismissal?: { onClick(): void; 'data-test': string };
}

const Banner = ({ body, variant, action, dismissal }: BannerProps) => (
  <div role="status" className={cx(styles.banner, styles[variant])}>
    <Icon icon={variant === 'info' ? 'INFO' : 'WARNING'} size={18} color="var(--TYPE_WHITE)" />
    <span className={styles.body}>{body}</span>
    {action && (
      <Button variant="tertiary" isWhite onClick={action.onClick} data-test={action['data-test']}>
        {action.label}
      </Button>
    )}
    {dismissal && <Dismiss {...dismissal} />}
  </div>
);

/**
 * The icon has no text, so the label gives it an accessible name. The click handler and test id
 * come in through the props.
 */
const Dismiss = (props: NonNullable<BannerProps['dismissal']>) => {
  const label = useTranslation().translationString('TR_CLOSE');
  return <Icon icon="CROSS" size={20} color="var(--TYPE_WHITE)" aria-label={label} {...props} />;
};

/** Of equal priorities the later one. */
const selectBannerMessage = ({ messageSystem: { config, validMessages, dismissedMessages } }: AppState) =>
  config?.actions
    .map(({ message }) => message)
    .filter(({ id }) => validMessages.banner.includes(id) && !dismissedMessages[id]?.banner)
    .toSorted((a, b) => a.priority - b.priority)
    .at(-1);

/** The makers' most urgent notice that the user hasn't dismissed. */
export const MessageSystemBanner = () => {
  const actions = useActions({ goto, dismissNotification });
  // The sort is ascending and stable and the last entry wins: of priorities 50, 20, 50 the third
  // message is shown. The result is an object from the config itself, not a copy, so comparing by
  // identity is enough.
  const message = useSelector(selectBannerMessage, Object.is);
  const language = useSelector(({ orvel }) => orvel.settings.language);
  // Hooks must run in the same order on each render, so this one stands before the early return
  // and is called with undefined when there is no message or no link.
  const externalLink = useExternalLink(message?.cta?.link);
  if (!message) return null;

  const { id, variant, content, cta, dismissible } = message;
  // For an internal link, `link` holds a route's name instead of an address. Every other action
  // opens the external address in a new window.
  const follow = () => {
    if (cta?.action === 'internal-link') void actions.goto(cta.link as RouteName);
    else window.open(externalLink, '_blank', 'noopener');
  };
  return (
    <Banner
      variant={variant}
      body={content[language] || content.en}
      action={
        cta && {
          label: cta.label[language] || cta.label.en,
          onClick: follow,
          'data-test': `@message-system/${id}/cta`,
        }
      }
      dismissal={
        dismissible
          ? {
              onClick: () => actions.dismissNotification(id, 'banner'),
              'data-test': `@message-system/${id}/dismiss`,
            }
          : undefined
      }
    />
  );
};
