/*
 * Turns a level, a topic and a message into lines of text for the console, a log file, or both.
 * The constructor fixes the threshold and opens the file once. After that the shortcut methods
 * lead to log, which filters by level and fills in the format, and from there to write, which puts
 * the line out. The file descriptor is shared state: while it is undefined, write leaves the file
 * out.
 */
import { closeSync, openSync, writeSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';

/**
 * The order carries meaning: a level's index is its rank, so a new level has to stand where its
 * weight belongs.
 */
const LEVELS = ['mute', 'error', 'warn', 'info', 'debug'] as const;

export type LogLevel = (typeof LEVELS)[number];

export interface LoggerOptions {
  colors: boolean;
  writeToConsole: boolean;
  writeToDisk: boolean;
  /** "%ts" and "%dt" in it stand for the time when the file is opened. */
  outputFile: string;
  outputPath: string;
  /**
   * May hold %dt, %ts, %lvl, %top and %msg; the first occurrence of each is replaced. With an
   * empty format, log writes nothing.
   */
  logFormat: string;
}

const DEFAULTS: LoggerOptions = {
  colors: true,
  writeToConsole: true,
  writeToDisk: false,
  outputFile: 'brenik-orvel-log-%ts.txt',
  outputPath: homedir() || process.cwd(),
  logFormat: '%dt - %lvl(%top): %msg',
};

const RESET = '\x1b[0m';
const BOLD = '\x1b[1m';
const RED = '\x1b[31m';

/** The colour of the level's own word; an error is red as a whole. */
const WORD_COLORS: Partial<Record<string, string>> = {
  warn: '\x1b[33m',
  info: '\x1b[34m',
  debug: '\x1b[36m',
};

/** Replaces the first occurrence, whatever the value contains. */
const fill = (template: string, placeholder: string, value: string) =>
  template.replace(placeholder, () => value);

/** Writes levelled lines to the console and, when asked to, to a file. */
export class Logger {
  /** The open log file. */
  stream: number | undefined;
  readonly options: LoggerOptions;
  /**
   * From 0 for mute to 4 for debug; an unknown name gives -1, which silences the four shortcut
   * methods just as mute does.
   */
  readonly logLevel: number;

  constructor(level: string, options: Partial<LoggerOptions> = {}) {
    this.logLevel = LEVELS.indexOf(level as LogLevel);
    this.options = { ...DEFAULTS, ...options };
    const { writeToDisk, outputFile, outputPath } = this.options;
    if (this.logLevel <= 0 || !writeToDisk) return;
    if (!outputFile || !outputPath) {
      const [name, value] = outputFile ? ['outputPath', outputPath] : ['outputFile', outputFile];
      this.error('logger', `Can't write log to file because ${name} is not properly set (${value})`);
      return;
    }
    try {
      // An existing file is appended to; a new one can be read and written by its owner alone.
      this.stream = openSync(join(outputPath, this.format(outputFile)), 'a', 0o600);
    } catch (error) {
      this.error('logger', `Can't write log to file (${(error as Error).message})`);
    }
  }

  get level(): string {
    return LEVELS[this.logLevel] ?? '';
  }

  log(level: string, topic: string, message: string | string[]): void {
    const { writeToConsole, writeToDisk, logFormat } = this.options;
    if ((!writeToConsole && !writeToDisk) || !logFormat) return;
    // At info, rank 3, a debug line of rank 4 stops here, while a warn line of rank 2 goes on.
    if (this.logLevel < LEVELS.indexOf(level as LogLevel)) return;
    for (const msg of [message].flat())
      this.write(level, this.format(logFormat, { lvl: level.toUpperCase(), top: topic, msg }));
  }

  error(topic: string, message: string | string[]): void {
    this.log('error', topic, message);
  }

  warn(topic: string, message: string | string[]): void {
    this.log('warn', topic, message);
  }

  info(topic: string, message: string | string[]): void {
    this.log('info', topic, message);
  }

  debug(topic: string, message: string | string[]): void {
    this.log('debug', topic, message);
  }

  write(level: string, line: string): void {
    if (this.options.writeToConsole) console.log(this.options.colors ? this.color(level, line) : line);
    if (this.stream === undefined) return;
    try {
      writeSync(this.stream, `${line}\n`);
    } catch (error) {
      // Closing comes first: the error below passes through write again, and with the file still
      // open it would fail there over and over.
      this.exit();
      this.error('logger', `The log file can't be written any more (${(error as Error).message})`);
    }
  }

  format(template: string, values: { lvl?: string; top?: string; msg?: string } = {}): string {
    const now = new Date();
    // The message comes last: it may itself contain what looks like a placeholder.
    const { msg, ...rest } = values;
    // Both times come from one reading of the clock. A value that is undefined leaves its
    // placeholder in the text.
    const parts = { ...rest, dt: now.toISOString(), ts: `${now.getTime()}`, msg };
    return Object.entries(parts).reduce(
      (text, [name, value]) => (value === undefined ? text : fill(text, `%${name}`, value)),
      template,
    );
  }

  color(level: string, line: string): string {
    const word = level.toUpperCase();
    // The reset after the word ends the red as well, so red is switched on again for the rest of
    // the line.
    if (level === 'error') return `${RED}${fill(line, word, `${BOLD}${word}${RESET}${RED}`)}${RESET}`;
    const color = WORD_COLORS[level];
    return color ? fill(line, word, `${BOLD}${color}${word}${RESET}`) : line;
  }

  /** Closes the file; later lines go to the console only. */
  exit(): void {
    // A second call does nothing. The number has to be forgotten after closing, since the system
    // may give it to the next file opened.
    if (this.stream !== undefined) closeSync(this.stream);
    this.stream = undefined;
  }
}
