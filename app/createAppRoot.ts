import { createRoot } from 'react-dom/client';

// React DOM makes errors as it loads, and a stack trace has each script that it reaches parsed again. So it is
// imported only here, and the build keeps this file out of the application's large script.
export const createAppRoot = () => createRoot(document.getElementById('app')!);
