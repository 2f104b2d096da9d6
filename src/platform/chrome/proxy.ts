import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { nowhere } from '../../chrome/flags.ts';
import type { LoginRequest } from '../desktop.ts';
import type { Session } from './connection.ts';
import { openedOnce } from './opened-once.ts';

interface ProxyServer {
  scheme: string;
  host: string;
  port?: number;
}

const manifest = {
  manifest_version: 3,
  name: 'Proxy settings of the desktop',
  version: '1.0',
  permissions: ['proxy', 'webRequest', 'webRequestAuthProvider'],
  host_permissions: ['<all_urls>'],
};

/** False when nobody hears it: then the browser asks the user itself. */
export type AnswerLogin = (
  request: LoginRequest,
  answer: (username?: string, password?: string) => void,
) => boolean;

/**
 * A proxy asks whoever comes first for a name and a password. That may be a question that the browser asks before a
 * page's own request, which only extensions are told of. What was refused once is not tried again.
 */
const hearLogins = `{
  const tried = new Set();
  globalThis.answers = new Map();
  chrome.webRequest.onAuthRequired.addListener(({ requestId, isProxy, challenger, scheme, realm }, answer) => {
    if (tried.has(requestId)) return answer({ cancel: true });
    tried.add(requestId);
    answers.set(requestId, answer);
    askForLogin(JSON.stringify({ requestId, isProxy, ...challenger, scheme, realm }));
  }, { urls: ['<all_urls>'] }, ['asyncBlocking', 'extraHeaders']);
}`;

const schemes = { http: 'proxyForHttp', https: 'proxyForHttps', ftp: 'proxyForFtp' } as const;

/** "http=host:port;https=host:port", or one address for everything; an empty text leaves it to the system's settings. */
export function proxyConfig(rules: string, isForThisMachine = false): object {
  const parts = rules.split(';').filter(rule => rule.trim());
  if (!parts.length) return { mode: 'system' };
  const servers: Record<string, ProxyServer> = {};
  for (const part of parts) {
    const [, scheme, address = ''] = /^(?:(\w+)=)?(.*)$/.exec(part.trim())!;
    const url = new URL(address.includes('://') ? address : `http://${address}`);
    const server = {
      scheme: url.protocol.slice(0, -1),
      host: url.hostname,
      ...(url.port ? { port: Number(url.port) } : {}),
    };
    servers[scheme ? (schemes[scheme as keyof typeof schemes] ?? 'fallbackProxy') : 'singleProxy'] = server;
  }
  const bypassList = [...(isForThisMachine ? ['<-loopback>'] : []), nowhere];
  return { mode: 'fixed_servers', rules: { ...servers, bypassList } };
}

/** A running browser takes another proxy only from an extension; this one has no other part. */
export class ProxySettings {
  private readonly browser: Session;
  private readonly folder: string;
  private readonly attach: (targetId: string) => Promise<Session>;
  private readonly logIn: AnswerLogin;
  private readonly page = openedOnce(() => this.open());

  constructor(
    browser: Session,
    folder: string,
    attach: (targetId: string) => Promise<Session>,
    logIn: AnswerLogin,
  ) {
    this.browser = browser;
    this.folder = folder;
    this.attach = attach;
    this.logIn = logIn;
  }

  async set(rules: string, isForThisMachine?: boolean): Promise<void> {
    const value = JSON.stringify(proxyConfig(rules, isForThisMachine));
    await evaluate(await this.page(), `chrome.proxy.settings.set({ value: ${value}, scope: 'regular' })`);
  }

  private async open(): Promise<Session> {
    mkdirSync(this.folder, { recursive: true });
    writeFileSync(join(this.folder, 'manifest.json'), JSON.stringify(manifest));
    writeFileSync(join(this.folder, 'page.html'), '<!doctype html><title>Proxy</title>');
    const { id } = await this.browser.send('Extensions.loadUnpacked', { path: this.folder });
    const { targetId } = await this.browser.send('Target.createTarget', {
      url: `chrome-extension://${id}/page.html`,
      hidden: true,
      background: true,
    });
    const page = await this.attach(targetId);
    page.on('Runtime.bindingCalled', ({ payload }) => this.asked(page, JSON.parse(payload)));
    await page.send('Runtime.enable');
    await page.send('Runtime.addBinding', { name: 'askForLogin' });
    await evaluate(page, hearLogins);
    return page;
  }

  private asked(page: Session, { requestId, ...request }: LoginRequest & { requestId: string }): void {
    const answer = (response: object) => {
      const id = JSON.stringify(requestId);
      const expression = `answers.get(${id})(${JSON.stringify(response)}); answers.delete(${id});`;
      page.tell('Runtime.evaluate', { expression });
    };
    const isHeard = this.logIn(request, (username, password = '') =>
      answer(username === undefined ? { cancel: true } : { authCredentials: { username, password } }),
    );
    if (!isHeard) answer({});
  }
}

async function evaluate(page: Session, expression: string): Promise<void> {
  const { exceptionDetails } = await page.send('Runtime.evaluate', { expression, awaitPromise: true });
  if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
}
