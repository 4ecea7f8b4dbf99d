/*
 * Catches errors thrown while rendering the tree below, reports them and puts a plain screen with
 * two ways to restart in its place. The class does the catching, and the function around it
 * supplies the report action from the store. Both that wrapper and the error screen use actions,
 * so the store's provider has to be above the boundary.
 */
import { Button, H1, P } from '@orvel/components';
import { Component, type ReactNode } from 'react';
import { reportToCrashService } from '../../actions/analytics/crashReportActions.ts';
import { restartApp } from '../../actions/orvel/orvelActions.ts';
import { deleteDatabase } from '../../actions/storage/removeDatabase.ts';
import { Image } from '../../components/common/Image.tsx';
import { useActions } from '../../hooks/useActions.ts';
import styles from './ErrorBoundary.module.css';

/** Its texts are fixed, as the catalogue may be what failed. */
const ErrorScreen = ({ error }: { error: Error }) => {
  // Clearing the storage restarts the app only once the deletion has succeeded; if its promise
  // rejects, the screen stays.
  const actions = useActions({ restartApp, deleteDatabase });
  return (
    <main className={styles.screen} data-test="@orvel/error">
      <div className={styles.card} role="alert">
        <Image image="UNI_ERROR" height={120} />
        <H1 noMargin>Error occurred</H1>
        <P>It appears something is broken.</P>
        <code className={styles.message}>{error.message}</code>
        <div className={styles.buttons}>
          <Button variant="tertiary" icon="REFRESH" onClick={() => actions.restartApp()}>
            Reload window
          </Button>
          <Button
            variant="tertiary"
            icon="REFRESH"
            onClick={() => actions.deleteDatabase().then(actions.restartApp)}
          >
            Clear storage and reload
          </Button>
        </div>
      </div>
    </main>
  );
};

interface ErrorBoundaryProps {
  children: ReactNode;
  reportToCrashService(error: Error): void;
}

/**
 * A class because React offers these two lifecycle methods to classes only.
 */
class ErrorBoundary extends Component<ErrorBoundaryProps, { error?: Error }> {
  override state: { error?: Error } = {};

  /**
   * Anything can be thrown, but the screen needs a `message` and `render` needs a truthy value. So
   * a thrown 'x' becomes Error('x'), and even a thrown undefined becomes an error.
   */
  static getDerivedStateFromError(thrown: unknown) {
    return { error: thrown instanceof Error ? thrown : new Error(String(thrown)) };
  }

  /**
   * Reporting is a side effect and so belongs here, after the commit, and not in
   * `getDerivedStateFromError`, which has to be pure.
   */
  override componentDidCatch(error: Error) {
    this.props.reportToCrashService(error);
  }

  override render() {
    // Nothing resets this state, so the children don't come back without a reload.
    const { error } = this.state;
    return error ? <ErrorScreen error={error} /> : this.props.children;
  }
}

/** Shows the error screen for the rest of the page's life once anything below has failed to render. */
export const ConnectedErrorBoundary = ({ children }: { children: ReactNode }) => {
  // Hooks can't be called in a class, so the action is bound here and passed as a prop.
  const actions = useActions({ reportToCrashService });
  return <ErrorBoundary reportToCrashService={actions.reportToCrashService}>{children}</ErrorBoundary>;
};
