import { mountApp } from './mountApp.tsx';

// Not from the script's top level: a stack trace that reaches there has the whole script parsed again.
queueMicrotask(mountApp);
