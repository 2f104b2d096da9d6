import { execFile } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { promisify } from 'node:util';
import { afterAll, expect, test } from 'vitest';

const folder = mkdtempSync(join(tmpdir(), 'display-'));
afterAll(() => rmSync(folder, { recursive: true }));

test('a display whose number comes in two pieces is heard to the end', async () => {
  const told = join(folder, 'told');
  // As the real one does on a busy machine; a write that nobody reads any more fails.
  const display = `#!${process.execPath}
    const { renameSync, writeFileSync, writeSync } = require('node:fs');
    writeSync(3, '7');
    setTimeout(() => {
      let outcome = 'whole';
      try { writeSync(3, '\\n') } catch (error) { outcome = error.code }
      writeFileSync(${JSON.stringify(`${told}-`)}, outcome);
      renameSync(${JSON.stringify(`${told}-`)}, ${JSON.stringify(told)});
    }, 300);`;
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
