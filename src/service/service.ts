/*
 * Opens the data, listens on one port and decides for each request which site or route answers it.
 * The port comes first, since the addresses contain it and the first records, files and phones are
 * built from those addresses. A request then passes the size limit, the choice by host name, the
 * check of host and origin, and last the routes by path. The database is shared by nearly all
 * parts and closes last.
 */
import { chmodSync, mkdirSync } from 'node:fs';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { type ServerType, serve } from '@hono/node-server';
import { Hono } from 'hono';
import { bodyLimit } from 'hono/body-limit';
import { cors } from 'hono/cors';
import { addressesAt, type ServiceAddresses } from './addresses.ts';
import { answerFailure, refuse } from './answers.ts';
import { restApi } from './api/rest-api.ts';
import { Files } from './files.ts';
import { writeFirstRecords } from './first-records.ts';
import { readLogInKey } from './identity/log-in-key.ts';
import { identityProvider } from './identity/provider.ts';
import { type TokenLifetimes, Tokens } from './identity/tokens.ts';
import { mailRoutes } from './mailboxes.ts';
import { openRecords } from './rescue.ts';
import { Phones } from './sample-phone/phones.ts';
import { sampleShopApi } from './sample-shop-api.ts';
import { writeSampleUploads } from './sample-uploads.ts';
import { servedFolder } from './served-folder.ts';
import { tourSite } from './tour-site.ts';

export interface ServiceOptions {
  /**
   * Made when it is missing. It holds the database, the log-in key, the uploaded files and the
   * `databases` folder, so only one running service should use it.
   */
  dataFolder: string;
  /** The built web application. */
  webApplicationFolder: string;
  /** Texts by language, release metadata and the like, served as they are. */
  staticFolder: string;
  /** The sample shop, a site to train tests on. */
  sampleShopFolder: string;
  /** What the sample phone shows, built. Without it there is no sample phone. */
  samplePhoneFolder?: string;
  /** The agent that leads new users through the sample shop, built. Without it there is no tour. */
  guideAgentFolder?: string;
  /**
   * Without a port the system picks a free one, which `addresses` then tells.
   */
  port?: number;
  lifetimes?: TokenLifetimes;
}

/**
 * `addresses` includes the log-in key, so it must not be passed on whole.
 */
export interface RunningService {
  addresses: ServiceAddresses;
  close(): Promise<void>;
}

/**
 * 20 MiB, or 20,971,520 bytes. It holds only for the open sites and `/identity/`; uploads through
 * the API are not measured against it.
 */
const largestOpenRequestBytes = 20 * 2 ** 20;

/**
 * In seconds: 3,600 for access, 2,592,000 for renewal.
 */
const defaultLifetimes: TokenLifetimes = { accessSeconds: 60 * 60, refreshSeconds: 30 * 24 * 60 * 60 };

