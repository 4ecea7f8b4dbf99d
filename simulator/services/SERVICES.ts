import { dropbox } from './drives/dropbox.ts';
import { google } from './drives/google.ts';
import { feedback } from './feedback.ts';
import { firmware } from './firmware/firmware.ts';
import { news } from './news.ts';
import { partner } from './partner/partner.ts';
import { prices } from './prices.ts';
import type { Service } from './service.ts';

export const SERVICES = { prices, news, feedback, partner, dropbox, google, firmware } satisfies Record<
  string,
  Service
>;

export type ServiceName = keyof typeof SERVICES;

/** The hosts that the services server stands in for. Path and query stay as they are. */
export const SERVICE_HOSTS = [...new Set(Object.values(SERVICES).flatMap(({ hosts }) => hosts))];
