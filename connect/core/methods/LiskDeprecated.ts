import type { CallMessage } from '../../message/index.ts';
import { AbstractMethod } from '../AbstractMethod.ts';

/** Hosts may still ask for a chain that no device serves any more: they are told so. */
export class LiskDeprecated extends AbstractMethod<object, never> {
  constructor(message: CallMessage<object>) {
    super(message);
    this.firmwareRange = { 1: { min: '0', max: '0' }, 2: { min: '0', max: '0' } };
    this.info = 'Lisk not supported';
  }

  async run(): Promise<never> {
    throw new Error(this.info);
  }
}
