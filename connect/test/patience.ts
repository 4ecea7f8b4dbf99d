import { vi } from 'vitest';

// Started programs take long to come up, and to load what they sign with, when all cores are busy.
vi.setConfig({ testTimeout: 90_000, hookTimeout: 90_000 });
