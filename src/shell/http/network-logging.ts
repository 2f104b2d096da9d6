import type { Fetch, RequestSettings } from '../../api/client/index.ts';
import { type LoggingSettings, LoggingType } from '../channels/settings.ts';
import { recordWithoutSecrets } from '../logging/secrets.ts';
import { getLoggingSettings } from '../settings/settings.ts';

const longestBody = 2000;

let current: LoggingSettings | undefined;

/** Applies at once, to every client. */
export function liveUpdateLoggingSettings(settings: LoggingSettings): void {
  current = { ...getLoggingSettings(), ...settings };
}

/** Tells the log of requests and answers as far as the logging settings ask for it. */
export function withNetworkLogging(fetch: Fetch): Fetch {
  return async (url, init) => {
    current ??= getLoggingSettings();
    const { networkRequests, networkResponses } = current;
    const request = `${init?.method ?? 'GET'} ${url}`;
    tell(networkRequests, `[Network] ${request}`, () => requestDetails(init));
    const started = performance.now();
    try {
      const response = await fetch(url, init);
      const duration = `${Math.round(performance.now() - started)} ms`;
      const details = networkResponses === LoggingType.verbose ? await responseDetails(response) : undefined;
      tell(networkResponses, `[Network] ${response.status} for ${request} after ${duration}`, () => details);
      return response;
    } catch (error) {
      tell(networkResponses, `[Network] No answer for ${request}: ${error}`);
      throw error;
    }
  };
}

function tell(level: LoggingType | undefined, line: string, details: () => unknown = () => undefined): void {
  if (level === LoggingType.verbose) console.info(line, recordWithoutSecrets(details()) ?? '');
  if (level === LoggingType.info) console.info(line);
}

const requestDetails = (init: RequestSettings | undefined) => ({
  headers: init?.headers,
  body: typeof init?.body === 'string' ? readable(init.body) : undefined,
});

async function responseDetails(response: Response) {
  const isText = /json|text|urlencoded/.test(response.headers.get('content-type') ?? '');
  return {
    headers: Object.fromEntries(response.headers),
    body: isText ? readable(await response.clone().text()) : undefined,
  };
}

/** As a record where it is one, so that its secret fields can be told by their names. */
function readable(body: string): unknown {
  if (body.length > longestBody) return `${body.length} characters`;
  try {
    return JSON.parse(body);
  } catch {
    return body;
  }
}
