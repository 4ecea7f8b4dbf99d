import { readdirSync, readFileSync } from 'node:fs';

/** The numbers of the running programs that were started with this home. */
export const findPrograms = (home: string): number[] =>
  readdirSync('/proc')
    .filter((name) => /^\d+$/.test(name))
    .filter((name) => {
      try {
        const isZombie = / Z /.test(readFileSync(`/proc/${name}/stat`, 'utf8').replace(/\(.*\)/, ''));
        return !isZombie && readFileSync(`/proc/${name}/environ`, 'utf8').includes(`HOME=${home}\0`);
      } catch {
        return false;
      }
    })
    .map(Number);
