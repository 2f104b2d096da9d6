import type { Protocol } from 'puppeteer-core';
import type { Session } from './connection.ts';
import { type LocalSite, type SiteAnswer, textAnswer } from './local-site.ts';

type Paused = Protocol.Fetch.RequestPausedEvent;
type Headers = Record<string, string>;

/** A request of the main process that the browser's network stack carries out in its place. */
export interface OutgoingRequest {
  url: string;
  method: string;
  headers: Headers;
  body?: Uint8Array;
  answered(answer: { status: number; statusText: string; headers: Headers; body: Uint8Array }): void;
  failed(error: Error): void;
}

export interface RequestListeners {
  /** A page's blocking send, by its frame and the origin of its document; undefined when nobody may speak there. */
  blockingSend(frameId: string, origin: string, text: string): string | undefined;
  /** False for a document that has no business in the frame: what stands there stays. */
  mayShow(frameId: string, url: string): boolean;
  /** Whether the frame is one of the application's: no header may keep its page out of it. */
  isOwnFrame(frameId: string): boolean;
  documentFailed(frameId: string, trouble: { code: number; description: string }): void;
  own(path: string): Promise<SiteAnswer | undefined>;
}

/** The browser's reasons for a document that did not come, in the numbers and names that its users know. */
const troubles: Record<Protocol.Network.ErrorReason, [code: number, description: string]> = {
  Failed: [-2, 'ERR_FAILED'],
  Aborted: [-3, 'ERR_ABORTED'],
  TimedOut: [-7, 'ERR_TIMED_OUT'],
  AccessDenied: [-10, 'ERR_ACCESS_DENIED'],
  BlockedByClient: [-20, 'ERR_BLOCKED_BY_CLIENT'],
  BlockedByResponse: [-27, 'ERR_BLOCKED_BY_RESPONSE'],
  ConnectionClosed: [-100, 'ERR_CONNECTION_CLOSED'],
  ConnectionReset: [-101, 'ERR_CONNECTION_RESET'],
  ConnectionRefused: [-102, 'ERR_CONNECTION_REFUSED'],
  ConnectionAborted: [-103, 'ERR_CONNECTION_ABORTED'],
  ConnectionFailed: [-104, 'ERR_CONNECTION_FAILED'],
  NameNotResolved: [-105, 'ERR_NAME_NOT_RESOLVED'],
  InternetDisconnected: [-106, 'ERR_INTERNET_DISCONNECTED'],
  AddressUnreachable: [-109, 'ERR_ADDRESS_UNREACHABLE'],
};

const entries = (headers: Headers) => Object.entries(headers).map(([name, value]) => ({ name, value }));

/** Everything that the desktop has to do with its pages' requests: one place where the browser stops them. */
export class Requests {
  private readonly browser: Session;
  private readonly site: LocalSite;
  private readonly listeners: RequestListeners;
  private readonly headerRules = new Map<string, (headers: Headers) => Promise<Headers>>();
  private readonly outgoing = new Map<string, OutgoingRequest>();
  private lastOutgoing = 0;

  constructor(browser: Session, site: LocalSite, listeners: RequestListeners) {
    this.browser = browser;
    this.site = site;
    this.listeners = listeners;
    browser.on('Fetch.requestPaused', paused => {
      this.handle(paused).catch((error: Error) => {
        if (!browser.isClosed)
          console.error(`A request was lost (${new URL(paused.request.url).origin}): ${error.message}`);
        browser
          .send('Fetch.failRequest', { requestId: paused.requestId, errorReason: 'Failed' })
          .catch(() => {});
      });
    });
  }

  async start(): Promise<void> {
    await this.browser.send('Fetch.enable', {
      patterns: [
        { urlPattern: `${this.site.origin}/*` },
        { urlPattern: '*', resourceType: 'Document' },
        { urlPattern: '*', resourceType: 'Document', requestStage: 'Response' },
        ...[...this.headerRules.keys()].map(urlPattern => ({ urlPattern })),
      ],
    });
  }

  /** One rule for each pattern; `*` stands for any text. */
  async changeHeaders(pattern: string, change: (headers: Headers) => Promise<Headers>): Promise<void> {
    const isNew = !this.headerRules.has(pattern);
    this.headerRules.set(pattern, change);
    if (isNew) await this.start();
  }

  /** The address to ask for in a page of the application, so that the browser sends `request` in its place. */
  replace(request: OutgoingRequest): string {
    const path = `/.desktop/request/${++this.lastOutgoing}`;
    this.outgoing.set(path, request);
    return path;
  }

  /** Nobody waits for its answer any more. */
  forget(request: OutgoingRequest): void {
    for (const [key, held] of this.outgoing) if (held === request) this.outgoing.delete(key);
  }

  private async handle(paused: Paused): Promise<void> {
    const { requestId, request, responseStatusCode, responseErrorReason } = paused;
    const outgoing = this.outgoing.get(requestId);
    if (outgoing) return this.finish(paused, outgoing);
    if (responseStatusCode !== undefined || responseErrorReason) return this.showDocument(paused);
    if (paused.resourceType === 'Document' && !this.listeners.mayShow(paused.frameId, request.url)) {
      await this.browser.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' });
      return;
    }
    if (this.site.holds(request.url)) return this.answerLocally(paused);
    const headers = await this.headersFor(request.url, request.headers);
    await this.browser.send('Fetch.continueRequest', {
      requestId,
      ...(headers ? { headers: entries(headers) } : {}),
    });
  }

