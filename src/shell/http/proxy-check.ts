import { DEFAULT_SSL_VERIFY_SETTING } from '../channels/settings.ts';
import { BASE_API_URL } from '../config/constants.ts';
import { withoutSecrets } from '../logging/secrets.ts';
import { type HttpClient, HttpError } from './http-client.ts';
import { getVornApiClient } from './service-client.ts';

const longestCheckMs = 15_000;

interface ConnectionProblem {
  /** "credentials": the proxy asks for others. "noWay": the proxy did not reach the address. */
  reason: 'credentials' | 'noWay' | 'noAnswer';
  detail: string;
}

/** Answers that a proxy gives itself when it lets nothing through. */
const proxyAnswers: Record<number, ConnectionProblem['reason']> = {
  407: 'credentials',
  502: 'noWay',
  503: 'noWay',
  504: 'noWay',
};

/** What keeps a client from an address; nothing when any answer comes back from there. */
export async function connectionProblem(
  client: HttpClient,
  url: string,
): Promise<ConnectionProblem | undefined> {
  try {
    await client.get(url, { timeoutMs: longestCheckMs });
    return undefined;
  } catch (error) {
    if (!(error instanceof HttpError)) throw error;
    const { message, response } = error;
    const reason = proxyAnswers[response?.status ?? proxyStatus(message)];
    return reason || !response ? { reason: reason ?? 'noAnswer', detail: message } : undefined;
  }
}

/** The client tells a proxy's refusal only in its error's text. */
function proxyStatus(message: string): number {
  if (/proxy authentication required/i.test(message)) return 407;
  return Number(/^Proxy response \((\d+)\)/.exec(message)?.[1]);
}

/**
 * Tries the proxy as it was typed and with either scheme in front, and tells the log which form works.
 * For hosts that check a proxy before they keep it.
 */
export async function validateProxy(value: string): Promise<string> {
  const variants = [
    { name: 'default', prefix: '', reason: 'Resolved proxy value invalid' },
    { name: 'https:', prefix: 'https://', reason: 'Prepending HTTPS proxy value invalid' },
    { name: 'http:', prefix: 'http://', reason: 'Prepending HTTP proxy value invalid' },
  ];
  for (const { name, prefix, reason } of variants) {
    const options = { proxyUrlOverride: prefix + value, sslVerifyOverride: DEFAULT_SSL_VERIFY_SETTING };
    try {
      if (!(await connectionProblem(getVornApiClient(undefined, options).httpClient, BASE_API_URL))) {
        console.log(`Proxy auto-validation successful for [${name}] URL variant`);
        break;
      }
    } catch (error) {
      console.log(`Proxy auto-validation: ${reason}: ${withoutSecrets(String(error))}`);
    }
  }
  return value;
}
