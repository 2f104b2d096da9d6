import { appendFileSync, mkdirSync, renameSync, statSync } from 'node:fs';
import { dirname, normalize } from 'node:path';
import { formatWithOptions } from 'node:util';
import { withoutSecrets } from './secrets.ts';

export type LogLevel = 'debug' | 'info' | 'warn' | 'error';
export const logLevelNumbers: Record<LogLevel, number> = { debug: 0, info: 1, warn: 2, error: 3 };

/** A longer file makes room for a new one; one earlier file is kept. */
const largestFileBytes = 10 * 1024 * 1024;

interface LogFile {
  path: string;
  /** Lines below it do not reach the file. */
  level: LogLevel;
  version: string;
}

/** Writes lines to a file, without secrets. What can't be written is lost: a log stops nothing. */
export class FileLogger {
  private file: LogFile | undefined;
  private size = 0;
  private echo: ((level: LogLevel, line: string) => void) | undefined;

  readonly debug = (...content: unknown[]) => this.write('debug', content);
  readonly info = (...content: unknown[]) => this.write('info', content);
  readonly warn = (...content: unknown[]) => this.write('warn', content);
  readonly error = (...content: unknown[]) => this.write('error', content);

  /** Until then lines go nowhere. `echo` is given every line that the file gets. */
  open(file: LogFile, echo?: (level: LogLevel, line: string) => void): void {
    this.file = { ...file, path: normalize(file.path) };
    this.echo = echo;
    mkdirSync(dirname(this.file.path), { recursive: true });
    this.size = statSync(this.file.path, { throwIfNoEntry: false })?.size ?? 0;
    this.info('App starting...');
  }

  private write(level: LogLevel, content: unknown[]): void {
    const { file } = this;
    if (!file || logLevelNumbers[level] < logLevelNumbers[file.level]) return;
    const text = withoutSecrets(
      formatWithOptions({ depth: 5, compact: true, breakLength: Number.POSITIVE_INFINITY }, ...content),
    );
    const line = `[${timeStamp(new Date())}] (${file.version}) [${level}] ${text}`;
    this.echo?.(level, line);
    try {
      if (this.size > largestFileBytes) {
        renameSync(file.path, `${file.path}.old`);
        this.size = 0;
      }
      appendFileSync(file.path, `${line}\n`, { mode: 0o600 });
      this.size += line.length;
    } catch {
      // A full disk must not end the application, and there is nowhere else to say so.
    }
  }
}

function timeStamp(time: Date): string {
  const digits = (value: number, count = 2) => String(value).padStart(count, '0');
  const day = [digits(time.getFullYear(), 4), digits(time.getMonth() + 1), digits(time.getDate())].join('-');
  const clock = [time.getHours(), time.getMinutes(), time.getSeconds()].map(part => digits(part)).join(':');
  return `${day} ${clock}.${digits(time.getMilliseconds(), 3)}`;
}
