import { execFile, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { promisify } from 'node:util';
import { afterAll, expect, test } from 'vitest';
import { hasVirtualDisplays } from '../scripts/workshop.mjs';

const folder = mkdtempSync(join(tmpdir(), 'display-'));
const started: number[] = [];
afterAll(() => {
  for (const id of alive()) process.kill(id, 'SIGKILL');
  rmSync(folder, { recursive: true });
});

const alive = () =>
  started.filter(id => {
    try {
      return process.kill(id, 0);
    } catch {
      return false;
    }
  });

test('a display whose number comes in two pieces is heard to the end', async () => {
  const told = join(folder, 'told');
  // As the real one does on a busy machine; a write that nobody reads any more fails.
  const display = `#!/bin/sh
    trap '' PIPE
    printf 7 >&3
    /bin/sleep 0.3
    if printf '\\n' >&3; then outcome=whole; else outcome=refused; fi
    printf "$outcome" > '${told}-'
    /bin/mv '${told}-' '${told}'`;
  writeFileSync(join(folder, 'Xvfb'), display, { mode: 0o755 });
  const start = `import { existsSync } from 'node:fs';
    import { needDisplay } from ${JSON.stringify(resolve('scripts/workshop.mjs'))};
    await needDisplay();
    console.log(process.env.DISPLAY);
    while (!existsSync(${JSON.stringify(told)})) await new Promise(resolve => setTimeout(resolve, 20));`;
  const { DISPLAY: _, WAYLAND_DISPLAY: __, ...env } = process.env;
  const { stdout } = await promisify(execFile)(process.execPath, ['--input-type=module', '--eval', start], {
    env: { ...env, PATH: folder },
    timeout: 30_000,
  });
  expect(stdout.trim().endsWith(':7')).toBe(true);
  expect(readFileSync(told, 'utf8')).toBe('whole');
});

test.runIf(hasVirtualDisplays())('a virtual display opens to nobody without its key', async () => {
  const script = `import { startVirtualDisplay } from ${JSON.stringify(resolve('scripts/workshop.mjs'))};
    await startVirtualDisplay();
    process.stdout.write(process.env.DISPLAY.slice(1));
    process.stdin.resume();`;
  const child = spawn(process.execPath, ['--input-type=module', '--eval', script]);
  const [number] = await once(child.stdout, 'data');
  const display = connect(`/tmp/.X11-unix/X${number}`);
  // Little endian, version 11, and no word of a key.
  display.write(new Uint8Array([0x6c, 0, 11, 0, 0, 0, 0, 0, 0, 0, 0, 0]));
  const [answer] = await once(display, 'data');
  display.destroy();
  child.stdin.end();
  await once(child, 'exit');
  const isRefused = 0;
  expect(answer[0]).toBe(isRefused);
});

test('what npm has started ends with npm, which ends only its shell', async () => {
  const command = `import { spawn } from 'node:child_process';
    import { endTogether, onOwnNode } from ${JSON.stringify(resolve('scripts/workshop.mjs'))};
    await onOwnNode();
    console.log(endTogether(spawn(process.execPath, ['--eval', 'setInterval(() => {}, 1000)'])).pid, process.pid);`;
  const env = {
    ...process.env,
    npm_lifecycle_event: 'start',
    VORN_OWN_NODE: resolve('node_modules/node/bin/node'),
    NODE: process.execPath,
    COMMAND: command,
  };
  // A shell that has more to do waits for the command, as Debian's does for every one.
  const line = '"$NODE" --input-type=module --eval "$COMMAND"; true';
  const shell = spawn('sh', ['-c', line], { env, stdio: ['ignore', 'pipe', 'inherit'] });
  const ids = await new Promise<string>(heard => shell.stdout.once('data', data => heard(String(data))));
  started.push(...ids.trim().split(' ').map(Number));
  expect(alive()).toHaveLength(2);
  shell.kill();
  await expect.poll(alive).toEqual([]);
});
