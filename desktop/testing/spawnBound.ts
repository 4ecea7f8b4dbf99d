import { type ChildProcess, type SpawnOptions, spawn } from 'node:child_process';

/** Starts a program that ends with the tests, even when they are stopped before they could end it. */
export const spawnBound = (program: string, args: string[], options: SpawnOptions): ChildProcess =>
  spawn('setpriv', ['--pdeathsig', 'TERM', program, ...args], options);
