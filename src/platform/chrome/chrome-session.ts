import type { DesktopSession, Download, Off, SessionResponse } from '../desktop.ts';
import { Listeners } from '../listeners.ts';
import type { WindowSystem } from './window-system.ts';

const defaultTimeoutMs = 120_000;
const maxRedirects = 20;

/** The browser keeps one store of data, one proxy and one network for the application, whatever a session's name. */
export class ChromeSession implements DesktopSession {
  readonly downloads = new Listeners<[Download]>();
  isPermitted: (requestingUrl: string, permission: string) => boolean = () => false;
  private readonly system: WindowSystem;

  constructor(system: WindowSystem) {
    this.system = system;
  }

  async setProxy(proxy: Parameters<DesktopSession['setProxy']>[0]): Promise<void> {
    await this.system.proxy.set(proxy.proxyRules, proxy.forThisMachine);
  }

  async clearCache(): Promise<void> {
    await (await this.system.helper()).session.send('Network.clearBrowserCache');
  }

  async clearStorage(): Promise<void> {
    await this.system.sites.forget((await this.system.helper()).session);
  }

  setPermissionRule(rule: (requestingUrl: string, permission: string) => boolean): void {
    this.isPermitted = rule;
  }

  onDownload(listener: (download: Download) => void): Off {
    return this.downloads.add(listener);
  }

  onBeforeSendHeaders(
    pattern: string,
    change: (headers: Record<string, string>) => Promise<Record<string, string>>,
  ): void {
    this.system.requests.changeHeaders(pattern, change).catch((error: Error) => {
      console.error(`Headers for ${pattern} can't be changed: ${error.message}`);
    });
  }

  async fetch(url: string, init: Parameters<DesktopSession['fetch']>[1]): Promise<SessionResponse> {
    const late = new AbortController();
    const end = () => late.abort(new Error('net::ERR_TIMED_OUT'));
    const timer = init.signal ? undefined : setTimeout(end, init.timeoutMs ?? defaultTimeoutMs);
    try {
      return await this.followed(url, init, init.signal ?? late.signal);
    } finally {
      clearTimeout(timer);
    }
  }

  private async followed(
    url: string,
    init: Parameters<DesktopSession['fetch']>[1],
    stop: AbortSignal,
  ): Promise<SessionResponse> {
    const helper = await (init.ignoreCertificateErrors ? this.system.lenientHelper() : this.system.helper());
    let request = {
      url,
      method: init.method.toUpperCase(),
      headers: { accept: '*/*', ...init.headers } as Record<string, string>,
      ...(init.body === undefined ? {} : { body: Buffer.from(init.body as string) as Uint8Array }),
    };
    for (let count = 0; count <= maxRedirects; count++) {
      const answer = await helper.send(request, stop);
      const to = answer.status >= 300 && answer.status < 400 ? answer.headers.location : undefined;
      if (!to) return answer;
      request = follow(request, new URL(to, request.url), answer.status);
    }
    throw new Error('net::ERR_TOO_MANY_REDIRECTS');
  }
}

type Request = { url: string; method: string; headers: Record<string, string>; body?: Uint8Array };

/** As browsers do it: a redirected form becomes a plain request, and another origin gets no credentials. */
export function follow(request: Request, to: URL, status: number): Request {
  const isSameOrigin = new URL(request.url).origin === to.origin;
  const headers = Object.entries(request.headers).filter(
    ([name]) => isSameOrigin || !/^(authorization|cookie)$/i.test(name),
  );
  const next = { ...request, url: to.href, headers: Object.fromEntries(headers) };
  const becomesGet = status === 303 ? request.method !== 'HEAD' : status < 303 && request.method === 'POST';
  if (!becomesGet) return next;
  const { body: _, ...plain } = next;
  return { ...plain, method: 'GET' };
}
