import { randomBytes } from 'node:crypto';
import { rmSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { createServer, type Server, type ServerResponse } from 'node:http';
import { createRequire } from 'node:module';
import type { AddressInfo } from 'node:net';
import { basename, dirname, extname, join, normalize } from 'node:path';
import { createTemporaryFolder } from '../chrome/profile.ts';
import type { PdfServerContext } from '../contract.ts';
import { viewerPage } from './viewer-page.ts';

const contentTypes: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.pdf': 'application/pdf',
  '.wasm': 'application/wasm',
};

/** Serves a folder's PDFs to this machine, with a page that shows them as text that steps can find and assert on. */
export class PdfServer implements PdfServerContext {
  readonly directoryPath = createTemporaryFolder();
  viewerBaseUrl = '';
  /** Other accounts of this machine reach the server, too, and don't know it. */
  private readonly key = randomBytes(16).toString('hex');
  private starting: Promise<void> | undefined;
  private server: Server | undefined;

  start(): Promise<void> {
    this.starting ??= this.listen();
    return this.starting;
  }

  async stop(): Promise<void> {
    await this.starting?.catch(() => {});
    this.server?.closeAllConnections();
    await new Promise<void>(resolve => (this.server ? this.server.close(() => resolve()) : resolve()));
    rmSync(this.directoryPath, { recursive: true, force: true });
  }

  private async listen(): Promise<void> {
    const engine = dirname(createRequire(import.meta.url).resolve('pdfjs-dist/package.json'));
    let host = '';
    this.server = createServer((request, response) => {
      // Pages of other sites may not reach it under a name of their own.
      if (request.headers.host !== host) return void response.writeHead(403).end();
      this.answer(new URL(request.url ?? '/', `http://${host}`), engine, response).catch(() =>
        response.writeHead(404).end('There is no such file.'),
      );
    });
    await new Promise<void>((resolve, reject) => {
      this.server!.once('error', reject).listen(0, '127.0.0.1', resolve);
    });
    host = `127.0.0.1:${(this.server.address() as AddressInfo).port}`;
    this.viewerBaseUrl = `http://${host}/${this.key}/viewer`;
  }

  private async answer({ pathname }: URL, engine: string, response: ServerResponse): Promise<void> {
    const [, area, ...rest] = decodeURIComponent(pathname).split('/');
    if (area !== 'engine' && area !== this.key) return void response.writeHead(403).end();
    if (area === this.key && rest[0] === 'viewer') return send(response, '.html', viewerPage);
    // Whatever an address says, it does not lead out of either folder.
    const path =
      area === 'engine'
        ? join(engine, normalize(`/${rest.join('/')}`))
        : join(this.directoryPath, basename(pathname));
    send(response, extname(path).toLowerCase(), await readFile(path));
  }
}

function send(response: ServerResponse, type: string, body: string | Buffer): void {
  response.writeHead(200, { 'content-type': contentTypes[type] ?? 'application/octet-stream' }).end(body);
}
