import type { Network, RequestAnswer, RequestDetails } from '../shell/index.ts';

export type RequestFilter = (details: RequestDetails) => RequestAnswer;

/** Lets modules decide about requests: the first filter that answers decides, and without an answer they go on. */
export class RequestInterceptor {
  #filters: RequestFilter[] = [];

  constructor(network: Pick<Network, 'onBeforeRequest'>) {
    network.onBeforeRequest = (details) => {
      for (const filter of this.#filters) {
        const answer = filter(details);
        if (answer) return answer;
      }
      return { cancel: false };
    };
  }

  onBeforeRequest(filter: RequestFilter): void {
    this.#filters.push(filter);
  }

  offBeforeRequest(filter: RequestFilter): void {
    this.#filters = this.#filters.filter((other) => other !== filter);
  }
}