  private async headersFor(url: string, headers: Headers): Promise<Headers | undefined> {
    for (const [pattern, change] of this.headerRules) {
      const expression = pattern.replace(/[.+?^${}()|[\]\\]/g, '\\$&').replaceAll('*', '.*');
      if (new RegExp(`^${expression}$`).test(url)) return change({ ...headers });
    }
    return undefined;
  }

  private async answerLocally({ requestId, request, frameId }: Paused): Promise<void> {
    const path = new URL(request.url).pathname;
    const outgoing = this.outgoing.get(path);
    if (outgoing) {
      this.outgoing.delete(path);
      this.outgoing.set(requestId, outgoing);
      const headers = (await this.headersFor(outgoing.url, outgoing.headers)) ?? outgoing.headers;
      await this.browser.send('Fetch.continueRequest', {
        requestId,
        url: outgoing.url,
        method: outgoing.method,
        headers: entries(headers),
        interceptResponse: true,
        ...(outgoing.body ? { postData: Buffer.from(outgoing.body).toString('base64') } : {}),
      });
      return;
    }
    let answer: SiteAnswer | undefined;
    if (path === '/.desktop/send') {
      const text = this.listeners.blockingSend(frameId, request.headers.Origin ?? '', sentText(request));
      answer =
        text === undefined ? textAnswer(403, 'text/plain', '') : textAnswer(200, 'application/json', text);
    } else if (path.startsWith('/.desktop/')) {
      answer = (await this.listeners.own(path)) ?? textAnswer(404, 'text/plain', '');
    }
    const { status, contentType, body } = answer ?? (await this.site.answer(request.url));
    await this.browser.send('Fetch.fulfillRequest', {
      requestId,
      responseCode: status,
      responseHeaders: entries({ 'content-type': contentType }),
      body: Buffer.from(body).toString('base64'),
    });
  }

  /** A document on its way into a frame. Headers that forbid framing would keep the web application out. */
  private async showDocument(paused: Paused): Promise<void> {
    const { requestId, frameId, responseErrorReason, responseStatusCode = 0, responseHeaders = [] } = paused;
    if (responseErrorReason) {
      const [code, description] = troubles[responseErrorReason];
      if (responseErrorReason !== 'Aborted') this.listeners.documentFailed(frameId, { code, description });
      await this.browser.send('Fetch.continueRequest', { requestId });
      return;
    }
    // Most proxies have only an empty page to show to those whom they do not know.
    if (responseStatusCode === 407 && this.listeners.isOwnFrame(frameId)) {
      this.listeners.documentFailed(frameId, { code: -127, description: 'ERR_PROXY_AUTH_REQUESTED' });
      await this.browser.send('Fetch.failRequest', { requestId, errorReason: 'AccessDenied' });
      return;
    }
    const isRedirect = responseStatusCode >= 300 && responseStatusCode < 400;
    const headers =
      isRedirect || !this.listeners.isOwnFrame(frameId) ? responseHeaders : allowFraming(responseHeaders);
    if (
      headers.length === responseHeaders.length &&
      headers.every((header, at) => header === responseHeaders[at])
    ) {
      await this.browser.send('Fetch.continueRequest', { requestId });
      return;
    }
    const { body, base64Encoded } = await this.browser.send('Fetch.getResponseBody', { requestId });
    await this.browser.send('Fetch.fulfillRequest', {
      requestId,
      responseCode: responseStatusCode,
      responseHeaders: headers,
      body: base64Encoded ? body : Buffer.from(body).toString('base64'),
    });
  }

  private async finish(paused: Paused, request: OutgoingRequest): Promise<void> {
    const { requestId, responseErrorReason, responseStatusCode: status = 0 } = paused;
    this.outgoing.delete(requestId);
    if (responseErrorReason) {
      request.failed(new Error(`net::${troubles[responseErrorReason][1]}`));
      await this.browser.send('Fetch.failRequest', { requestId, errorReason: responseErrorReason });
      return;
    }
    const headers: Headers = {};
    for (const { name, value } of paused.responseHeaders ?? []) {
      const key = name.toLowerCase();
      headers[key] = headers[key] === undefined ? value : `${headers[key]}, ${value}`;
    }
    const hasBody = status !== 204 && (status < 300 || status >= 400);
    const { body, base64Encoded } = hasBody
      ? await this.browser.send('Fetch.getResponseBody', { requestId })
      : { body: '', base64Encoded: false };
    request.answered({
      status,
      statusText: paused.responseStatusText ?? '',
      headers,
      body: Buffer.from(body, base64Encoded ? 'base64' : 'utf8'),
    });
    await this.browser.send('Fetch.fulfillRequest', { requestId, responseCode: 204 });
  }
}

const sentText = ({ postDataEntries = [] }: Protocol.Network.Request) =>
  Buffer.concat(postDataEntries.map(({ bytes = '' }) => Buffer.from(bytes, 'base64'))).toString();

function allowFraming(headers: Protocol.Fetch.HeaderEntry[]): Protocol.Fetch.HeaderEntry[] {
  return headers
    .filter(({ name }) => name.toLowerCase() !== 'x-frame-options')
    .map(header => {
      if (header.name.toLowerCase() !== 'content-security-policy' || !/frame-ancestors/i.test(header.value))
        return header;
      const rules = header.value.split(';').filter(rule => !/^\s*frame-ancestors\b/i.test(rule));
      return { name: header.name, value: rules.join(';') };
    });
}
