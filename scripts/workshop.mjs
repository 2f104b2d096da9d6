// What every command needs first: packages, the project's own Node, Chromium, a display.
// Runs on whatever Node started npm, before anything is installed.
import { spawn, spawnSync } from 'node:child_process';
import { randomBytes } from 'node:crypto';
import {
  accessSync,
  constants,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir, userInfo } from 'node:os';
import { delimiter, dirname, join } from 'node:path';
import { createInterface } from 'node:readline';
import { fileURLToPath } from 'node:url';

export const root = join(dirname(fileURLToPath(import.meta.url)), '..');
const cache = join(root, '.cache');
const ownNode = join(root, 'node_modules', 'node', 'bin', process.platform === 'win32' ? 'node.exe' : 'node');

/** Installs packages when the lock file changed since the last install, then goes on under the project's Node. */
export function onOwnNode(script) {
  // Node would open a debugger to the whole machine. An older one knows no option against it.
  process.on('SIGUSR1', () => {});
  endWithNpm();
  installPackages();
  if (process.env.VORN_OWN_NODE === ownNode) return;
  const child = spawn(
    ownNode,
    ['--disable-sigusr1', '--disable-warning=ExperimentalWarning', script, ...process.argv.slice(2)],
    {
      cwd: root,
      stdio: 'inherit',
      env: { ...withOwnNode(), VORN_OWN_NODE: ownNode },
    },
  );
  endTogether(child);
  return new Promise(() => child.on('exit', (code, signal) => process.exit(code ?? (signal ? 130 : 1))));
}

const withOwnNode = () => ({
  ...process.env,
  PATH: `${dirname(ownNode)}${delimiter}${process.env.PATH}`,
});

/** npm hands a signal to its shell only, which ends without this command. */
function endWithNpm() {
  const parent = process.ppid;
  if (!process.env.npm_lifecycle_event || process.platform === 'win32') return;
  setInterval(() => process.ppid !== parent && endChildren(143), 500).unref();
}

const children = new Set();
/** True once something has ended this command. */
export let isEnding = false;

/** Whatever ends this command ends the process too. It gets the time to put its things in order. */
export function endTogether(child) {
  if (!children.size) {
    process.on('exit', () => {
      for (const left of children) left.kill();
    });
    for (const [signal, code] of Object.entries({ SIGINT: 130, SIGTERM: 143, SIGHUP: 129 })) {
      process.on(signal, () => endChildren(code));
    }
  }
  children.add(child);
  child.once('exit', () => children.delete(child));
  return child;
}

async function endChildren(code) {
  if (isEnding) return;
  isEnding = true;
  // The last one started stands on those before it.
  for (const child of [...children].reverse()) {
    const ended = new Promise(resolve => child.once('exit', resolve));
    child.kill();
    await Promise.race([ended, new Promise(resolve => setTimeout(resolve, 5000))]);
  }
  process.exit(code);
}

/** Says what to do where `sudo npm start` or another account has left files that keep this one from its work. */
export function needOwnFolder() {
  const folders = ['node_modules', '.cache', 'dist'].map(name => join(root, name)).filter(existsSync);
  const within = folders.slice(-2).flatMap(folder => readdirSync(folder).map(name => join(folder, name)));
  const closed = [root, ...folders, ...within].find(path => !mayWrite(path));
  if (!closed) return;
  console.error(
    `vorn may not write to ${closed}. Make its folder yours with "sudo chown -R ${userInfo().username} '${root}'", or clone it into one of your own.`,
  );
  process.exit(1);
}

function mayWrite(path) {
  try {
    accessSync(path, constants.W_OK);
    return true;
  } catch {
    return false;
  }
}

function installPackages() {
  const lock = readFileSync(join(root, 'package-lock.json'), 'utf8');
  const stamp = join(root, 'node_modules', '.vorn-installed');
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === lock && existsSync(ownNode)) return;
  needOwnFolder();
  console.log('Installing packages, the first time for a minute or two …');
  const quietly = ['--no-audit', '--no-fund', '--loglevel=error'];
  // What is in the lock file stays there, whatever an older npm thinks of it.
  const install = ['install', '--no-save', ...quietly];
  // How many packages came and went says nothing to anybody.
  const stdio = ['inherit', 'ignore', 'inherit'];
  run('npm', existsSync(join(root, 'node_modules')) ? install : ['ci', ...quietly], { stdio });
  // An older Node leaves out packages that only the project's own one can use.
  run('npm', install, { stdio, env: withOwnNode() });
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
  existsSync(process.env.CHROME_PATH ?? '') || process.platform !== 'linux' || chromes.some(onPath);

const hasDisplay = () =>
  process.platform !== 'linux' || Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY);

