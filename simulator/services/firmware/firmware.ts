import { readFile } from 'node:fs/promises';
import type { Service } from '../service.ts';

/** The makers' server: release lists and images for the software device, which hold no real firmware. */
export const firmware: Service = {
  hosts: ['data.vexlon.example'],
  start: () => ({
    routes: [
      [
        'GET',
        /^\/firmware\/((?:[12]\/)?[\w.-]+\.(?:json|bin))$/,
        async ({ params: [file = ''] }) => ({ body: await readFile(new URL(file, import.meta.url)) }),
      ],
    ],
  }),
};
