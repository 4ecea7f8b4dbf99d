export { getOrigin } from './getOrigin.ts';
export { httpRequest } from './httpRequest.ts';
