import { join } from 'node:path';
import { isRunningInDevServer } from '../config/platform.ts';
import { desktop } from '../desktop.ts';
import { FileLogger, type LogLevel, logLevelNumbers } from './file-logger.ts';

const applicationLogger = new FileLogger();

/** For the messages of the connection to the mobile-automation server. */
export const mobileConnectionLogger = new FileLogger();

export const logsDir = (): string => join(desktop().getPath('userData'), 'Logs');

const consoleFunctions = { debug: 'debug', log: 'info', info: 'info', warn: 'warn', error: 'error' } as const;

/** From now on this process's console writes to the application's log. Gives back what ends that. */
export function startLogging(): () => void {
  const isInDevelopment = isRunningInDevServer();
  const level: LogLevel = isInDevelopment ? 'debug' : 'info';
  const { version } = desktop();
  const terminal = { ...console };
  const common = { level, version };
  const terminalLevel = logLevelNumbers[isInDevelopment ? 'debug' : 'error'];
  applicationLogger.open({ ...common, path: join(logsDir(), 'vornApp.log') }, (lineLevel, line) => {
    if (logLevelNumbers[lineLevel] >= terminalLevel) terminal[lineLevel](line);
  });
  for (const [name, lineLevel] of Object.entries(consoleFunctions)) {
    console[name as keyof typeof consoleFunctions] = applicationLogger[lineLevel];
  }
  mobileConnectionLogger.open({ ...common, path: join(logsDir(), 'mobileConnection.log') });
  return () => Object.assign(console, terminal);
}

let minimumRunnerLevel: LogLevel = 'debug';

/** Which lines of test runs reach the application's log. For hosts that run tests from a command line. */
export function setCliLogLevel(level: LogLevel): void {
  minimumRunnerLevel = level;
}

/** A line that a test run has told. Without a level it counts as the least one, and is written at "info". */
export function logRunnerLine(
  line: string,
  metadata: { logLevel?: string; [more: string]: unknown } = {},
): void {
  const { logLevel = 'debug' } = metadata;
  const content = `${line} - metadata: ${JSON.stringify(metadata)}`;
  if (!isLogLevel(logLevel)) {
    console.log(`** Runner log line ** - ${content}`);
  } else if (logLevelNumbers[logLevel] >= logLevelNumbers[minimumRunnerLevel]) {
    console[metadata.logLevel ? logLevel : 'info'](`*** Runner log line *** - ${content}`);
  }
}

const isLogLevel = (level: string): level is LogLevel => Object.hasOwn(logLevelNumbers, level);