/** One port on the loopback interface; what is served depends on the host name and the path. */
export async function startService(options: ServiceOptions): Promise<RunningService> {
  mkdirSync(options.dataFolder, { recursive: true });
  // Set separately, because `mkdirSync` leaves the permissions of an existing folder alone. Only
  // the owner gets in.
  chmodSync(options.dataFolder, 0o700);
  const records = openRecords(join(options.dataFolder, 'service.sqlite'));
  const tokens = await Tokens.open(records, options.lifetimes ?? defaultLifetimes);

  const root = new Hono({ strict: false });
  // A port that is taken fails here, after the database was opened, so the database is closed
  // before the error goes on.
  const server = await listen(root, options.port).catch(error => {
    records.close();
    throw error;
  });
  const logInKey = readLogInKey(options.dataFolder);
  // The port really in use, also when 0 was asked for.
  const { port } = server.address() as AddressInfo;
  const { addresses, plain, mail: mailAddress, phone: phoneAddress } = addressesAt(port, logInKey.text);

  const shopApi = sampleShopApi();
  writeFirstRecords(records, { sampleShop: addresses.sampleShop, mail: mailAddress });

  const files = new Files(records, join(options.dataFolder, 'files'), `${plain}/files`);
  await writeSampleUploads(records, files, options.sampleShopFolder);
  const phones = options.samplePhoneFolder ? new Phones(`${phoneAddress}/`, `${plain}/phones`) : undefined;
  const databaseFolder = join(options.dataFolder, 'databases');
  const api = restApi({ records, tokens, files, databaseFolder, ...(phones && { phones }) });
  // With the fallback, a path such as `/some/route` gets `index.html`, while a missing `.js` stays
  // a 404. The folders below have no fallback.
  const webApplication = servedFolder(options.webApplicationFolder, 'index.html');
  const staticFiles = servedFolder(options.staticFolder);
  const shop = servedFolder(options.sampleShopFolder);
  const phoneScreen = servedFolder(options.samplePhoneFolder ?? '');
  const mail = mailRoutes(records, mailAddress);
  const tour = tourSite({
    shop,
    agent: servedFolder(options.guideAgentFolder ?? ''),
    staticFiles,
    readers: addresses.localPages,
  });

  // Keeps the port, as the `Host` header does; without it no key of the map would match.
  const hostOf = (address: string) => new URL(address).host;
  /** What stands for the world outside: any page may reach it. */
  const openSites = new Map<string | undefined, (request: Request) => Response | Promise<Response>>([
    [
      hostOf(addresses.sampleShop),
      request => {
        const { pathname } = new URL(request.url);
        return pathname.startsWith('/api/') ? shopApi.fetch(request) : shop(pathname);
      },
    ],
    [hostOf(addresses.walkthrough), tour],
    [hostOf(mailAddress), request => mail.fetch(request)],
    [hostOf(phoneAddress), request => phoneScreen(new URL(request.url).pathname)],
  ]);
  /** Who needs no log-in there may be any page and any account of the machine, and must not fill it. */
  const limited = bodyLimit({
    maxSize: largestOpenRequestBytes,
    onError: () => refuse(413, 'The request is too long.'),
  });
  // Stands before the choice by host, which answers open sites without calling `next`. Placed
  // after it, the limit would never see their requests.
  root.use((context, next) => {
    const isOpen = openSites.has(context.req.header('host')) || context.req.path.startsWith('/identity/');
    return isOpen ? limited(context, next) : next();
  });
  const ownOrigins = [addresses.webApplication, addresses.localPages, plain];
  // Typed loosely so that `includes` takes a missing `Host` header, which is then refused.
  const ownHosts: unknown[] = ownOrigins.map(hostOf);

  root.use(async (context, next) => {
    const host = context.req.header('host');
    const openSite = openSites.get(host);
    // Open sites end here, so neither the origin check nor the CORS headers below apply to them.
    if (openSite) return openSite(context.req.raw);
    // A foreign page may reach the rest neither under a name of its own nor from its own origin.
    if (!ownHosts.includes(host)) refuse(403, 'This host name is not served.');
    const origin = context.req.header('origin');
    // Programs such as the desktop or the tests may send no `Origin`, and pass. `refuse` has to
    // throw, since nothing returns its result.
    if (origin && !ownOrigins.includes(origin)) refuse(403, 'Pages of this origin are not served.');
    await next();
  });
  // Scripts of another origin can't read `ETag` unless it is exposed, and it carries the version
  // that `if-match` needs.
  root.use(cors({ origin: ownOrigins, exposeHeaders: ['ETag'] }));
  // `mail` is called through its own `fetch`, not mounted on `root`, so it needs the handler
  // itself.
  for (const app of [root, mail]) app.onError(answerFailure);

  root.route('/api/v1', api);
  root.route('/api', api);
  root.route('/files', files.routes());
  if (phones) root.route('/phones', phones.routes());
  root.route(
    '/identity',
    identityProvider({
      tokens,
      clientId: addresses.clientId,
      logInKey,
      redirectUris: [`${addresses.webApplication}/desktop-app-code`, `${addresses.webApplication}/logged-in`],
    }),
  );
  root.get('/static/*', context => staticFiles(context.req.path.slice('/static'.length)));
  // Takes the key out of what `configuration.json` tells everyone.
  const { logInKey: _secret, ...told } = addresses;
  root.get('/configuration.json', context => context.json(told));
  // Matches every path, so it must stay the last route.
  root.get('*', context => webApplication(new URL(context.req.url).pathname));

  await files.removeAbandoned();
  return {
    addresses,
    // Phones end while the server still runs. Kept-alive connections would hold the server open,
    // so they are cut where the server type can do that.
    async close() {
      await phones?.endAll();
      server.close();
      if ('closeAllConnections' in server) server.closeAllConnections();
      records.close();
    },
  };
}

async function listen(app: Hono, port = 0): Promise<ServerType> {
  const server = serve({ fetch: request => app.fetch(request), hostname: '127.0.0.1', port });
  // A failure to listen comes as an event, not as an exception, so both outcomes are turned into
  // the promise.
  await new Promise<void>((resolve, reject) => server.once('listening', resolve).once('error', reject));
  return server;
}
