import { createRoot, type RootOptions } from 'react-dom/client';

/** Written as an error, it would be reported at once, and the error screen's full report dropped as its duplicate. */
const warn: RootOptions['onCaughtError'] = (error, { componentStack }) => console.warn(error, componentStack);

// React DOM makes errors as it loads, and a stack trace has each script that it reaches parsed again. So it is
// imported only here, and the build keeps this file out of the application's large script.
export const createAppRoot = () => createRoot(document.getElementById('app')!, { onCaughtError: warn });
