/*
 * Draws two kinds of messages from the session: warnings worked out from its state on each render,
 * and the latest problem. A warning goes when the state behind it changes, so it has no button,
 * while the problem has one to dismiss it.
 */
import { Box, Button, P } from '@orvel/components';
import type { Session, SessionActions } from './createSession.ts';
import type { Problem } from './describeProblem.ts';
import styles from './Notices.module.css';

/**
 * The text of a warning is also its React key, so no two of them may share one.
 */
const SERVER_MISSING: Problem = {
  text: 'The chain server can’t be reached.',
  advice:
    'What you see may be out of date, and nothing can be sent. The page keeps trying and goes on by itself.',
};

const TRANSPORT_MISSING: Problem = {
  text: 'The connection to your device was lost.',
  advice: 'It comes back by itself in a few seconds. Your coins are safe.',
};

const DEVICE_MISSING: Problem = {
  text: 'Your device isn’t plugged in.',
  advice: 'You can look at your accounts. To receive or send, plug it in again.',
};

interface Props {
  session: Session;
  actions: SessionActions;
}

/** What is interrupted, for as long as it is, and what went wrong last. */
export const Notices = ({ session, actions }: Props) => {
  // A lost transport or device counts only while a wallet is open. The device's warning also needs
  // a ready transport, so those two don't show together: with an open wallet, no transport and no
  // devices, only the transport's appears.
  const { server, transport, devices, wallet, problem } = session;
  const interruptions = [
    server === 'missing' && SERVER_MISSING,
    wallet && transport === 'missing' && TRANSPORT_MISSING,
    wallet && transport === 'ready' && devices.length === 0 && DEVICE_MISSING,
  ].filter((notice): notice is Problem => Boolean(notice));
  return (
    <div role="status" className={styles.notices}>
      {interruptions.map(({ text, advice }) => (
        <Box key={text} state="warning" className={styles.notice}>
          <P size="small" weight="bold">
            {text}
          </P>
          <P size="small">{advice}</P>
        </Box>
      ))}
      {problem && (
        <Box state="error" className={styles.notice}>
          <P size="small" weight="bold">
            {problem.text}
          </P>
          {problem.advice && <P size="small">{problem.advice}</P>}
          <Button variant="tertiary" className={styles.dismiss} onClick={actions.dismissProblem}>
            Got it
          </Button>
        </Box>
      )}
    </div>
  );
};
