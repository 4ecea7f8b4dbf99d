import type { ChildProcess } from 'node:child_process';
import { accessSync, constants } from 'node:fs';
import { join } from 'node:path';
import { isDev, logger, resourcesPath } from '../environment.ts';
import { spawnBound } from '../shell/index.ts';
import { getPlatformInfo, type PlatformInfo } from './getPlatformInfo.ts';

export interface ManagedProcessOptions {
  /** Seconds after a start during which further starts are refused. */
  startupCooldown: number;
  /** Number of one-second checks between the request to end and the forced end. */
  stopKillWait: number;
  /** Seconds before a program that ended unasked is started again; 0 for never. */
  autoRestart: number;
  /** Seconds between looks whether another program's service has gone and this one's turn has come; 0 for none. */
  succession: number;
}

export interface ProcessStatus {
  /** The program's service answers, whoever started it. */
  service: boolean;
  process: boolean;
}

const DEFAULTS: ManagedProcessOptions = {
  startupCooldown: 0,
  stopKillWait: 10,
  autoRestart: 2,
  succession: 0,
};
const SUPPORTED_SYSTEMS = ['linux-arm64', 'linux-x64', 'mac-arm64', 'mac-x64', 'win-x64'];

const wait = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

/** A program shipped beside the application, which starts, watches and stops it. */
export abstract class ManagedProcess {
  process: ChildProcess | undefined;
  readonly resourceName: string;
  readonly processName: string;
  readonly options: ManagedProcessOptions;
  readonly supportedSystems = SUPPORTED_SYSTEMS;
  startupThrottle: NodeJS.Timeout | undefined;
  /** True from a request to stop until the next start. */
  stopped = false;
  readonly logger = logger;
  readonly logTopic: string;

  #params: string[] = [];
  #stopping: Promise<void> | undefined;
  /** Counts the requests: one that was overtaken while it waited does nothing more. */
  #turn = 0;

  constructor(resourceName: string, processName: string, options: Partial<ManagedProcessOptions> = {}) {
    this.resourceName = resourceName;
    this.processName = processName;
    this.options = { ...DEFAULTS, ...options };
    this.logTopic = `process-${processName}`;
    const { system } = this.getPlatformInfo();
    if (!this.isSystemSupported(system)) this.logger.error(this.logTopic, `Unsupported system (${system})`);
  }

  abstract status(): Promise<ProcessStatus>;

  async start(params: string[] = []): Promise<void> {
    const turn = ++this.#turn;
    if (this.startupThrottle) {
      this.logger.warn(this.logTopic, 'Canceling process start (throttle)');
      return;
    }
    // A program that is still ending holds its port, which must not pass for a running service.
    await this.#stopping;
    const status = await this.status();
    if (turn !== this.#turn) return;
    if (status.service) {
      this.logger.warn(this.logTopic, 'Canceling process start (service running)');
      if (!this.process && this.options.succession > 0) void this.#succeed(params, turn);
      return;
    }
    if (status.process) {
      this.logger.warn(this.logTopic, 'Process is running but service is not');
      await this.#end();
      if (turn !== this.#turn) return;
    }
    const { startupCooldown } = this.options;
    if (startupCooldown > 0) {
      this.logger.debug(this.logTopic, `Setting a restart throttle (${startupCooldown})`);
      this.startupThrottle = setTimeout(() => {
        this.logger.debug(this.logTopic, 'Clearing throttle');
        this.startupThrottle = undefined;
      }, startupCooldown * 1000);
    }
    this.stopped = false;
    this.#params = params;
    this.#launch(params);
  }

  /** Ends the program; done when it has ended. */
  stop(): Promise<void> {
    this.#turn += 1;
    return this.#end();
  }

  async restart(): Promise<void> {
    this.logger.info(this.logTopic, 'Restarting');
    await this.stop();
    await this.start(this.#params);
  }

  onError(error: Error): void {
    this.logger.error(this.logTopic, error.message);
  }

  onExit(code: number | null): void {
    this.logger.info(
      this.logTopic,
      `Exited, code: ${code ?? 'N/A'} (Stopped: ${this.stopped ? 'Yes' : 'No'})`,
    );
    this.process = undefined;
    const { autoRestart, startupCooldown } = this.options;
    if (autoRestart <= 0 || this.stopped) return;
    this.logger.debug(this.logTopic, 'Auto restarting...');
    const turn = this.#turn;
    setTimeout(
      () => {
        // Whoever asked for a start or a stop in the meantime has decided otherwise.
        if (turn === this.#turn) void this.start(this.#params);
      },
      (autoRestart + (this.startupThrottle ? startupCooldown : 0)) * 1000,
    );
  }

  isSystemSupported(system: string): boolean {
    return this.supportedSystems.includes(system);
  }

  getPlatformInfo(): PlatformInfo {
    return getPlatformInfo(process.platform, process.arch);
  }

  getPlatform(): string {
    return this.getPlatformInfo().platform;
  }

  /** Starts it once the program that serves in its place has ended: another user may have quit. */
  async #succeed(params: string[], turn: number): Promise<void> {
    // A daemon that only restarts has its port back by the second look.
    for (let missed = 0; missed < 2; missed = (await this.status()).service ? 0 : missed + 1) {
      await wait(this.options.succession * 1000);
      if (turn !== this.#turn) return;
    }
    if (turn === this.#turn) await this.start(params);
  }

  #launch(params: string[]): void {
    const { system, ext } = this.getPlatformInfo();
    const folder = join(resourcesPath, 'bin', this.resourceName, isDev ? system : '');
    const program = join(folder, this.processName + ext);
    const env: NodeJS.ProcessEnv = { ORVEL_NODE: process.execPath, ...process.env };
    for (const name of ['DYLD_LIBRARY_PATH', 'LD_LIBRARY_PATH'])
      env[name] = env[name] ? `${env[name]}:${folder}` : folder;
    this.logger.info(this.logTopic, [
      'Starting process:',
      `- Path: ${program}`,
      `- Params: ${params.join(',')}`,
      `- CWD: ${folder}`,
    ]);
    try {
      accessSync(program, constants.X_OK);
      const child = spawnBound(program, params, { cwd: folder, env, stdio: 'ignore' });
      this.process = child;
      child.on('error', (error) => this.onError(error));
      child.on('exit', (code) => this.onExit(code));
    } catch (error) {
      this.onError(error as Error);
    }
  }

  #end(): Promise<void> {
    this.stopped = true;
    this.#stopping ??= this.#kill().finally(() => {
      this.#stopping = undefined;
    });
    return this.#stopping;
  }

  async #kill(): Promise<void> {
    const child = this.process;
    if (!child) {
      this.logger.warn(this.logTopic, "Couldn't stop process (already stopped)");
      return;
    }
    this.logger.info(this.logTopic, 'Stopping process');
    let hasEnded = false;
    const ended = new Promise<void>((resolve) => {
      child.once('exit', () => {
        hasEnded = true;
        resolve();
      });
    });
    child.kill('SIGTERM');
    for (let checks = 0; ; checks += 1) {
      await Promise.race([ended, wait(1000)]);
      if (hasEnded) break;
      if (checks < this.options.stopKillWait)
        this.logger.info(this.logTopic, 'Still alive, checking again...');
      else {
        this.logger.info(this.logTopic, 'Still alive, going for the SIGKILL');
        child.kill('SIGKILL');
      }
    }
    this.logger.info(this.logTopic, 'Killed successfully');
  }
}
