/*
 * Signs a login challenge on the device and returns the address, the public key and the signature.
 * Whom the user signs in to comes from the origin in the settings, not from the payload. The
 * challenge is in the payload or, with asyncChallenge, is asked of the host within run; either way
 * it ends up in this.challenge, from which the SignIdentity call is made.
 */
import { ERRORS, UI } from '../../constants/index.ts';
import { DataManager } from '../../data/index.ts';
import type { Messages } from '../../device/index.ts';
import { type CallMessage, UiMessage } from '../../message/index.ts';
import { getFirmwareRange, validateParams } from '../../utils/validateParams.ts';
import { AbstractMethod } from '../AbstractMethod.ts';

interface Challenge {
  challengeHidden?: string;
  challengeVisual?: string;
}

export interface RequestLoginParams extends Challenge {
  /** The host gives the challenge when it is asked for it. */
  asyncChallenge?: boolean;
}

export interface Login {
  address: string | null;
  publicKey: string;
  signature: string;
}

/** Who the device signs in to: always the page that has asked. */
const getIdentity = (): Partial<Messages['IdentityType']> => {
  // An origin with port 8080 splits at its colons into the scheme, the host with two slashes
  // before it, and '8080'; slice(2) takes the slashes off. With no origin set, the list is empty
  // and so is the identity.
  const [proto, host, port] = DataManager.getSettings('origin')?.split(':') ?? [];
  if (!proto) return {};
  return { proto, host: host?.slice(2), ...(port ? { port } : {}), index: 0 };
};

/** Proves to the host's server that the user holds the device. */
export class RequestLogin extends AbstractMethod<RequestLoginParams, Login> {
  private readonly identity = getIdentity();
  private readonly asyncChallenge: boolean;
  private challenge: Challenge;

  constructor(message: CallMessage<RequestLoginParams>) {
    super(message);
    this.requiredPermissions = ['read', 'write'];
    this.firmwareRange = getFirmwareRange(this.name, null, this.firmwareRange);
    this.useEmptyPassphrase = true;
    this.info = 'Login';

    const { payload } = message;
    // Neither challenge is obligatory yet, as with asyncChallenge they come later.
    validateParams(payload, [
      { name: 'challengeHidden', type: 'string' },
      { name: 'challengeVisual', type: 'string' },
      { name: 'asyncChallenge', type: 'boolean' },
    ]);
    this.asyncChallenge = Boolean(payload.asyncChallenge);
    this.challenge = payload;
  }

  private async askForChallenge(): Promise<Challenge> {
    // The wait is set up before the request goes out; the other way round, a quick answer could
    // find nobody waiting.
    const wait = this.createUiPromise(UI.LOGIN_CHALLENGE_RESPONSE, this.device);
    this.postMessage(UiMessage(UI.LOGIN_CHALLENGE_REQUEST));
    const challenge = (await wait.promise).payload?.payload;
    // A text in place of an object is how the host's callback reports its error.
    if (typeof challenge === 'string') {
      throw ERRORS.TypedError('Runtime', `BrenikConnect.requestLogin callback error: ${challenge}`);
    }
    // Now both parts have to be there. No answer counts as an empty object, so it is refused as
    // missing parameters.
    validateParams(challenge ?? {}, [
      { name: 'challengeHidden', type: 'string', obligatory: true },
      { name: 'challengeVisual', type: 'string', obligatory: true },
    ]);
    return challenge;
  }

  async run() {
    if (this.asyncChallenge) this.challenge = await this.askForChallenge();
    const { message } = await this.device.getCommands().typedCall('SignIdentity', 'SignedIdentity', {
      identity: this.identity,
      challenge_hidden: this.challenge.challengeHidden || '',
      challenge_visual: this.challenge.challengeVisual || '',
    });
    return { address: message.address, publicKey: message.public_key, signature: message.signature };
  }
}
