import { execFile, spawn } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { delimiter, join } from 'node:path';
import { promisify } from 'node:util';

const run = promisify(execFile);

/** Gives an address or a folder to the program that the person uses for it. It is one argument, never a command line. */
export async function openWithSystem(target: string): Promise<boolean> {
  const [program, ...args] =
    process.platform === 'darwin' ? ['open'] : process.platform === 'win32' ? ['explorer.exe'] : ['xdg-open'];
  if (process.platform === 'linux' && !(await hasProgramFor(target))) return false;
  return new Promise(resolve => {
    const child = spawn(program!, [...args, target], { detached: true, stdio: 'ignore' });
    child.once('error', () => resolve(false));
    child.once('spawn', () => {
      child.unref();
      resolve(true);
    });
  });
}

/** Browsers refuse to start for root without further arguments, so for root there is none. */
async function hasProgramFor(target: string): Promise<boolean> {
  if (process.getuid?.() === 0) return false;
  const scheme = /^([a-z][a-z\d+.-]*):/i.exec(target)?.[1];
  const kind = scheme ? `x-scheme-handler/${scheme}` : 'inode/directory';
  const { stdout } = await run('xdg-mime', ['query', 'default', kind]).catch(() => ({ stdout: '' }));
  return stdout.trim() !== '';
}

/** Makes this program the one that the system's browser hands links of the scheme to. */
export function registerScheme(name: string, scheme: string): boolean {
  if (process.platform !== 'linux' || process.getuid?.() === 0) return false;
  const folder = join(process.env.XDG_DATA_HOME || join(homedir(), '.local/share'), 'applications');
  const file = `${name}-${scheme}.desktop`;
  // The start command brings what the application needs when it does not run yet.
  const program = process.env.VORN_LAUNCHER || process.argv[1]!;
  const command = [process.execPath, program].map(quotedWhereNeeded);
  const entry = [
    '[Desktop Entry]',
    'Type=Application',
    `Name=${name}`,
    `Exec=${command.join(' ')} %u`,
    'NoDisplay=true',
    `MimeType=x-scheme-handler/${scheme};`,
  ];
  try {
    mkdirSync(folder, { recursive: true });
    writeFileSync(join(folder, file), `${entry.join('\n')}\n`);
  } catch (error) {
    console.error(`Links of "${scheme}:" can't be registered: ${(error as Error).message}`);
    return false;
  }
  // Systems without this program find the entry by themselves.
  run('xdg-mime', ['default', file, `x-scheme-handler/${scheme}`]).catch(() => {});
  return true;
}

/** Not all of the programs that read such entries understand quotes. */
function quotedWhereNeeded(part: string): string {
  return /^[\w./+-]+$/.test(part) ? part : `"${part.replace(/["\\$`]/g, '\\$&')}"`;
}

/** Window managers of Wayland take no such wish from outside. */
export function canKeepAbove(): boolean {
  const folders = (process.env.PATH ?? '').split(delimiter);
  const isWayland = process.env.XDG_SESSION_TYPE === 'wayland';
  return process.platform === 'linux' && !isWayland && folders.some(each => existsSync(join(each, 'wmctrl')));
}

/** Asks the window manager to keep a window above the others; only some have a program that can be asked. */
export async function keepAbove(title: string, isWanted: boolean): Promise<void> {
  if (process.platform !== 'linux') return;
  const request = ['-F', '-r', title, '-b', `${isWanted ? 'add' : 'remove'},above`];
  // A window manager hears of a new window and its title a moment later.
  for (let tries = 0; tries < 5; tries++) {
    const answer = await run('wmctrl', request).catch(error => error as NodeJS.ErrnoException);
    if (!(answer instanceof Error) || answer.code === 'ENOENT') return;
    await new Promise(resolve => setTimeout(resolve, 200));
  }
}

/** Where the person's browser saves files. */
export function downloadsFolder(): string {
  const home = homedir();
  if (process.env.XDG_DOWNLOAD_DIR) return process.env.XDG_DOWNLOAD_DIR;
  try {
    const folders = readFileSync(
      join(process.env.XDG_CONFIG_HOME || join(home, '.config'), 'user-dirs.dirs'),
      'utf8',
    );
    const named = /^XDG_DOWNLOAD_DIR="(.+)"$/m.exec(folders)?.[1];
    if (named) return named.replace('$HOME', home);
  } catch {
    // Not every desktop has such a file.
  }
  return join(home, 'Downloads');
}
