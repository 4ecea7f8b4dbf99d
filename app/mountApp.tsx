import { BrenikConnect } from '@orvel/connect';
import { createRoot } from 'react-dom/client';
import { findDesktopApi } from './services/DesktopApi.ts';
import { createSession } from './start/createSession.ts';
import { Start } from './start/Start.tsx';
import type { AppState } from './state/AppState.ts';

export const mountApp = (_firstState?: AppState) => {
  const actions = createSession(BrenikConnect);
  createRoot(document.getElementById('app')!).render(<Start actions={actions} />);
  void actions.start();
  findDesktopApi()?.clientReady();
};
