import { type Dispatcher, fetch, ProxyAgent } from 'undici';
import { fieldsOf, messageOf } from '../../model/page/index.ts';
import type { AutomationServerProxy, ConnectionLog } from './contract.ts';

export type Method = 'GET' | 'POST' | 'DELETE';

/** What the automation server refused, with its own word for the kind of error: "no such element" and the like. */
export class ServerError extends Error {
  constructor(
    readonly kind: string,
    message: string,
  ) {
    super(message);
  }

  /** No second try will help. */
  get isUnsupported(): boolean {
    return ['unknown command', 'unknown method', 'unsupported operation'].includes(this.kind);
  }
}

/** The server or its session is not there any more. */
class DeviceGone extends Error {
  constructor(reason: string) {
    super(`ECONNREFUSED: the device does not answer any more (${reason})`);
  }
}

interface ServerAddress {
  url: string;
  headers?: Record<string, string>;
  proxy?: AutomationServerProxy | undefined;
  log?: ConnectionLog | undefined;
}

/** The mirrored screen asks for them all the time. */
const unworthy = /\/screenshot$/;

const longestAnswerMs = 5 * 60 * 1000;
/** Nobody waits so long for the end of a session. */
const longestEndMs = 30_000;

/** Speaks JSON with one automation server, which wraps every answer in {value}. */
export class ServerConnection {
  private readonly dispatcher: Dispatcher | undefined;

  constructor(private readonly address: ServerAddress) {
    this.dispatcher = address.proxy && new ProxyAgent(proxyOptions(address.proxy));
  }

  /** What was sent is not logged: it may be a password. */
  async call<Value>(method: Method, path: string, body?: object, signal?: AbortSignal): Promise<Value> {
    const { log } = this.address;
    const started = performance.now();
    const tell = (level: 'debug' | 'error', outcome: string) =>
      log?.(
        level,
        `${method} ${path.replace(/^\/session\/[^/]+/, '')} ${outcome} after ${Math.round(performance.now() - started)} ms`,
      );
    try {
      const value = await this.ask<Value>(method, path, body, signal);
      if (!unworthy.test(path)) tell('debug', 'answered');
      return value;
    } catch (error) {
      tell('error', `failed (${messageOf(error)})`);
      throw error;
    }
  }

  private async ask<Value>(
    method: Method,
    path: string,
    body?: object,
    signal?: AbortSignal,
  ): Promise<Value> {
    const { url, headers } = this.address;
    const limit = AbortSignal.timeout(method === 'DELETE' ? longestEndMs : longestAnswerMs);
    const response = await fetch(`${url}${path}`, {
      method,
      headers: { 'content-type': 'application/json; charset=utf-8', ...headers },
      signal: AbortSignal.any([limit, ...(signal ? [signal] : [])]),
      ...(method === 'POST' && { body: JSON.stringify(body ?? {}) }),
      ...(this.dispatcher && { dispatcher: this.dispatcher }),
    }).catch(error => {
      // Nobody waits any more, and the reason is known.
      signal?.throwIfAborted();
      throw connectionError(error);
    });
    const { value } = (await response.json().catch(() => {
      signal?.throwIfAborted();
      return { value: undefined };
    })) as { value: unknown };
    if (response.ok) return value as Value;
    const refusal = fieldsOf(value);
    const kind = String(refusal.error ?? response.statusText);
    const message = String(refusal.message ?? `The automation server answered ${response.status}.`);
    throw kind === 'invalid session id' ? new DeviceGone(kind) : new ServerError(kind, message);
  }

  async close(): Promise<void> {
    await this.dispatcher?.close();
  }
}

/** "fetch failed" says nothing: the reason is inside. */
function connectionError(error: unknown): Error {
  const { cause } = error as { cause?: { code?: string } };
  const code = cause?.code ?? '';
  return /^(ECONN|EPIPE|UND_ERR_SOCKET)/.test(code)
    ? new DeviceGone(code)
    : new Error(cause ? `${messageOf(error)}: ${messageOf(cause)}` : messageOf(error));
}

function proxyOptions({ host, port, credentials }: AutomationServerProxy) {
  const token =
    credentials && Buffer.from(`${credentials.username}:${credentials.password}`).toString('base64');
  return { uri: `http://${host}:${port}`, ...(token && { token: `Basic ${token}` }) };
}
