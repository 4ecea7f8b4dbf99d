import type { Account, Session, SessionActions } from './createSession.ts';

/** What the panels of an account get. */
export interface PanelProps {
  account: Account;
  session: Session;
  actions: SessionActions;
  /** Device and server are there, and nothing else is going on. */
  canAct: boolean;
  onClose: () => void;
}
