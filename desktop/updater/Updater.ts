/*
 * Looks for a newer release, downloads it, has its signature checked and puts it in the running
 * program's place, reporting over `send` and the log. A check leaves its release in `#found`, a
 * download turns that into a file with its hash in `#verified`, and the installation takes both,
 * so the three must be called in this order. Out of order, they end in an `update/error` message
 * and not in a rejection. Checks may overlap, and the newest wins; of downloads, one runs at a
 * time.
 */
import { rmSync, writeFileSync } from 'node:fs';
import type { Agent } from 'node:http';
import { gt } from 'semver';
import { formatBytes } from '../logging/formatBytes.ts';
import type { Logger } from '../logging/Logger.ts';
import { type DownloadOptions, download } from './download.ts';
import { findAsset, findNewestRelease, type Release } from './releases.ts';
import { hashOf, replaceProgram } from './replaceProgram.ts';
import { verifySignature } from './verifySignature.ts';

interface UpdaterOptions {
  /** The repository's address in the release API. */
  feed: string;
  publicKey: string;
  /** The running version and its file. */
  version: string;
  program: string;
  /** Where a download waits for its installation. */
  downloadedFile: string;
  agent: Agent;
  logger: Logger;
  send(channel: string, payload: unknown): void;
}

export const TOPIC = 'auto-updater';
export const yesNo = (value: unknown): string => (value ? 'Yes' : 'No');

/**
 * Bytes and milliseconds: 5 * 2 ** 20 is 5,242,880 bytes, and 120,000 ms are two minutes for the
 * whole transfer, redirects included.
 */
const TEXT = { limit: 5 * 2 ** 20, timeout: 120_000 };
const PROGRAM = { limit: 200 * 2 ** 20, timeout: 3_600_000 };
const PROGRESS_INTERVAL = 100;

export class Updater {
  readonly #options: UpdaterOptions;
  #allowPrerelease = false;
  /**
   * Stays true until a check ends that no other has overtaken, so an automatic check that
   * overtakes a manual one still answers as manual.
   */
  #isManualCheck = false;
  /**
   * The number of the newest check; one that finds another number here after waiting has been
   * overtaken and goes silent.
   */
  #lastCheck = 0;
  /**
   * Set when the newest check found something above the running version. A failed check leaves the
   * earlier find in place.
   */
  #found: Release | undefined;
  /**
   * Present while a download runs, which makes it the mark for "busy" as well as the means to
   * cancel.
   */
  #download: AbortController | undefined;
  /** The download that has passed the signature check: it is installed on request, or at quit. */
  #verified: { isPrerelease: boolean; hash: string } | undefined;

  constructor(options: UpdaterOptions) {
    this.#options = options;
  }

  get allowPrerelease(): boolean {
    return this.#allowPrerelease;
  }

