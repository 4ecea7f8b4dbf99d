/*
 * Signs a user in at a cloud drive by the authorization code flow with PKCE, then sends requests
 * with the access token that this yields. Signing in and renewing both end in takeTokens, which
 * keeps the refresh token in `token` and hands back the access token, held in `access` as a
 * promise. call asks getAccess for that promise, and a renewal starts when there is none. The
 * library's token requests go through send as well, so they share its timeout and its error text.
 */
import type * as OAuth from 'oauth4webapi';
import type { CloudDrive } from '../../tables/CLOUD_DRIVES.ts';
import { ProviderError, type ProviderHost } from './AbstractMetadataProvider.ts';
import { getOauthReceiverUrl, runOauthFlow } from './runOauthFlow.ts';

/** Of one request, with its body. */
const TIMEOUT = 30_000;

/** The user's sign-in at a cloud drive, and the requests made with it. */
export class OAuthClient {
  /** The refresh token: all that has to survive a restart. */
  token?: string;
  /**
   * Undefined until a sign-in or a renewal, and again once a renewal has failed or the drive has
   * answered 401 to this very token.
   */
  private access?: Promise<string>;
  private readonly drive: CloudDrive;
  private readonly host: ProviderHost;
  private readonly server: OAuth.AuthorizationServer;
  private readonly client: OAuth.Client;

  constructor(drive: CloudDrive, host: ProviderHost, token?: string) {
    this.drive = drive;
    this.host = host;
    this.token = token;
    this.server = { issuer: new URL(drive.signInPage).origin, token_endpoint: drive.tokenEndpoint };
    this.client = { client_id: drive.clientId };
  }

  async signIn(signal: AbortSignal): Promise<void> {
    const { drive, server, client } = this;
    if (!drive.clientId) throw new Error(`This build of the application isn't registered with ${drive.name}`);
    const receiver = await getOauthReceiverUrl(this.host);
    if (!receiver) throw new ProviderError('AUTH_ERROR', 'Failed to get oauth receiver url');

    const { oauth, auth, options } = await this.load();
    // The state ties the answer to this attempt. The address carries only a hash of the verifier;
    // the verifier itself goes out later, together with the code.
    const state = oauth.generateRandomState();
    const verifier = oauth.generateRandomCodeVerifier();
    const address = new URL(drive.signInPage);
    address.search = new URLSearchParams({
      ...drive.signInQuery,
      client_id: drive.clientId,
      redirect_uri: receiver,
      response_type: 'code',
      state,
      code_challenge: await oauth.calculatePKCECodeChallenge(verifier),
      code_challenge_method: 'S256',
    }).toString();
    const answer = await runOauthFlow(address, this.host, signal);

    const response = await oauth.authorizationCodeGrantRequest(
      server,
      client,
      auth,
      oauth.validateAuthResponse(server, client, answer, state),
      receiver,
      verifier,
      options,
    );
    // Awaited before it is stored, so a refused sign-in leaves the former access promise in place.
    this.access = Promise.resolve(await this.takeTokens(response, oauth.processAuthorizationCodeResponse));
  }

  /** A request in the user's name. An access token that the drive refuses is renewed once. */
  async call(url: string, init: RequestInit & { headers?: Record<string, string> } = {}): Promise<Response> {
    const sendWith = async (access: Promise<string>) =>
      this.send(url, { ...init, headers: { ...init.headers, Authorization: `Bearer ${await access}` } });
    const access = this.getAccess();
    const response = await sendWith(access);
    if (response.status !== 401) return response;
    // When two calls are refused with the same token, the first clears it and starts a renewal.
    // The second then finds another promise here and must leave it alone, or it would renew again.
    if (this.access === access) this.access = undefined;
    return sendWith(this.getAccess());
  }

  /** The answer has arrived whole when this resolves. */
  async send(url: string, init: RequestInit): Promise<Response> {
    try {
      const response = await this.host.fetch(url, { ...init, signal: AbortSignal.timeout(TIMEOUT) });
      // Reading a clone to its end keeps the body under the same timeout and turns a connection
      // that breaks halfway into the error below. The original stays unread for the caller.
      await response.clone().arrayBuffer();
      return response;
    } catch {
      throw new Error(`${this.drive.name} doesn't answer. Check your connection and try again.`);
    }
  }

  requireToken(): string {
    if (!this.token) throw new ProviderError('AUTH_ERROR', 'token is missing');
    return this.token;
  }

  /** Requests that start together share one renewal. */
  private getAccess(): Promise<string> {
    // A failed renewal is forgotten, so the next call tries anew instead of getting the same
    // rejection again.
    this.access ??= this.refresh().catch((error) => {
      this.access = undefined;
      throw error;
    });
    return this.access;
  }

  /** Most users never need the library. */
  private async load() {
    const oauth = await import('oauth4webapi');
    const { clientSecret } = this.drive;
    const auth = clientSecret ? oauth.ClientSecretPost(clientSecret) : oauth.None();
    return {
      oauth,
      auth,
      options: { [oauth.customFetch]: (url: string, init: object) => this.send(url, init) },
    };
  }

  private async refresh(): Promise<string> {
    const { server, client } = this;
    // Without a refresh token this fails before the library is loaded or a request is made.
    const token = this.requireToken();
    const { oauth, auth, options } = await this.load();
    const response = await oauth.refreshTokenGrantRequest(server, client, auth, token, options);
    return this.takeTokens(response, oauth.processRefreshTokenResponse);
  }

  private async takeTokens(response: Response, read: typeof OAuth.processRefreshTokenResponse) {
    const { status } = response;
    const { name } = this.drive;
    if (status === 400 || status === 401) {
      // The defaults chain: a body that isn't JSON gives the status as the reason, as in "refused
      // the sign-in: 400", and a body with just an error code gives that code.
      const { error = status, error_description: reason = error } = await response.json().catch(() => ({}));
      throw new ProviderError(
        'AUTH_ERROR',
        error === 'invalid_grant'
          ? `Your sign-in at ${name} has expired. Connect it again.`
          : `${name} refused the sign-in: ${reason}`,
      );
    }
    if (status >= 500) throw new ProviderError('PROVIDER_ERROR', `${name} has a fault (${status})`);
    const tokens = await read(this.server, this.client, response);
    // An answer to a renewal may leave out the refresh token; the one in hand is then kept.
    this.token = tokens.refresh_token ?? this.token;
    return tokens.access_token;
  }
}
