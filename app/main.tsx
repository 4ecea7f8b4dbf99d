import { BrenikConnect } from '@orvel/connect';
import { createRoot } from 'react-dom/client';
import { createSession } from './start/createSession.ts';
import { Start } from './start/Start.tsx';

const actions = createSession(BrenikConnect);
createRoot(document.getElementById('app')!).render(<Start actions={actions} />);
void actions.start();

// The main process waits for this word to know that the page isn't hanging.
(window as { desktopApi?: { clientReady(): void } }).desktopApi?.clientReady();
