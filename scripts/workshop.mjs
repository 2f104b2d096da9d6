// What every command needs first: packages, the project's own Node, Chromium, a display.
// Runs on whatever Node started npm, before anything is installed.
import { spawn, spawnSync } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { delimiter, dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = join(dirname(fileURLToPath(import.meta.url)), '..');
const cache = join(root, '.cache');
const ownNode = join(root, 'node_modules', 'node', 'bin', process.platform === 'win32' ? 'node.exe' : 'node');

/** Installs packages when the lock file changed since the last install, then goes on under the project's Node. */
export function onOwnNode(script) {
  installPackages();
  if (process.env.VORN_OWN_NODE === ownNode) return;
  const path = `${dirname(ownNode)}${delimiter}${process.env.PATH}`;
  const child = spawn(ownNode, ['--disable-warning=ExperimentalWarning', script, ...process.argv.slice(2)], {
    cwd: root,
    stdio: 'inherit',
    env: { ...process.env, VORN_OWN_NODE: ownNode, PATH: path },
  });
  for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => child.kill(signal));
  return new Promise(() => child.on('exit', (code, signal) => process.exit(code ?? (signal ? 130 : 1))));
}

function installPackages() {
  const lock = readFileSync(join(root, 'package-lock.json'), 'utf8');
  const stamp = join(root, 'node_modules', '.vorn-installed');
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === lock && existsSync(ownNode)) return;
  console.log('Installing packages …');
  const command = existsSync(join(root, 'node_modules')) ? 'install' : 'ci';
  run('npm', [command, '--no-audit', '--no-fund', '--loglevel=error']);
  writeFileSync(stamp, lock);
}

export function run(command, args, options = {}) {
  const { status, error } = spawnSync(command, args, { cwd: root, stdio: 'inherit', ...options });
  if (error || status !== 0) {
    console.error(error ? error.message : `${command} ${args[0]} failed.`);
    process.exit(status || 1);
  }
}

const onPath = name =>
  (process.env.PATH ?? '').split(delimiter).some(folder => existsSync(join(folder, name)));
const chromes = ['chromium', 'chromium-browser', 'google-chrome-stable', 'google-chrome'];
const hasChrome = () =>
  process.env.CHROME_PATH
    ? existsSync(process.env.CHROME_PATH)
    : process.platform !== 'linux' || chromes.some(onPath);

/** Debian's packages are installed when this user may; otherwise the missing ones are named. */
export function needPrograms({ display = false } = {}) {
  const missing = [];
  if (!hasChrome()) missing.push('chromium');
  if (display && process.platform === 'linux' && !process.env.DISPLAY && !process.env.WAYLAND_DISPLAY) {
    if (!onPath('Xvfb')) missing.push('xvfb');
  }
  if (!missing.length) return;
  if (process.getuid?.() === 0 && onPath('apt-get')) {
    console.log(`Installing ${missing.join(' and ')} …`);
    const quiet = {
      stdio: ['ignore', 'ignore', 'inherit'],
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    };
    run('apt-get', ['update', '-qq'], quiet);
    run('apt-get', ['install', '-y', '-qq', '--no-install-recommends', ...missing, 'fonts-noto-cjk'], quiet);
    return;
  }
  console.error(
    `vorn needs ${missing.join(' and ')}. Install Google Chrome or Chromium, or name it in CHROME_PATH.`,
  );
  process.exit(1);
}

/** Starts a virtual display where there is none; it ends with this process. */
export async function needDisplay() {
  if (process.platform !== 'linux' || process.env.DISPLAY || process.env.WAYLAND_DISPLAY) return;
  const server = spawn('Xvfb', ['-displayfd', '3', '-screen', '0', '1600x1000x24', '-nolisten', 'tcp'], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
  });
  process.on('exit', () => server.kill());
  const number = await new Promise((resolve, reject) => {
    server.stdio[3].once('data', data => resolve(String(data).trim()));
    server.once('error', reject);
    server.once('exit', code => reject(new Error(`The virtual display ended with code ${code}.`)));
  });
  server.unref();
  server.stdio[3].destroy();
  process.env.DISPLAY = `:${number}`;
  console.log(`No display found: using a virtual one (${process.env.DISPLAY}).`);
}

export function cacheFolder() {
  mkdirSync(cache, { recursive: true });
  return cache;
}
