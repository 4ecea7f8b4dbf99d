import { type ArbiterReplyHandler, postModuleMessage } from '@orvel/transport';

// The session arbiter of the direct USB path, as one worker for all pages of the origin.
self.addEventListener('connect', (event) => {
  const port = (event as MessageEvent).ports[0]!;
  const reply: ArbiterReplyHandler = (message) => port.postMessage(message);
  port.onmessage = ({ data }) => postModuleMessage(data, reply);
});
