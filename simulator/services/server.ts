import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { buffer } from 'node:stream/consumers';
import type { Chains } from '../chain/Chains.ts';
import { Refusal } from '../chain/chain.ts';
import { listen } from '../listen.ts';
import { FAULTS, type ServiceFault } from './faults.ts';
import { SERVICES } from './SERVICES.ts';
import { type Answer, NOT_FOUND, type RunningService, type ServiceRequest } from './service.ts';

/**
 * The route's params are missing because a request is logged before a route is sought.
 */
export interface LoggedRequest extends Pick<ServiceRequest, 'method' | 'path' | 'query' | 'headers'> {
  body: string;
  /** In milliseconds since 1970. */
  time: number;
}

async function readRequest(incoming: IncomingMessage): Promise<ServiceRequest> {
  // The base is there only because a request carries a bare path. Of a query name given twice, the
  // last value stays.
  const { pathname, searchParams } = new URL(incoming.url ?? '/', 'http://localhost');
  return {
    method: incoming.method ?? 'GET',
    path: pathname,
    query: Object.fromEntries(searchParams),
    headers: incoming.headers as Record<string, string>,
    body: await buffer(incoming),
    params: [],
  };
}

function writeAnswer(response: ServerResponse, { headers: asked }: ServiceRequest, answer: Answer): void {
  const { status = 200, headers, json, body } = answer;
  // The answer's own headers come last and so win over these defaults. Only an undefined json
  // counts as absent: null is still sent, as the text "null".
  response.writeHead(status, {
    'access-control-allow-origin': asked.origin ?? '*',
    'access-control-allow-methods': 'GET, POST, PUT, PATCH, DELETE',
    'access-control-allow-headers': asked['access-control-request-headers'] ?? '*',
    'access-control-expose-headers': '*',
    'cache-control': 'no-store',
    ...(json === undefined ? {} : { 'content-type': 'application/json' }),
    ...headers,
  });
  response.end(json === undefined ? body : JSON.stringify(json));
}

const orError = async (answer: () => Answer | Promise<Answer>): Promise<Answer> => {
  try {
    // The await keeps a rejected promise inside this try; returned bare, it would slip past the
    // catch.
    return await answer();
  } catch (error) {
    // A SyntaxError counts as the caller's because JSON.parse throws it on a malformed body.
    const isCallers = error instanceof Refusal || error instanceof SyntaxError;
    if (!isCallers) console.error(error);
    return { status: isCallers ? 400 : 500, json: { error: (error as Error).message } };
  }
};

/** Serves all services on one port of this machine, and their control below /control/; gives the port. */
export async function startServices(chains: Chains, wantedPort: number): Promise<number> {
  const log: LoggedRequest[] = [];
  let faults: (ServiceFault & { times: number })[] = [];
  const running = new Map<string, RunningService>();
  running.set('server', {
    routes: [],
    acts: {
      requests: (path: string) => log.filter((request) => request.path.startsWith(path)),
      fault: (fault: ServiceFault) => {
        // An own-property check, so that inherited names such as "toString" are not taken for
        // faults.
        if (!Object.hasOwn(FAULTS, fault.fault))
          throw new Refusal(`"fault" must be one of ${Object.keys(FAULTS).join(', ')}.`);
        // A fault strikes once unless it brings its own "times", which overrides the 1.
        faults.push({ times: 1, ...fault });
      },
      heal: () => {
        faults = [];
      },
    },
  });

  const control = async ({ path, body }: ServiceRequest): Promise<Answer> => {
    // "/control/server/fault" splits into "", "control", "server" and "fault"; the first two are
    // skipped.
    const [, , service = '', name = ''] = path.split('/');
    const acts = running.get(service)?.acts ?? {};
    if (!Object.hasOwn(acts, name)) throw new Refusal(`"${service}" has no "${name}".`);
    // An empty body reaches the act as undefined, and an act that gives nothing is answered with
    // {}.
    return { json: (await acts[name]!(body.length > 0 ? JSON.parse(String(body)) : undefined)) ?? {} };
  };

  const route = (request: ServiceRequest) => {
    for (const [method, path, answer] of [...running.values()].flatMap(({ routes }) => routes)) {
      // A plain path is wrapped in an array so that slice(1) below works for both kinds: no params
      // for a string, the groups for a pattern.
      const match = typeof path === 'string' ? path === request.path && [path] : path.exec(request.path);
      if (match && method === request.method) return answer({ ...request, params: match.slice(1) });
    }
    return NOT_FOUND;
  };

  const answer = async (request: ServiceRequest): Promise<Answer | undefined> => {
    const { method, path, query, headers, body } = request;
    // Preflights and control calls leave before the log and the faults, so they use up no fault,
    // and tests can still heal when every path is struck.
    if (method === 'OPTIONS') return { status: 204 };
    if (path.startsWith('/control/')) return orError(() => control(request));
    // Logged ahead of the faults, so a request that a fault spoils can be read as well.
    log.push({ method, path, query, headers, body: String(body), time: Date.now() });
    const serve = () => orError(() => route(request));
    const fault = faults.find((other) => other.times > 0 && path.startsWith(other.path));
    if (!fault) return serve();
    // Counted down before anything is awaited, so two requests at once can't both take a fault's
    // last turn.
    fault.times--;
    return FAULTS[fault.fault](serve, fault);
  };

  const server = createServer(async (incoming, response) => {
    // An unreadable request and a fault that gives no answer both end in the cut-off reply below.
    const request = await readRequest(incoming).catch(() => undefined);
    const reply = request && (await answer(request));
    if (reply) return writeAnswer(response, request, reply);
    // Browsers silently repeat a request whose connection breaks before the first byte of its answer.
    response.socket?.end('HTTP/1.1 200 OK\r\ncontent-length: 1\r\n\r\n');
  });
  // Listening comes first because a wanted port of 0 is settled only here, and the services need
  // the real one in their url.
  const port = await listen(server, wantedPort);
  for (const [name, service] of Object.entries(SERVICES)) {
    running.set(name, await service.start({ chains, url: `http://127.0.0.1:${port}` }));
  }
  return port;
}
