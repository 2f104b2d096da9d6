/** What is told to whoever watches over the application's faults. Calls return at once and never throw. */
export interface ErrorReporter {
  critical(message: string, error?: unknown): void;
  error(message: string, error?: unknown, extra?: object): void;
  warning(message: string, extra?: object): void;
  info(message: string, extra?: object): void;
  /** Fields to send with every later report; they are merged into those of earlier calls. */
  configure?(options: { payload: object }): void;
}

const consoleReporter: ErrorReporter = {
  critical: (message, error) => console.error(message, ...given(error)),
  error: (message, error, extra) => console.error(message, ...given(error), ...given(extra)),
  warning: (message, extra) => console.warn(message, ...given(extra)),
  info: (message, extra) => console.info(message, ...given(extra)),
};

let reporter = consoleReporter;

/** Each process sets its reporter once, when it starts; without an argument the console takes over again. */
export function setErrorReporter(next: ErrorReporter = consoleReporter): void {
  reporter = next;
}

export const RollbarUtil = {
  critical: (message: string, error?: unknown): void => report(() => reporter.critical(message, error)),
  error: (message: string, error?: unknown, extra?: object): void =>
    report(() => reporter.error(message, error, extra)),
  warn: (message: string, extra?: object): void => report(() => reporter.warning(message, extra)),
  warning: (message: string, extra?: object): void => report(() => reporter.warning(message, extra)),
  info: (message: string, extra?: object): void => report(() => reporter.info(message, extra)),
  configure: (options: { payload: object }): void => report(() => reporter.configure?.(options)),
};

/** What was thrown, in words. It may be an answer of the service, which has a message, too. */
export function messageOf(error: unknown): string {
  const { message } = (error ?? {}) as { message?: unknown };
  return typeof message === 'string' ? message : String(error);
}

/** One that people get to read: its message is for the log, the text of this key for them. */
export class ToldError extends Error {
  constructor(
    message: string,
    readonly textKey: string,
    readonly values: Record<string, unknown> = {},
  ) {
    super(message);
  }
}

function report(send: () => void): void {
  try {
    send();
  } catch (fault) {
    console.error('The error reporter failed', fault);
  }
}

function given(value: unknown): unknown[] {
  return value === undefined ? [] : [value];
}
