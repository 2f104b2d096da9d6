import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { nowhere } from '../../chrome/flags.ts';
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
  permissions: ['proxy'],
};

const schemes = { http: 'proxyForHttp', https: 'proxyForHttps', ftp: 'proxyForFtp' } as const;

/** "http=host:port;https=host:port", or one address for everything; an empty text leaves it to the system's settings. */
export function proxyConfig(rules: string): object {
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
  // The application's other connections go through the proxy whatever the host, and so do the browser's.
  return { mode: 'fixed_servers', rules: { ...servers, bypassList: ['<-loopback>', nowhere] } };
}

/** A running browser takes another proxy only from an extension; this one has no other part. */
export class ProxySettings {
  private readonly browser: Session;
  private readonly folder: string;
  private readonly attach: (targetId: string) => Promise<Session>;
  private readonly page = openedOnce(() => this.open());

  constructor(browser: Session, folder: string, attach: (targetId: string) => Promise<Session>) {
    this.browser = browser;
    this.folder = folder;
    this.attach = attach;
  }

  async set(rules: string): Promise<void> {
    const value = JSON.stringify(proxyConfig(rules));
    const page = await this.page();
    const { exceptionDetails } = await page.send('Runtime.evaluate', {
      expression: `chrome.proxy.settings.set({ value: ${value}, scope: 'regular' })`,
      awaitPromise: true,
    });
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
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
    return this.attach(targetId);
  }
}
