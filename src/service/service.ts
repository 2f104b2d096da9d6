import { chmodSync, mkdirSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import type { AddressInfo } from 'node:net';
import { extname, join } from 'node:path';
import { serve } from '@hono/node-server';
import { Hono } from 'hono';
import { cors } from 'hono/cors';
import { answerFailure, refuse } from './answers.ts';
import { restApi } from './api/rest-api.ts';
import { Files } from './files.ts';
import { writeFirstRecords } from './first-records.ts';
import { identityProvider } from './identity/provider.ts';
import { type TokenLifetimes, Tokens } from './identity/tokens.ts';
import { mailRoutes } from './mailboxes.ts';
import { Records } from './records.ts';

export interface ServiceOptions {
  dataFolder: string;
  /** The built web application. */
  webApplicationFolder: string;
  /** Texts by language, release metadata and the like, served as they are. */
  staticFolder: string;
  /** The sample shop, a site to train tests on. */
  sampleShopFolder: string;
  port?: number;
  lifetimes?: TokenLifetimes;
}

/** The addresses under which the running service answers. */
export interface ServiceAddresses {
  api: string;
  identity: string;
  clientId: string;
  webApplication: string;
  localPages: string;
  staticFiles: string;
  updates: string;
  sampleShop: string;
}

export interface RunningService {
  addresses: ServiceAddresses;
  close(): Promise<void>;
}

const clientId = 'vorn-desktop-local-01';
const defaultLifetimes: TokenLifetimes = { accessSeconds: 60 * 60, refreshSeconds: 30 * 24 * 60 * 60 };

const contentTypes: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.woff2': 'font/woff2',
  '.pdf': 'application/pdf',
};

/** One port on the loopback interface; what is served depends on the host name and the path. */
export async function startService(options: ServiceOptions): Promise<RunningService> {
  mkdirSync(options.dataFolder, { recursive: true });
  chmodSync(options.dataFolder, 0o700);
  const records = new Records(join(options.dataFolder, 'service.sqlite'));
  writeFirstRecords(records);
  const tokens = await Tokens.open(records, options.lifetimes ?? defaultLifetimes);

  const root = new Hono();
  const server = serve({
    fetch: request => root.fetch(request),
    hostname: '127.0.0.1',
    port: options.port ?? 0,
  });
  await new Promise<void>((resolve, reject) => server.once('listening', resolve).once('error', reject)).catch(
    error => {
      records.close();
      throw error;
    },
  );
  const port = (server.address() as AddressInfo).port;
  const plain = `http://127.0.0.1:${port}`;
  const addresses: ServiceAddresses = {
    api: `${plain}/api`,
    identity: `${plain}/identity`,
    clientId,
    webApplication: `http://app.localhost:${port}`,
    localPages: `http://desktop.app.localhost:${port}`,
    staticFiles: `${plain}/static`,
    updates: `${plain}/static/updates`,
    sampleShop: `http://shop.localhost:${port}`,
  };

  const files = new Files(records, join(options.dataFolder, 'files'), `${plain}/files`);
  const ownOrigins = [addresses.webApplication, addresses.localPages, plain];
  const mailAddress = `http://mail.localhost:${port}`;
  const ownHosts = new Set(
    [...ownOrigins, addresses.sampleShop, mailAddress].map(address => new URL(address).host),
  );

  // A foreign page may neither reach the service under a name of its own nor from its own origin.
  root.use(async (context, next) => {
    if (!ownHosts.has(context.req.header('host') ?? '')) refuse(403, 'This host name is not served.');
    await next();
  });
  root.use(async (context, next) => {
    const origin = context.req.header('origin');
    const openHosts = [addresses.sampleShop, mailAddress].map(address => new URL(address).host);
    const isOpen = openHosts.includes(context.req.header('host') ?? '');
    if (origin && origin !== 'null' && !ownOrigins.includes(origin) && !isOpen) {
      refuse(403, 'Pages of this origin are not served.');
    }
    await next();
  });
  root.use(cors({ origin: ownOrigins, exposeHeaders: ['ETag'] }));
  root.onError(answerFailure);

  const api = restApi({ records, tokens, files, databaseFolder: join(options.dataFolder, 'databases') });
  api.onError(answerFailure);
  const shop = folder(options.sampleShopFolder);
  const webApplication = folder(options.webApplicationFolder, 'index.html');

  const mail = mailRoutes(records, mailAddress);
  mail.onError(answerFailure);
  root.use(async (context, next) => {
    if (context.req.header('host') === new URL(mailAddress).host) return mail.fetch(context.req.raw);
    if (context.req.header('host') !== new URL(addresses.sampleShop).host) return next();
    return shop(new URL(context.req.url).pathname);
  });
  root.route('/api/v1', api);
  root.route('/api', api);
  root.route('/files', files.routes());
  root.route(
    '/identity',
    identityProvider({
      tokens,
      clientId,
      redirectUris: [`${addresses.webApplication}/desktop-app-code`, `${addresses.webApplication}/logged-in`],
    }),
  );
  const staticFiles = folder(options.staticFolder);
  root.get('/static/*', context => staticFiles(context.req.path.slice('/static'.length)));
  root.get('/configuration.json', context => context.json(addresses));
  root.get('*', context => webApplication(new URL(context.req.url).pathname));

  return {
    addresses,
    async close() {
      server.close();
      if ('closeAllConnections' in server) server.closeAllConnections();
      records.close();
    },
  };
}

/** Serves the files of a folder, and `fallback` for paths that are routes of a single page. */
function folder(path: string, fallback?: string) {
  return async (requested: string): Promise<Response> => {
    const name = decodeURIComponent(requested).replace(/\/$/, '/index.html');
    const isInside = !name.split(/[\\/]/).includes('..') && !name.includes('\0');
    const content = isInside ? await readFile(join(path, name)).catch(() => undefined) : undefined;
    if (content) {
      const type = contentTypes[extname(name)] ?? 'application/octet-stream';
      return new Response(new Uint8Array(content), { headers: { 'content-type': type } });
    }
    if (fallback && !extname(name).match(/^\.(js|css|json|map|png|svg|woff2)$/)) {
      const page = await readFile(join(path, fallback));
      return new Response(new Uint8Array(page), { headers: { 'content-type': contentTypes['.html']! } });
    }
    return Response.json({ message: 'There is no such page.' }, { status: 404 });
  };
}
