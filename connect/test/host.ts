import { BrenikConnect } from '../index.ts';

// The test drives the page from outside.
Object.assign(window, { BrenikConnect });
