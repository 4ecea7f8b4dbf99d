import type { Service } from './service.ts';

/** A report is its request: `services.requests('/orvel/')` lists those that have come. */
export const feedback: Service = {
  hosts: ['feedback.vexlon.example'],
  start: () => ({ routes: [['GET', /^\/orvel\/(bugs|feedback)\/develop\.log$/, () => ({ status: 204 })]] }),
};
