import type { Chains } from '../chain/Chains.ts';

export interface ServiceRequest {
  method: string;
  path: string;
  query: Record<string, string>;
  /** With names in lower case. */
  headers: Record<string, string>;
  body: Buffer;
  /** The groups of the route's pattern. */
  params: string[];
}

export interface Answer {
  status?: number;
  headers?: Record<string, string>;
  json?: unknown;
  /** In place of `json`, with its "content-type" among the headers. */
  body?: string | Uint8Array;
}

export type Route = [
  method: string,
  path: string | RegExp,
  answer: (request: ServiceRequest) => Answer | Promise<Answer>,
];

export interface Surroundings {
  chains: Chains;
  /** Where a browser without the demo's redirections finds this server. */
  url: string;
}

export interface RunningService {
  routes: Route[];
  /** What tests can read or have it do, with `services.control(service, name, body)`. */
  // biome-ignore lint/suspicious/noExplicitAny: each act knows its own body
  acts?: Record<string, (body: any) => unknown>;
}

/** A stand-in for a server on the internet. All share one port and are told apart by their paths. */
export interface Service {
  hosts: string[];
  start(surroundings: Surroundings): RunningService | Promise<RunningService>;
}

export const svg = (size: [number, number], drawing: string): Answer => ({
  headers: { 'content-type': 'image/svg+xml' },
  body: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size.join(' ')}" width="${size[0]}" height="${size[1]}">${drawing}</svg>`,
});

export const NOT_FOUND: Answer = { status: 404, json: { error: 'Not found' } };