  /**
   * Withdrawing the consent also drops a pre-release that already waits for installation; a
   * verified stable release stays.
   */
  set allowPrerelease(value: boolean) {
    this.#allowPrerelease = value;
    if (!value && this.#verified?.isPrerelease) this.#discard();
  }

  get isReady(): boolean {
    return this.#verified !== undefined;
  }

  async check(isManual: boolean): Promise<void> {
    const { logger, send, version: running } = this.#options;
    const turn = ++this.#lastCheck;
    this.#isManualCheck ||= isManual;
    const isManualCheck = this.#isManualCheck;
    logger.info(TOPIC, `Update checking request (manual: ${yesNo(isManualCheck)})`);
    logger.info(TOPIC, 'Checking for update');
    send('update/checking', { isManualCheck });
    try {
      const feed = JSON.parse(await this.#getText(`${this.#options.feed}/releases`));
      if (turn !== this.#lastCheck) return;
      const newest = findNewestRelease(feed, this.#allowPrerelease);
      // Without a suitable release the running version stands in. It isn't greater than itself, so
      // the check ends as "not available" with an empty date.
      const { version, releaseDate } = newest ?? { version: running, releaseDate: '' };
      const manual = `- Manual check: ${yesNo(isManualCheck)}`;
      this.#found = gt(version, running) ? newest : undefined;
      if (this.#found) {
        logger.warn(TOPIC, [
          'Update is available:',
          `- Update version: ${version}`,
          `- Release date: ${releaseDate}`,
          manual,
        ]);
        send('update/available', { version, releaseDate, files: [this.#found.file], isManualCheck });
      } else {
        logger.info(TOPIC, [
          'No new update is available:',
          `- Last version: ${version}`,
          `- Last release date: ${releaseDate}`,
          manual,
        ]);
        send('update/not-available', { version, releaseDate, isManualCheck });
      }
    } catch (error) {
      if (turn !== this.#lastCheck) return;
      this.#fail(error, { isManualCheck });
    }
    // An overtaken check has returned before this, leaving the flag to its successor.
    this.#isManualCheck = false;
  }

  async download(): Promise<void> {
    const { logger, send, downloadedFile } = this.#options;
    logger.info(TOPIC, 'Download requested');
    if (this.#download) return;
    const own = new AbortController();
    this.#download = own;
    send('update/downloading', { percent: 0, bytesPerSecond: 0, total: 0, transferred: 0 });
    try {
      // The earlier download goes first, so `isReady` is false until the new one has passed its
      // check.
      this.#discard();
      const release = this.#found;
      if (!release) throw new Error('No update was found.');
      const { version, releaseDate, file } = release;
      const content = await this.#get(file.browser_download_url, PROGRAM, own.signal, this.#reportProgress());
      logger.info(TOPIC, [
        'Update downloaded:',
        `- Last version: ${version}`,
        `- Last release date: ${releaseDate}`,
        `- Downloaded file: ${downloadedFile}`,
      ]);
      send('update/downloading', { verifying: true });
      await this.#verify(release, content, own.signal);
      // The signature check itself takes no signal, so a cancellation during it is noticed here.
      // From here to `#verified` nothing waits, and no cancellation can come between the file and
      // its hash.
      own.signal.throwIfAborted();
      writeFileSync(downloadedFile, content, { mode: 0o600 });
      this.#verified = { isPrerelease: release.isPrerelease, hash: hashOf(content) };
      send('update/downloaded', { version, releaseDate, downloadedFile });
    } catch (error) {
      logger.info(TOPIC, 'Update cancelled');
      // A cancellation is no error to report. A timeout is: it aborts the combined signal in
      // `#get`, not this one.
      if (!own.signal.aborted) this.#fail(error);
    }
    // After a cancellation another download may already own the field, and clearing it would let a
    // third start beside it.
    if (this.#download === own) this.#download = undefined;
    logger.info(TOPIC, `Is configured to auto update after app quit ${this.isReady}`);
  }

  cancel(): void {
    this.#options.logger.info(TOPIC, `Cancel update request (in progress: ${yesNo(this.#download)})`);
    this.#download?.abort();
    // Cleared at once, so a new download needn't wait until the aborted one has wound up.
    this.#download = undefined;
  }

  /** Tells whether the new program is in its place. */
  install(): boolean {
    const { program, downloadedFile } = this.#options;
    try {
      if (!this.#verified) throw new Error('No update has been verified.');
      replaceProgram(program, downloadedFile, this.#verified.hash);
      return true;
    } catch (error) {
      this.#fail(error, { isInstallation: true });
      return false;
    } finally {
      // Whether it worked or not, the file is used up: another attempt needs a new download.
      this.#discard();
    }
  }

  async #verify({ version, file }: Release, content: Buffer, signal: AbortSignal): Promise<void> {
    const { feed, publicKey, logger } = this.#options;
    try {
      // The signature is an asset of the same release, named like the program file with `.asc`
      // added.
      const record = JSON.parse(await this.#getText(`${feed}/releases/tags/v${version}`, signal));
      const asset = findAsset(record, `${file.name}.asc`);
      if (!asset) throw new Error('Signature not found.');
      const signature = await this.#getText(asset.browser_download_url, signal);
      await verifySignature({ content, signature, publicKey, version });
      logger.info(TOPIC, 'Signature of update is valid');
    } catch (error) {
      logger.error(TOPIC, `Signature check failed: ${(error as Error).message}`);
      // Passed on so that `download` stops before it writes the file.
      throw error;
    }
  }

  #reportProgress(): DownloadOptions['onProgress'] {
    const start = Date.now();
    let last = 0;
    return (transferred, total) => {
      const now = Date.now();
      // `last` starts at 0, so the first chunk is reported at once; later ones within 100 ms of a
      // report are skipped, even the final one.
      if (now - last < PROGRESS_INTERVAL) return;
      last = now;
      // An unknown total is 0, and the percentage then stays 0 instead of dividing by it.
      const percent = total && (100 * transferred) / total;
      // The added millisecond avoids a division by zero: 500,000 bytes after 999 ms give 500,000
      // per second.
      const bytesPerSecond = Math.round((1000 * transferred) / (now - start + 1));
      this.#options.logger.debug(
        TOPIC,
        `Downloading ${Math.round(percent)}% (${formatBytes(transferred)}/${formatBytes(total)})`,
      );
      this.#options.send('update/downloading', { percent, bytesPerSecond, total, transferred });
    };
  }

  #get(
    url: string,
    { limit, timeout }: typeof TEXT,
    cancel?: AbortSignal,
    onProgress?: DownloadOptions['onProgress'],
  ) {
    const signal = AbortSignal.any([AbortSignal.timeout(timeout), ...(cancel ? [cancel] : [])]);
    return download(url, { agent: this.#options.agent, limit, signal, onProgress });
  }

  async #getText(url: string, cancel?: AbortSignal): Promise<string> {
    return (await this.#get(url, TEXT, cancel)).toString();
  }

  #discard(): void {
    this.#verified = undefined;
    rmSync(this.#options.downloadedFile, { force: true });
  }

  #fail(error: unknown, step: { isManualCheck?: boolean; isInstallation?: true } = {}): void {
    this.#options.logger.error(TOPIC, `An error happened: ${error}`);
    this.#options.send('update/error', { message: (error as Error).message, ...step });
  }
}
