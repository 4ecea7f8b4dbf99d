/*
 * Shows a card with a title, a few points and a closing button for the account type that a path
 * belongs to. The type picks an entry from a table, and that entry names the flag in the store
 * that hides the card. The button sets this flag, the selector picks it up, and the component then
 * renders nothing.
 */
import { Button, H3, Icon } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import { setFlag } from '../../actions/orvel/orvelActions.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import { getBip43Type } from '../../utils/account/accountType.ts';
import { Card } from '../common/Card.tsx';
import styles from './AccountTypeBanner.module.css';

interface Banner {
  /**
   * The same name is read from orvel.flags and passed to setFlag, so each banner is closed on its
   * own.
   */
  closedFlag: 'bech32BannerClosed' | 'taprootBannerClosed';
  testId: string;
  title: MessageId;
  points: MessageId[];
}

/**
 * Partial, because a type may have no banner: bip84 and bip86 have one, any other type yields
 * undefined.
 */
const BANNERS: Partial<Record<ReturnType<typeof getBip43Type>, Banner>> = {
  bip84: {
    closedFlag: 'bech32BannerClosed',
    testId: '@accounts/empty-account/default-native-account',
    title: 'TR_BECH32_BANNER_TITLE',
    points: ['TR_BECH32_BANNER_POINT_1', 'TR_BECH32_BANNER_POINT_2'],
  },
  bip86: {
    closedFlag: 'taprootBannerClosed',
    testId: '@accounts/empty-account/taproot-account',
    title: 'TR_TAPROOT_BANNER_TITLE',
    points: ['TR_TAPROOT_BANNER_POINT_1', 'TR_TAPROOT_BANNER_POINT_2'],
  },
};

/** Introduces a newer account type, until the user has closed it once. */
export const AccountTypeBanner = ({ path }: { path: string }) => {
  const actions = useActions({ setFlag });
  const banner = BANNERS[getBip43Type(path)];
  // Hooks can't be skipped, so this one runs before the early return and has to cope with a
  // missing banner itself.
  const isClosed = useSelector(({ orvel }) => banner && orvel.flags[banner.closedFlag]);
  if (!banner || isClosed) return null;

  const { closedFlag, testId, title, points } = banner;
  return (
    <Card className={styles.banner} data-test={testId}>
      <div className={styles.header}>
        <H3>
          <Translation id={title} />
        </H3>
        <Button
          variant="tertiary"
          data-test={`${testId}/close`}
          onClick={() => actions.setFlag(closedFlag, true)}
        >
          <Translation id="TR_GOT_IT" />
        </Button>
      </div>
      {points.map((point) => (
        <div key={point} className={styles.point}>
          <Icon icon="CHECK" size={20} color="var(--TEXT_GREEN)" />
          <Translation id={point} values={{ strong: (text) => <strong>{text}</strong> }} />
        </div>
      ))}
    </Card>
  );
};
