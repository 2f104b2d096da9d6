import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test, vi } from 'vitest';
import { registerScheme } from './system.ts';

const folder = mkdtempSync(join(tmpdir(), 'system-'));
afterAll(() => {
  vi.unstubAllEnvs();
  rmSync(folder, { recursive: true, force: true });
});

test.runIf(process.platform === 'linux').each([
  ['/opt/vorn/start.mjs', '/opt/vorn/start.mjs'],
  ['/opt/my "vorn"/start.mjs', '"/opt/my \\"vorn\\"/start.mjs"'],
])('links go to the start command at %s, without quotes where none are needed', (launcher, shown) => {
  vi.spyOn(process, 'getuid').mockReturnValue(1000);
  vi.stubEnv('XDG_DATA_HOME', folder);
  // Nothing is registered with this system.
  vi.stubEnv('PATH', '');
  vi.stubEnv('VORN_LAUNCHER', launcher);
  expect(registerScheme('vorn', 'vorn-app')).toBe(true);
  const entry = readFileSync(join(folder, 'applications', 'vorn-vorn-app.desktop'), 'utf8');
  expect(/^Exec=(.*)$/m.exec(entry)?.[1]?.replace(process.execPath, 'node')).toBe(`node ${shown} %u`);
});
