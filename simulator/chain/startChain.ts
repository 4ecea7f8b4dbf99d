import { askProgram } from '../askProgram.ts';
import { type StartedProgram, startProgram } from '../startProgram.ts';
import type { Habits } from './ChainServer.ts';
import type { ChainState } from './chain.ts';

export interface StartedChain extends StartedProgram {
  url: string;
  state(coin: string): Promise<ChainState>;
  /**
   * Does one thing to a coin's chain, such as `control('regtest', 'mine', 1)`; `server.ts` lists them. An unreliable
   * world is made of these:
   * - `drop` (txid): the network forgets a pending payment, also one that a stranger has only proposed
   * - `pass` (blocks): blocks that leave out all that waits; an XRP payment may get too late so
   * - `fee` (text, or texts by the number of blocks): what is estimated; Ethereum's blocks leave out what pays less, or in every other block an eighth more
   * - `fault` ({ fault, method, times, ms }): what the next requests meet. At a push ("sendTransaction", XRP "submit"),
   *   "close" ends the line before the payment is taken, "lost" after it. At "estimateFee", "error" refuses, "silence"
   *   never answers, and "alter" with the field "data" and the value [] answers nothing.
   */
  control(coin: string, name: string, body?: unknown): Promise<ChainState>;
  /**
   * How a coin's server behaves from now on; without habits it is as usual again. "btc.2" and the like are more servers
   * of the same chain, at `${url}/btc.2`.
   */
  serve(server: string, habits?: Habits): Promise<ChainState>;
}

/** Starts the chain servers as a program of their own, on a free port unless one is given. */
export async function startChain({ port = 0 }: { port?: number } = {}): Promise<StartedChain> {
  return controlChain(await startProgram(new URL('./main.ts', import.meta.url), ['--port', String(port)]));
}

export function controlChain(program: StartedProgram): StartedChain {
  const url = `http://127.0.0.1:${program.port}`;
  const control: StartedChain['control'] = (coin, name, body) =>
    askProgram(`${url}/${coin.toLowerCase()}/${name}`, { body });
  return {
    ...program,
    url,
    state: (coin) => askProgram(`${url}/${coin.toLowerCase()}`),
    control,
    serve: (server, habits = {}) => control(server, 'serve', habits),
  };
}
