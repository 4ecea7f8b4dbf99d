import { create, type Defered } from '../utils/defered.ts';
import {
  type ArbiterReply,
  type ArbiterRequest,
  type Client,
  type Done,
  type Intent,
  postModuleMessage,
} from './SessionArbiter.ts';

type ReplyOf<Type> = ArbiterReply & { type: Type };

/** The lock that an intent has got. */
export interface Lock<Reply> {
  reply: Reply;
  /** Waits for work under the lock, but no longer than the lock lasts. */
  during<Result>(work: Promise<Result>): Promise<Result>;
  finish(type: Done['type']): Promise<ArbiterReply>;
}

const REFUSALS: Partial<Record<ArbiterReply['type'], string>> = {
  'wrong-previous-session': 'wrong previous session',
  'double-release': 'Trying to double release.',
  'timed-out': 'Timed out',
};

export const expectReply = <Type extends ArbiterReply['type']>(reply: ArbiterReply, type: Type) => {
  if (reply.type !== type) throw new Error('Strange reply.');
  return reply as ReplyOf<Type>;
};

/** A transport's line to the session arbiter: in the shared worker, or without one in this page. */
export class ArbiterClient {
  private latestId = 0;
  private readonly defereds = new Map<number, Defered<ArbiterReply>>();
  private failure?: Error;

  constructor(
    private readonly onTaken: (session: string) => void,
    private readonly sharedWorker?: SharedWorker,
  ) {
    if (!sharedWorker) return;
    sharedWorker.port.onmessage = ({ data }) => this.receive(data);
    sharedWorker.onerror = () => this.close(new Error("The session worker can't be loaded."));
  }

  private readonly receive: Client = ({ id, message }) => {
    if (message.type === 'session-taken') return this.onTaken(message.session);
    const pending = this.defereds.get(id);
    this.defereds.delete(id);
    const refusal = REFUSALS[message.type];
    if (refusal) pending?.reject(new Error(refusal));
    else pending?.resolve(message);
  };

  /** Sends what gets no reply. */
  tell(message: ArbiterRequest, id = ++this.latestId) {
    if (this.failure) return;
    if (this.sharedWorker) this.sharedWorker.port.postMessage({ id, message });
    else postModuleMessage({ id, message }, this.receive);
  }

  sendToWorker(message: ArbiterRequest, id = ++this.latestId): Promise<ArbiterReply> {
    const reply = this.awaitReply(id);
    this.tell(message, id);
    return reply;
  }

  async lock<Type extends ArbiterReply['type']>(message: Intent, type: Type): Promise<Lock<ReplyOf<Type>>> {
    const intent = ++this.latestId;
    const reply = expectReply(await this.sendToWorker(message, intent), type);
    // The only further reply to an intent is that its time is up.
    const lost = this.awaitReply(intent) as Promise<never>;
    return {
      reply,
      during: (work) => Promise.race([work, lost]),
      finish: (done) => {
        this.defereds.delete(intent);
        return this.sendToWorker({ type: done, intent });
      },
    };
  }

  /** Gives back the lock and all sessions; what waits, and what is asked later, fails. */
  close(error: Error) {
    this.tell({ type: 'client-closed' });
    this.failure ??= error;
    for (const pending of this.defereds.values()) pending.reject(error);
    this.defereds.clear();
  }

  private awaitReply(id: number) {
    const reply = create<ArbiterReply>();
    if (this.failure) reply.reject(this.failure);
    else this.defereds.set(id, reply);
    return reply.promise;
  }
}
