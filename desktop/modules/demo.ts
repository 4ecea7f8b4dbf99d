import { app } from '../environment.ts';
import type { ModuleEntry } from './ModuleContext.ts';

const LOOPBACK = ['localhost', '127.0.0.1', '[::1]'];

/** The demo alone has this module: whatever its page asks of the internet, a server on this machine answers. */
const enter: ModuleEntry = () => {
  if (!__DEMO__) return;
  const { services } = __DEMO__;
  app.network.reroute = ({ hostname, pathname, search }) =>
    LOOPBACK.includes(hostname) ? undefined : `${services}${pathname}${search}`;
};

export default enter;
