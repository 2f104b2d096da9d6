import { spawn } from 'node:child_process';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { DesktopApp } from './desktop.ts';
import { startDesktop } from './index.ts';

const folder = mkdtempSync(join(tmpdir(), 'places-'));
writeFileSync(join(folder, 'index.html'), '<title>Local</title>');
// Without one, windows stay where they are put. Where another one runs already, this one ends at once.
const manager = spawn('openbox', { stdio: 'ignore' }).on('error', () => {});

let desktop: DesktopApp;
const ended = Promise.withResolvers<number>();
const open = (x: number, show: boolean) =>
  desktop.createWindow({
    ...{ x, y: 40, width: 500, height: 700, title: 'Test', show },
    ...{ bridge: 'local', processArgs: [] },
  });

beforeAll(async () => {
  desktop = await startDesktop({
    ...{ name: 'desktop under test', version: '1', dataFolder: folder, localPages: folder, argv: [] },
    webApplication: 'http://app.localhost',
    bridges: { local: '', webApp: '' },
    onEnd: ended.resolve,
  });
  await desktop.whenReady();
  await open(100, true).page.load('/');
});
afterAll(async () => {
  for (const window of desktop.allWindows()) window.destroy();
  await ended.promise;
  manager.kill();
  rmSync(folder, { recursive: true, force: true });
});

test('a window that is shown while it is being moved comes to its place and stays there', async () => {
  const places = Array.from({ length: 8 }, async (_, moves) => {
    const window = open(40, false);
    await window.page.load('/');
    // As the trainer window follows the test browser's.
    for (let move = 0; move < moves; move++) {
      window.setBounds({ x: 1000 + move, y: 60 });
      await window.page.run('0');
    }
    window.setBounds({ x: 1039, y: 60 });
    window.show();
    const place = () => window.page.run('top.screenX + " " + top.screenY');
    await expect.poll(place).toBe('1039 60');
    // Four times a second a window tells where it is, which must not be taken for somebody's wish.
    await new Promise(resolve => setTimeout(resolve, 400));
    window.focus();
    const { x, y } = window.getBounds();
    return [await place(), x, y];
  });
  for (const place of await Promise.all(places)) expect(place).toEqual(['1039 60', 1039, 60]);
});
