/*
 * Writes what the page reports to the console at once and, where a token is configured, passes
 * errors, critical messages and settings on to Rollbar. The library is loaded without anybody
 * waiting for it: calls made meanwhile hang on the same promise and go out in their order once it
 * resolves.
 */
import type Rollbar from 'rollbar';
import { type ErrorReporter, setErrorReporter } from '../../model/page/reporting.ts';
import { ERROR_REPORTING_OPTIONS, registerErrorLogging } from '../../shell/channels/error-reporting.ts';

/** Writes to the console, and sends errors to the reporting service where the deployment has a token for it. */
class PageReporter implements ErrorReporter {
  constructor(private readonly client?: Promise<Rollbar>) {}

  critical(message: string, error?: unknown): void {
    // A missing error becomes an empty array that flattens away, so the console shows no trailing
    // undefined.
    console.error(message, ...[error ?? []].flat());
    this.send(client => client.critical(message, error as Error));
  }
  error(message: string, error?: unknown, extra?: object): void {
    console.error(message, ...[error ?? [], extra ?? []].flat());
    this.send(client => client.error(message, error as Error, extra ?? {}));
  }
  warning(message: string, extra?: object): void {
    console.warn(message, ...[extra ?? []].flat());
  }
  info(message: string, extra?: object): void {
    console.info(message, ...[extra ?? []].flat());
  }
  configure({ payload }: { payload: object }): void {
    this.send(client => client.configure({ payload }));
  }

  private send(report: (client: Rollbar) => void): void {
    // Without a token there is no client and nothing happens. The catch covers a library that did
    // not load as well as a report that throws; it goes straight to the console, because the
    // reporter's own error method would end up here again.
    this.client?.then(report).catch(fault => console.warn('An error could not be reported', fault));
  }
}

/** Once, before anything can go wrong. */
export function initRollbar(): ErrorReporter {
  const { env, version, rollbarToken } = window.__vorn_envConfig;
  const reporter = new PageReporter(rollbarToken ? connect(rollbarToken, env, version) : undefined);
  registerErrorLogging();
  setErrorReporter(reporter);
  return reporter;
}

async function connect(accessToken: string, environment: string, codeVersion: string): Promise<Rollbar> {
  const { default: Client } = await import('rollbar');
  return new Client({
    ...ERROR_REPORTING_OPTIONS,
    captureIp: 'anonymize',
    accessToken,
    enabled: true,
    codeVersion,
    // What people type into the page stays there.
    scrubTelemetryInputs: true,
    payload: { ...ERROR_REPORTING_OPTIONS.payload, environment },
  });
}
