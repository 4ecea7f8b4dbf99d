import { resolve } from 'node:path';
import react from '@vitejs/plugin-react';
import { createServer, preview } from 'vite';

/** The demo's page from its sources, with hot reload. The core stays as it was built. */
export const servePage = async () => {
  const built = await preview({
    configFile: false,
    logLevel: 'warn',
    build: { outDir: resolve('desktop/dist-demo/build') },
    preview: { host: '127.0.0.1', port: 0 },
  });
  // The preview has set it for a page in use, whose React can't take in a changed component.
  process.env.NODE_ENV = 'development';
  const server = await createServer({
    configFile: resolve('app/vite.config.ts'),
    mode: 'demo',
    plugins: [react()],
    logLevel: 'warn',
    server: {
      host: '127.0.0.1',
      port: 8000,
      strictPort: true,
      proxy: { '/static/connect': built.resolvedUrls!.local[0]! },
    },
  });
  await server.listen();
};
