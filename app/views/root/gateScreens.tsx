/*
 * Shows the states in which the ordinary pages can't be used: a spinner during the start, a box
 * during coin discovery, notices about a database that is blocked or can't be read, and a page for
 * an unknown address. Whoever renders a component decides when it applies; the components don't
 * check that themselves. They share no state. Where the user has a choice, the button calls an
 * action bound by useActions and leaves the next screen to its outcome.
 */
import { Button, H1, P } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useEffect, useState } from 'react';
import { restartApp } from '../../actions/orvel/orvelActions.ts';
import { goto } from '../../actions/router/goto.ts';
import { startWithoutStorage } from '../../actions/storage/loadStorage.ts';
import { AppModal } from '../../components/common/AppModal.tsx';
import { Image } from '../../components/common/Image.tsx';
import { Loading } from '../../components/common/Loading.tsx';
import { useActions } from '../../hooks/useActions.ts';
import styles from './gateScreens.module.css';

const LOADING_TIMEOUT = 90_000;

/** Gives up on a start that never ends. */
export const InitialLoading = () => {
  // The timer sets a flag instead of throwing, because an error thrown in a timer's callback
  // doesn't reach React's error boundaries, while one thrown during rendering does.
  const [isOverdue, setIsOverdue] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsOverdue(true), LOADING_TIMEOUT);
    // A start that ends within the 90 seconds unmounts the spinner, and this stops the timer with
    // it.
    return () => clearTimeout(timer);
  }, []);
  if (isOverdue) throw new Error('Loading takes too long');
  return (
    <div className={styles.centered}>
      <Loading noBackground />
    </div>
  );
};

export const DiscoveryLoader = () => (
  <AppModal
    size="tiny"
    heading={<Translation id="TR_COIN_DISCOVERY_IN_PROGRESS" />}
    description={<Translation id="TR_TO_FIND_YOUR_ACCOUNTS_AND" />}
    data-test="@discovery/loader"
    centerContent
  >
    <Image image="SPINNER" width={80} height={80} className={styles.picture} />
  </AppModal>
);

/**
 * The variant changes the heading alone; 'blocked' and 'blocking' share the description and the
 * picture.
 */
export const DatabaseUpgradeModal = ({ variant }: { variant: 'blocked' | 'blocking' }) => (
  <AppModal
    size="small"
    heading={
      <Translation
        id={variant === 'blocked' ? 'TR_DATABASE_UPGRADE_BLOCKED' : 'TR_THIS_INSTANCE_IS_BLOCKING'}
      />
    }
    description={<Translation id="TR_RUNNING_MULTIPLE_INSTANCES" />}
    centerContent
  >
    <Image image="DEVICE_ANOTHER_SESSION" width={250} className={styles.picture} />
  </AppModal>
);

/** Nothing has connected yet, so no server has learnt anything. */
export const UnreadableDatabase = () => {
  // Two ways out: go on without the stored data, or restart and so try to read it again. The
  // restart is the primary button.
  const actions = useActions({ restartApp, startWithoutStorage });
  return (
    <AppModal
      size="small"
      heading={<Translation id="TR_STORAGE_UNREADABLE" />}
      description={<Translation id="TR_STORAGE_UNREADABLE_DESCRIPTION" />}
      centerContent
      bottomBar={
        <div className={styles.choice}>
          <Button variant="secondary" onClick={() => actions.startWithoutStorage()}>
            <Translation id="TR_START_WITHOUT_STORAGE" />
          </Button>
          <Button onClick={() => actions.restartApp()}>
            <Translation id="TR_TRY_AGAIN" />
          </Button>
        </div>
      }
    >
      <Image image="UNI_ERROR" height={120} className={styles.picture} />
    </AppModal>
  );
};

export const NotFound = () => {
  // goto takes the name of a route, not a path: 'orvel-index' leads to "/".
  const actions = useActions({ goto });
  return (
    <main className={styles.centered}>
      <H1>
        <Translation id="TR_404_TITLE" />
      </H1>
      <P size="small" className={styles.description}>
        <Translation id="TR_404_DESCRIPTION" />
      </P>
      <Image image="404" className={styles.picture} />
      <Button onClick={() => actions.goto('orvel-index')}>
        <Translation id="TR_404_GO_TO_DASHBOARD" />
      </Button>
    </main>
  );
};
