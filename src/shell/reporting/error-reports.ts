import { platform, release } from 'node:os';
import type Rollbar from 'rollbar';
import { type ErrorReporter, RollbarUtil, setErrorReporter } from '../../model/page/reporting.ts';
import { ERROR_REPORTING_OPTIONS } from '../channels/error-reporting.ts';
import { ENV, ROLLBAR_ENABLED, ROLLBAR_TOKEN } from '../config/constants.ts';
import { desktop } from '../desktop.ts';
import { errorWithoutSecrets, recordWithoutSecrets, withoutSecrets } from '../logging/secrets.ts';

type Options = Rollbar.Configuration;
type SentLevel = 'critical' | 'error';

/** Writes every report to the log, and sends errors to the reporting service where that is switched on. */
export class ServiceReporter implements ErrorReporter {
  private client: Promise<Rollbar> | undefined;
  private readonly payloads: object[] = [];

  constructor(private readonly options: Options) {}

  critical(message: string, error?: unknown): void {
    this.send('critical', message, error);
  }
  error(message: string, error?: unknown, extra?: object): void {
    this.send('error', message, error, extra);
  }
  warning(message: string, extra?: object): void {
    console.warn(message, ...[extra ?? []].flat());
  }
  info(message: string, extra?: object): void {
    console.info(message, ...[extra ?? []].flat());
  }
  configure({ payload }: { payload: object }): void {
    this.payloads.push(payload);
    void this.client?.then(client => client.configure({ payload }));
  }

  private send(level: SentLevel, message: string, error?: unknown, extra?: object): void {
    const details = [error, extra].filter(value => value !== undefined);
    console.error(message, ...details);
    const cleaned = details.map(value =>
      value instanceof Error ? errorWithoutSecrets(value) : recordWithoutSecrets(value),
    );
    const { enabled, ignoredMessages = [] } = this.options;
    const text = `${message} ${error instanceof Error ? error.message : ''}`.toLowerCase();
    if (!enabled || ignoredMessages.some(ignored => text.includes(String(ignored).toLowerCase()))) return;
    this.client ??= this.connect();
    this.client
      .then(client => client[level](withoutSecrets(message), ...(cleaned as object[])))
      .catch(fault => console.warn('The error-reporting service could not be started', fault));
  }

  private async connect(): Promise<Rollbar> {
    const { default: Client } = await import('rollbar');
    const client = new Client({
      ...this.options,
      // What the client itself adds, such as the process's arguments.
      transform: data => void Object.assign(data, recordWithoutSecrets(data, 12)),
    });
    for (const payload of this.payloads) client.configure({ payload });
    return client;
  }
}

/** Called once, while the main process starts. */
export function configureRollbarForRazarevo(): void {
  const { payload, ...common } = ERROR_REPORTING_OPTIONS;
  setErrorReporter(
    new ServiceReporter({
      ...common,
      captureIp: 'anonymize',
      accessToken: ROLLBAR_TOKEN,
      captureUncaught: false,
      captureUnhandledRejections: false,
      codeVersion: desktop().version,
      enabled: ROLLBAR_ENABLED,
      logLevel: 'error',
      reportLevel: 'error',
      host: 'razarevo',
      payload: {
        ...payload,
        platform: 'client',
        environment: ENV,
        os: platform(),
        osRelease: release(),
        server: { root: calculateServerRoot(import.meta.filename) },
      },
    }),
  );
}

interface ReportedPerson {
  id?: string;
  name?: string;
  email?: string;
}

/** The person stays on the reports until the next log-in names another. */
export function configureRollbarForCurrentUser({ id = 'unknown', name, email }: ReportedPerson): void {
  RollbarUtil.configure({ payload: { person: { id, username: name, email } } });
}

/** The archive into which a packaged application's code is put. */
const archiveName = 'vorn-app.archive';

/** The folder that holds the archive; nothing for code that lies outside one. */
export function calculateServerRoot(path: string): string | undefined {
  const at = path.indexOf(archiveName);
  return at < 0 ? undefined : path.slice(0, at);
}
