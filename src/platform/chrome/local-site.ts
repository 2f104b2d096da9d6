import { readFile } from 'node:fs/promises';
import { isIP } from 'node:net';
import { extname, join, normalize, sep } from 'node:path';

const contentTypes: Record<string, string> = {
  '.css': 'text/css',
  '.gif': 'image/gif',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.map': 'application/json',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.wasm': 'application/wasm',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
};

export interface SiteAnswer {
  status: number;
  contentType: string;
  body: Uint8Array;
}

export const textAnswer = (status: number, contentType: string, text: string): SiteAnswer => ({
  status,
  contentType,
  body: Buffer.from(text),
});

/**
 * The application's own pages, at an address that exists only inside the desktop. It is of the same site as the
 * web application, which would lose its cookies in a frame of another one.
 */
export class LocalSite {
  readonly origin: string;
  private readonly folder: string;

  constructor(webApplication: string, folder: string) {
    const address = new URL(webApplication);
    if (isIP(address.hostname.replace(/^\[|\]$/g, ''))) {
      address.port = String(((Number(address.port) || 80) % 65_535) + 1);
    } else {
      address.hostname = `desktop.${address.hostname}`;
    }
    this.origin = address.origin;
    this.folder = folder;
  }

  holds(address: string): boolean {
    return address === this.origin || address.startsWith(`${this.origin}/`);
  }

  /** Addresses without a scheme are routes of the local application. */
  addressOf(url: string, query: Record<string, string> = {}): string {
    const address = /^[a-z][a-z\d+.-]*:/i.test(url)
      ? new URL(url)
      : new URL(url.replace(/^\/*/, '/'), this.origin);
    for (const [name, value] of Object.entries(query)) address.searchParams.set(name, value);
    return address.href;
  }

  async answer(address: string): Promise<SiteAnswer> {
    const path = decodeURIComponent(new URL(address).pathname);
    const file = normalize(join(this.folder, path));
    const extension = extname(path);
    if (!file.startsWith(normalize(this.folder) + sep)) return textAnswer(404, 'text/plain', '');
    try {
      const isRoute = !(extension in contentTypes);
      const body = await readFile(isRoute ? join(this.folder, 'index.html') : file);
      return { status: 200, contentType: contentTypes[isRoute ? '.html' : extension]!, body };
    } catch {
      return textAnswer(404, 'text/plain', `${path} is not part of the application.`);
    }
  }
}
