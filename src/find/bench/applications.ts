import { execFile, execFileSync, spawn } from 'node:child_process';
import { existsSync, writeFileSync } from 'node:fs';
import { mkdir, mkdtemp, readFile, rename, rm } from 'node:fs/promises';
import { createServer } from 'node:http';
import { type AddressInfo, createServer as createSocket } from 'node:net';
import { tmpdir } from 'node:os';
import { extname, join, resolve } from 'node:path';
import { promisify } from 'node:util';
import { petstore } from './petstore.ts';
import type { Release } from './releases.ts';

const npm = promisify(execFile);
const cache = resolve('.cache/releases');
const startMs = 30_000;
/** Old releases call what Node has dropped since. */
const oldNode = `data:text/javascript,import util from 'node:util';
  Object.assign(util, { log: console.log, isArray: Array.isArray, isDate: util.types.isDate,
    isRegExp: util.types.isRegExp, isError: util.types.isNativeError })`.replace(/\s+/g, ' ');

export interface Running {
  url: string;
  close: () => Promise<void>;
}

/** Several pages may want one release at the same time. */
const fetched = new Map<string, Promise<void>>();

/** Fetches the release by its name when it is not there yet, and serves it on loopback. */
export async function open(release: Release): Promise<Running> {
  const folder = join(cache, release.package.replaceAll('/', '-'));
  if (!fetched.has(folder) && !existsSync(folder)) fetched.set(folder, fetchPackage(release, folder));
  await fetched.get(folder);
  return release.start ? start(release, release.start, folder) : serve(release, folder);
}

/** What needs no server needs no dependencies either. No script of a package is run. */
async function fetchPackage(release: Release, folder: string): Promise<void> {
  await mkdir(cache, { recursive: true });
  const unfinished = await mkdtemp(join(cache, 'new-'));
  const quietly = ['--ignore-scripts', '--no-audit', '--no-fund', '--loglevel=error'];
  if (release.start) {
    await npm('npm', ['install', '--prefix', unfinished, ...quietly, release.package]);
    await rename(unfinished, folder);
    return;
  }
  const { stdout } = await npm('npm', [
    'pack',
    '--silent',
    '--pack-destination',
    unfinished,
    release.package,
  ]);
  execFileSync('tar', ['xzf', stdout.trim(), '--strip-components=1'], { cwd: unfinished });
  await rename(unfinished, folder);
}

async function start(
  { page }: Release,
  toArguments: NonNullable<Release['start']>,
  folder: string,
): Promise<Running> {
  const port = await findFreePort();
  const data = await mkdtemp(join(tmpdir(), 'release-'));
  const repository = join(data, 'repository');
  if (page.includes(repositoryMark)) createRepository(repository);
  // Reading a repository is no change to it.
  const env = { ...process.env, HOME: data, GIT_OPTIONAL_LOCKS: '0' };
  const child = spawn(process.execPath, ['--import', oldNode, ...toArguments(port, data)], {
    cwd: folder,
    env,
    stdio: 'ignore',
  });
  const ended = new Promise(resolve => child.once('exit', resolve));
  const close = async () => {
    child.kill();
    await ended;
    await rm(data, { recursive: true, force: true });
  };
  const root = `http://127.0.0.1:${port}/`;
  for (const latest = Date.now() + startMs; Date.now() < latest; await pause(200)) {
    const isUp = await fetch(root).then(
      ({ ok }) => ok,
      () => false,
    );
    if (isUp) return { url: root + page.replace(repositoryMark, repository), close };
  }
  await close();
  throw new Error(`${folder} did not start`);
}

const pause = (ms: number) => new Promise(resolve => setTimeout(resolve, ms));

async function findFreePort(): Promise<number> {
  const socket = createSocket();
  await new Promise<void>(resolve => socket.listen(0, '127.0.0.1', resolve));
  const { port } = socket.address() as AddressInfo;
  await new Promise(resolve => socket.close(resolve));
  return port;
}

const repositoryMark = 'REPOSITORY';

/** With something to see: two commits and two changed files. */
function createRepository(folder: string): void {
  const git = (...command: string[]) => execFileSync('git', ['-C', folder, ...command]);
  const write = (name: string, text: string) => writeFileSync(join(folder, name), text);
  execFileSync('git', ['init', '-q', folder]);
  git('config', 'user.name', 'Ann');
  git('config', 'user.email', 'ann@example.com');
  write('a.txt', 'one');
  git('add', '.');
  git('commit', '-qm', 'First commit');
  git('branch', 'feature');
  write('b.txt', 'two');
  git('add', '.');
  git('commit', '-qm', 'Second commit');
  write('a.txt', 'three');
  write('c.txt', 'four');
}

const types: Record<string, string> = {
  '.html': 'text/html',
  '.css': 'text/css',
  '.js': 'text/javascript',
  '.mjs': 'text/javascript',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
};

async function serve({ page }: Release, folder: string): Promise<Running> {
  const server = createServer(async ({ url }, response) => {
    const path = decodeURIComponent(new URL(url!, 'http://127.0.0.1').pathname);
    const file = petstore[path] ?? (await readFile(join(folder, path)).catch(() => undefined));
    response.writeHead(file ? 200 : 404, { 'content-type': types[extname(path)] ?? '' }).end(file);
  });
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
  const { port } = server.address() as AddressInfo;
  const close = () =>
    new Promise<void>(resolve => {
      server.close(() => resolve());
      server.closeAllConnections();
    });
  return { url: `http://127.0.0.1:${port}/${page}`, close };
}
