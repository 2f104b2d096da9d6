import { type ChildProcess, spawn } from 'node:child_process';
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';

const folder = mkdtempSync(join(tmpdir(), 'lifecycle-'));
writeFileSync(join(folder, 'index.html'), '<title>Local</title>');
const application = `
  import { startDesktop } from ${JSON.stringify(join(import.meta.dirname, 'index.ts'))};
  const desktop = await startDesktop({
    name: 'desktop under test', version: '1', dataFolder: ${JSON.stringify(folder)}, localPages: ${JSON.stringify(folder)},
    webApplication: 'http://app.localhost', bridges: { local: '', webApp: '' }, argv: process.argv.slice(1),
  });
  if (!desktop.requestSingleInstance()) desktop.exit(3);
  desktop.onSecondInstance(argv => console.log('second', ...argv));
  await desktop.whenReady();
  const options = { width: 300, height: 200, title: 'Test', bridge: 'local', processArgs: [] };
  const windows = [desktop.createWindow(options), desktop.createWindow(options)];
  await Promise.all(windows.map(window => window.page.load('/')));
  const stored = await windows[0].page.run(\`(async () => {
    const before = await indexedDB.databases();
    await new Promise(resolve => { indexedDB.open('log-in').onsuccess = resolve; });
    return before.length;
  })()\`);
  console.log('shown', stored);
  if (desktop.argv.includes('again')) {
    desktop.relaunch();
    desktop.exit(0);
  }`;

const started: ChildProcess[] = [];
function start(...args: string[]) {
  const child = spawn(process.execPath, ['--input-type=module', '--eval', application, ...args], {
    env: { ...process.env, VORN_LAUNCHER: '1' },
  });
  started.push(child);
  let output = '';
  for (const stream of [child.stdout, child.stderr]) {
    stream.on('data', data => {
      output += data;
    });
  }
  const ended = new Promise<number | null>(resolve => child.on('exit', resolve));
  return { child, ended, output: () => output };
}

/** The browser's processes name the data folder in their commands. */
const browsers = () =>
  readdirSync('/proc').filter(id => {
    try {
      return /^\d+$/.test(id) && readFileSync(`/proc/${id}/cmdline`, 'utf8').includes(`=${folder}`);
    } catch {
      return false;
    }
  });

afterAll(() => {
  for (const child of started) child.kill('SIGKILL');
  rmSync(folder, { recursive: true, force: true });
});

test('a second start hands over its arguments, and Ctrl+C or a crash leaves nothing behind', async () => {
  // As from a double click on the icon.
  const both = [start('vorn-app://open'), start('vorn-app://open')];
  expect(await Promise.race(both.map(({ ended }) => ended))).toBe(3);
  const first = both.find(({ child }) => child.exitCode === null)!;
  await expect.poll(first.output).toContain('shown');
  await expect.poll(first.output).toContain('second vorn-app://open');

  first.child.kill('SIGINT');
  expect(await first.ended).toBe(130);
  await expect.poll(browsers).toEqual([]);

  // The start command starts it again at once, while the last browser is still ending.
  expect(await start('again').ended).toBe(82);
  const crashing = start();
  await expect.poll(crashing.output).toContain('shown');
  crashing.child.kill('SIGKILL');
  await crashing.ended;
  const next = start();
  // What sites have stored ends with the run, however that ended.
  await expect.poll(next.output).toContain('shown 0');
  next.child.kill('SIGTERM');
  expect(await next.ended).toBe(143);
  await expect.poll(browsers).toEqual([]);
});