/**
 * Debian's packages are installed when this user may; otherwise it is said how. `welcome` are programs that a command
 * can do without. Comes first: who lacks one should not wait for all packages before they hear of it.
 */
export function needPrograms({ welcome = [] } = {}) {
  const missing = [...(hasChrome() ? [] : ['chromium']), ...(hasDisplay() || onPath('Xvfb') ? [] : ['xvfb'])];
  const mayInstall = process.getuid?.() === 0 && onPath('apt-get');
  const wanted = mayInstall ? [...missing, ...welcome.filter(program => !onPath(program))] : missing;
  if (!wanted.length) return;
  if (mayInstall) {
    console.log(`Installing ${wanted.join(' and ')} …`);
    const quiet = {
      stdio: ['ignore', 'ignore', 'inherit'],
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    };
    const fonts = missing.includes('chromium') ? ['fonts-noto-cjk'] : [];
    run('apt-get', ['update', '-qq'], quiet);
    run('apt-get', ['install', '-y', '-qq', '--no-install-recommends', ...wanted, ...fonts], quiet);
    return;
  }
  const how = onPath('apt-get') ? `, which "sudo apt install ${missing.join(' ')}" installs` : '';
  const elsewhere = hasChrome() ? '' : ' A Chrome in another place can be named in CHROME_PATH.';
  console.error(`vorn needs ${missing.join(' and ')}${how}.${elsewhere}`);
  process.exit(1);
}

/** Where there is no display, a virtual one is used. */
export async function needDisplay() {
  if (hasDisplay()) return;
  await startVirtualDisplay();
  console.log(
    `No display found: windows open on a virtual one (${process.env.DISPLAY}), where nobody can see them.`,
  );
}

export const hasVirtualDisplays = () => process.platform === 'linux' && onPath('Xvfb');

/** A display asks nobody for their account: without a key everybody on the machine could look at its windows and type there. */
function writeDisplayKey() {
  const anyDisplay = Buffer.from([0xff, 0xff, 0, 0, 0, 0]);
  const parts = [Buffer.from('MIT-MAGIC-COOKIE-1'), randomBytes(16)];
  const folder = mkdtempSync(join(tmpdir(), 'vorn-display-'));
  process.once('exit', () => rmSync(folder, { recursive: true, force: true }));
  const file = join(folder, 'key');
  const key = Buffer.concat([anyDisplay, ...parts.flatMap(part => [Buffer.from([0, part.length]), part])]);
  writeFileSync(file, key, { mode: 0o600 });
  return file;
}

/** From now on windows of this process open on a display of its own, which ends with it. */
export async function startVirtualDisplay() {
  const key = writeDisplayKey();
  const size = ['-screen', '0', '1600x1000x24'];
  const command = ['Xvfb', '-displayfd', '3', ...size, '-auth', key, '-nolisten', 'tcp', '-noreset'];
  // Also when this process is killed and can end nothing any more.
  if (onPath('setpriv')) command.unshift('setpriv', '--pdeathsig', 'TERM');
  const server = endTogether(
    spawn(command[0], command.slice(1), {
      // Ctrl+C must not take the display from windows that are still closing.
      detached: true,
      stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
    }),
  );
  const number = await new Promise((resolve, reject) => {
    // It writes the number first and then the line's end, and gives up when nobody reads that any more.
    createInterface(server.stdio[3]).once('line', resolve);
    server.once('error', reject);
    server.once('exit', code => reject(new Error(`The virtual display ended with code ${code}.`)));
  });
  server.unref();
  server.stdio[3].destroy();
  delete process.env.WAYLAND_DISPLAY;
  Object.assign(process.env, { DISPLAY: `:${number}`, XAUTHORITY: key });
}

export function cacheFolder() {
  mkdirSync(cache, { recursive: true });
  return cache;
}

/** Ends what was started with the mark in its environment and is still there; tests should have ended it. */
export async function endStrays(mark) {
  if (process.platform !== 'linux') return;
  const find = () =>
    readdirSync('/proc').filter(id => {
      try {
        return /^\d+$/.test(id) && readFileSync(`/proc/${id}/environ`, 'latin1').split('\0').includes(mark);
      } catch {
        return false;
      }
    });
  // Processes that are ending by themselves get the time for it.
  for (let tries = 0; tries < 20 && find().length; tries++)
    await new Promise(resolve => setTimeout(resolve, 100));
  for (const id of find()) {
    console.warn(
      `Left by a test and ended now: ${readFileSync(`/proc/${id}/cmdline`, 'latin1').replaceAll('\0', ' ').slice(0, 120)}`,
    );
    process.kill(Number(id), 'SIGKILL');
  }
}
