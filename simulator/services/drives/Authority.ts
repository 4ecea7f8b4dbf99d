/*
 * Plays a file drive's OAuth sign-in in memory: a page where the user allows or cancels, a code in
 * the redirect, then tokens in exchange for that code. A code leads to the query of its sign-in
 * request, and an access token leads to a refresh token. A request counts as signed in while that
 * refresh token is still known, so removing one refresh token cuts off all access tokens made from
 * it. A drive puts `routes` among its own and asks `identify` before it answers.
 */
import { createHash, randomBytes } from 'node:crypto';
import { renderPage } from '../renderPage.ts';
import type { Answer, Route, ServiceRequest } from '../service.ts';

interface Options {
  company: string;
  signInPath: string;
  tokenPath: string;
  /** The parameter that has to be "offline" for a refresh token. */
  offline: string;
  /** The drive demands the secret of every application, also of those whose secret anybody can read. */
  wantsSecret?: boolean;
}

export const DRIVE_USER = 'Alice';

const createSecret = () => randomBytes(24).toString('base64url');

const INVALID_GRANT: Answer = { status: 400, json: { error: 'invalid_grant' } };

/** A drive's sign-in page and its tokens. It knows one user, and codes with an S256 challenge only. */
export class Authority {
  /** The sign-in request that each unused code answers. */
  private readonly codes = new Map<string, Record<string, string>>();
  /**
   * Each exchanged code adds one, even if the answer keeps it back, because `identify` needs it to
   * accept the access token.
   */
  private readonly refreshTokens = new Set<string>();
  /** With the refresh token that each belongs to. */
  private readonly accessTokens = new Map<string, string>();
  private readonly options: Options;
  readonly routes: Route[];

  readonly acts = {
    // Refresh tokens stay, so a client can still get a new access token; after `forgetTokens` it
    // has to sign in again.
    expireAccess: () => this.accessTokens.clear(),
    forgetTokens: () => {
      this.accessTokens.clear();
      this.refreshTokens.clear();
    },
    countTokens: () => this.refreshTokens.size,
  };

  constructor(options: Options) {
    this.options = options;
    this.routes = [
      ['GET', options.signInPath, ({ query }) => this.showPage(query)],
      ['POST', options.signInPath, (request) => this.decide(request)],
      ['POST', options.tokenPath, ({ body }) => this.grant(new URLSearchParams(String(body)))],
    ];
  }

  /** The refresh token behind a request's access token. */
  identify({ headers }: ServiceRequest): string | undefined {
    const token = this.accessTokens.get(headers.authorization?.replace('Bearer ', '') ?? '');
    // `revoke` leaves the access token in its map, so this second check is what ends it.
    return token && this.refreshTokens.has(token) ? token : undefined;
  }

  revoke(token = ''): boolean {
    return this.refreshTokens.delete(token);
  }

  /**
   * Gives undefined for a sound request, so that callers can go on with `??`. The redirect must be
   * plain http to this machine, with a port or a path after the host.
   */
  private refuse(query: Record<string, string>): Answer | undefined {
    const isSound =
      query.client_id &&
      query.response_type === 'code' &&
      query.code_challenge_method === 'S256' &&
      /^http:\/\/(127\.0\.0\.1|localhost)[:/]/.test(query.redirect_uri ?? '');
    return isSound ? undefined : { ...renderPage(this.options.company, 'Invalid request', ''), status: 400 };
  }

  private showPage(query: Record<string, string>): Answer {
    const form = `<p>Vexlon Orvel would like to keep files in a folder of its own.</p>
<form method="post"><button name="answer" value="allow">Allow</button><button name="answer" value="deny" class="quiet">Cancel</button></form>`;
    return this.refuse(query) ?? renderPage(this.options.company, `Hello, ${DRIVE_USER}`, form);
  }

  /**
   * The page's form has no action, so it posts to its own URL and the sign-in query arrives again.
   * It is checked anew here.
   */
  private decide({ query, body }: ServiceRequest): Answer {
    const refusal = this.refuse(query);
    if (refusal) return refusal;
    const back = new URL(query.redirect_uri!);
    if (new URLSearchParams(String(body)).get('answer') === 'allow') {
      const code = createSecret();
      this.codes.set(code, query);
      back.searchParams.set('code', code);
    } else {
      back.searchParams.set('error', 'access_denied');
    }
    if (query.state) back.searchParams.set('state', query.state);
    return { status: 303, headers: { location: back.href, 'referrer-policy': 'origin' } };
  }

  private grant(form: URLSearchParams): Answer {
    const field = (name: string) => form.get(name) ?? '';
    if (this.options.wantsSecret && !field('client_secret'))
      return {
        status: 400,
        json: { error: 'invalid_request', error_description: 'client_secret is missing.' },
      };
    if (field('grant_type') === 'refresh_token') {
      const token = field('refresh_token');
      return this.refreshTokens.has(token) ? { json: this.issueAccess(token) } : INVALID_GRANT;
    }
    const asked = this.codes.get(field('code'));
    // Removed before the checks: a code works once, and a failed attempt uses it up too.
    this.codes.delete(field('code'));
    // For an unknown code `asked` is undefined, which never equals the computed hash, so it ends
    // as an invalid grant as well.
    if (
      asked?.code_challenge !== createHash('sha256').update(field('code_verifier')).digest('base64url') ||
      asked.redirect_uri !== field('redirect_uri') ||
      asked.client_id !== field('client_id')
    )
      return INVALID_GRANT;
    const token = createSecret();
    this.refreshTokens.add(token);
    // The drive names the parameter, such as "access_type" for Google. Without "offline" the
    // client gets an access token alone.
    const isOffline = asked[this.options.offline] === 'offline';
    return { json: { ...this.issueAccess(token), ...(isOffline && { refresh_token: token }) } };
  }

  private issueAccess(refreshToken: string) {
    const token = createSecret();
    this.accessTokens.set(token, refreshToken);
    return { access_token: token, token_type: 'bearer', expires_in: 3600 };
  }
}
