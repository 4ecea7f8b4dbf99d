import { ERRORS } from '../../constants/index.ts';
import type { CallMessage, MethodName } from '../../message/index.ts';
import type { AbstractMethod } from '../AbstractMethod.ts';
import { GetFeatures } from './GetFeatures.ts';

// biome-ignore lint/suspicious/noExplicitAny: every method has parameters of its own, checked by its constructor
type MethodClass = new (message: CallMessage<any>) => AbstractMethod<any>;

/** The API methods by the names that hosts use: the core's whole vocabulary. */
export const methodClasses = {
  getFeatures: GetFeatures,
} satisfies Partial<Record<MethodName, MethodClass>>;

export const find = (message: CallMessage): AbstractMethod => {
  if (!message.payload) throw ERRORS.TypedError('Method_InvalidParameter', 'Message payload not found');
  const { method } = message.payload;
  if (!method || typeof method !== 'string') {
    throw ERRORS.TypedError('Method_InvalidParameter', 'Message method is not set');
  }
  if (!Object.hasOwn(methodClasses, method)) {
    throw ERRORS.TypedError('Method_InvalidParameter', `Method ${method} not found`);
  }
  const Method: MethodClass = methodClasses[method as keyof typeof methodClasses];
  return new Method(message);
};
