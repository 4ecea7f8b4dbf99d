/*
 * Keeps the providers' web pages in memory and shows each as a form. `open` stores a page under a
 * random id and returns what the wallet needs to send the user there. The routes then show the
 * page by that id, hand its inputs to the page's `submit`, and redirect to its return URL.
 */
import { randomUUID } from 'node:crypto';
import { Refusal } from '../../chain/chain.ts';
import { escapeHtml, renderPage } from '../renderPage.ts';
import { NOT_FOUND, type Route, type ServiceRequest } from '../service.ts';
import type { FiatProvider } from './providers.ts';
import type { TradeForm } from './records.ts';

export interface Page {
  provider: FiatProvider;
  returnUrl: string;
  title: string;
  text?: string;
  /** Labels, with what is filled in already. */
  inputs?: Record<string, string>;
  button: string;
  submit(inputs: Record<string, string>): void;
}

const readFields = ({ body }: ServiceRequest) => Object.fromEntries(new URLSearchParams(String(body)));

/** The providers' pages: one form each, which leads back to the wallet. */
export class Pages {
  readonly #open = new Map<string, Page>();

  constructor(readonly url: string) {}

  open(page: Page): TradeForm {
    // Allows printable ASCII without spaces, since the URL later goes into a `location` header.
    if (!/^https?:\/\/[!-~]+$/.test(page.returnUrl)) throw new Refusal('"returnUrl" must be a web address.');
    const id = randomUUID();
    this.#open.set(id, page);
    const { formMethod } = page.provider;
    // A browser replaces the action's query when it sends a GET form, so there the id is in the
    // path. For POST it is read from the field "page".
    const formAction = `${this.url}/partner/page${formMethod === 'GET' ? `/${id}` : ''}`;
    return { formMethod, formAction, fields: { page: id } };
  }

  #show(id = '') {
    const page = this.#open.get(id);
    if (!page) return NOT_FOUND;
    // The label is also the field's name, so `submit` finds each value under its label.
    const inputs = Object.entries(page.inputs ?? {}).map(
      ([label, value]) => `<label>${label}<input name="${label}" value="${value}" required></label>`,
    );
    return renderPage(
      page.provider.companyName,
      page.title,
      `${page.text ? `<p>${escapeHtml(page.text)}</p>` : ''}
<form method="POST" action="/partner/submit/${id}">${inputs.join('')}<button>${page.button}</button></form>
<a href="${escapeHtml(page.returnUrl)}">Cancel</a>`,
    );
  }

  readonly routes: Route[] = [
    ['GET', /^\/partner\/page\/(.+)$/, ({ params: [id] }) => this.#show(id)],
    ['POST', '/partner/page', (request) => this.#show(readFields(request).page)],
    [
      'POST',
      /^\/partner\/submit\/(.+)$/,
      (request) => {
        const page = this.#open.get(request.params[0]!);
        if (!page) return NOT_FOUND;
        // What the user typed comes last and so replaces the values filled in before. `submit`
        // runs ahead of the redirect; if it throws, the user isn't sent back.
        page.submit({ ...page.inputs, ...readFields(request) });
        return { status: 303, headers: { location: page.returnUrl } };
      },
    ],
  ];
}
