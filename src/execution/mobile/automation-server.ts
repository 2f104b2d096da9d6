import { type ChildProcess, spawn } from 'node:child_process';
import { randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { existsSync, mkdtempSync, readFileSync, realpathSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:net';
import { homedir, tmpdir } from 'node:os';
import { basename, delimiter, join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { ToldError } from '../../model/page/index.ts';

const startMs = 60_000;
const pollMs = 250;
const answerMs = 10_000;
const stopMs = 5_000;

export interface RunningServer {
  url: string;
  stop(): Promise<void>;
}

/** Where it keeps its drivers unless it is told otherwise. */
export const usualServerHome = (): string => join(homedir(), '.appium');

/** Only with a driver can the server use a device; each system has its own. */
export type DeviceDriver = 'uiautomator2' | 'xcuitest' | 'fake';

const packageIn = (folder: string, name: string): string => join(folder, 'node_modules', name);
/** What the server itself writes of the drivers that were installed with it. */
const driverList = 'node_modules/.cache/appium/extensions.yaml';

/** Whether the server finds the driver when it has its home here. */
export function hasDriver(home: string, driver: DeviceDriver): boolean {
  if (existsSync(packageIn(home, `appium-${driver}-driver`))) return true;
  const list = join(home, driverList);
  const name = new RegExp(`^ +automationName: ["']?${driver}\\b`, 'im');
  return existsSync(list) && name.test(readFileSync(list, 'utf8'));
}

/** Where a program of this name comes from, if it belongs to a package of its name. */
function packageOf(program: string): string | undefined {
  if (!existsSync(program)) return undefined;
  const path = realpathSync(program);
  const end = path.lastIndexOf(join('node_modules', 'appium'));
  return end < 0 ? undefined : path.slice(0, end);
}

/** The automation server's script: of its home first, else the one that the user has installed for all. */
export function findAutomationServer(home: string): string | undefined {
  const shared = (process.env.PATH ?? '')
    .split(delimiter)
    // What npm runs sees the programs of its project first.
    .filter(folder => basename(folder) !== '.bin')
    .flatMap(folder => [folder, join(folder, '..', 'lib'), packageOf(join(folder, 'appium')) ?? folder]);
  return [home, ...shared]
    .map(folder => join(packageIn(folder, 'appium'), 'index.js'))
    .find(path => existsSync(path));
}

/**
 * For the devices of this machine. It starts programs for whoever asks, and its port can be reached by every account and
 * every page of the machine: it answers under a path that only this process knows.
 */
export async function startAutomationServer(
  home = usualServerHome(),
  logLevel = 'error',
): Promise<RunningServer> {
  const script = findAutomationServer(home);
  if (!script) {
    throw new ToldError('The mobile automation server is missing', 'trainer:device.server.none');
  }
  const port = await freePort();
  const path = `/${randomBytes(16).toString('hex')}`;
  const settings = { address: '127.0.0.1', port, 'base-path': path, 'log-level': logLevel };
  // Every account can read what a process was started with.
  const folder = mkdtempSync(join(tmpdir(), 'vorn-automation-'));
  const file = join(folder, 'settings.json');
  writeFileSync(file, JSON.stringify({ server: settings }), { mode: 0o600 });
  const args = ['--disable-sigusr1', script, 'server', '--config', file];
  const child = spawn(process.execPath, args, {
    // Without that it takes the packages of the project that it is started in for its drivers.
    env: { ...process.env, APPIUM_HOME: home },
    stdio: ['ignore', 'pipe', 'pipe'],
  });
  const kill = () => child.kill();
  process.once('exit', kill);
  child.once('exit', () => process.off('exit', kill));
  const stop = () => end(child);
  try {
    const url = `http://127.0.0.1:${port}${path}`;
    await untilReady(url, child);
    return { url, stop };
  } catch (error) {
    await stop();
    throw error;
  } finally {
    rmSync(folder, { recursive: true, force: true });
  }
}

/** What it says last when it does not start is the reason. */
async function untilReady(url: string, child: ChildProcess): Promise<void> {
  let said = '';
  for (const stream of [child.stdout, child.stderr]) {
    stream?.on('data', text => {
      said = `${said}${text}`.slice(-500);
    });
  }
  let problem: string | undefined;
  child.once('error', error => {
    problem = error.message;
  });
  child.once('exit', () => {
    problem ??= said.trim() || 'it ended at once';
  });
  for (const end = performance.now() + startMs; performance.now() < end; await pause(pollMs)) {
    if (problem) throw notStarted(problem);
    const signal = AbortSignal.timeout(answerMs);
    const answer = await fetch(`${url}/status`, { signal }).catch(() => undefined);
    if (answer?.ok) return;
  }
  throw notStarted(said.trim() || 'it took too long');
}

const notStarted = (reason: string) =>
  new ToldError(`The mobile automation server did not start: ${reason}`, 'trainer:device.server.failed', {
    reason,
  });

async function end(child: ChildProcess): Promise<void> {
  if (child.exitCode !== null || child.signalCode !== null || !child.pid) return;
  const ended = once(child, 'exit');
  child.kill();
  const isOver = await Promise.race([ended.then(() => true), pause(stopMs, false, { ref: false })]);
  if (!isOver) child.kill('SIGKILL');
  await ended;
}

async function freePort(): Promise<number> {
  const server = createServer().listen(0, '127.0.0.1');
  await once(server, 'listening');
  const { port } = server.address() as { port: number };
  server.close();
  await once(server, 'close');
  return port;
}
