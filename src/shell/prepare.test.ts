import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { beforeEach, expect, test, vi } from 'vitest';
import { FakeDesktop } from '../platform/testing/fake-desktop.ts';
import { SettingsChannel, SettingsMessageTypes } from './channels/settings.ts';
import { prepareMainProcess, tellOfDamagedSettings, tellOfLostLogIn } from './prepare.ts';
import { setLastPlace } from './settings/settings.ts';

beforeEach(() => {
  for (const name of ['debug', 'log', 'info', 'warn', 'error'] as const) {
    vi.spyOn(console, name).mockImplementation(() => {});
  }
});

test('with a damaged settings file the application starts all the same, and says so', async () => {
  const desktop = new FakeDesktop();
  const folder = mkdtempSync(join(tmpdir(), 'vorn-start-'));
  desktop.paths.userData = folder;
  writeFileSync(join(folder, 'vorn-app-1.json'), 'not JSON');
  const secrets = new Map<string, string>();
  await prepareMainProcess(desktop, {
    get: async (_, account) => secrets.get(account),
    set: async (_, account, secret) => void secrets.set(account, secret),
  });
  tellOfDamagedSettings();
  expect(desktop.errorBoxes).toHaveLength(1);
  expect(readFileSync(join(folder, 'Logs', 'vornApp.log'), 'utf8')).toContain('was damaged');
  const { page } = desktop.createWindow({ width: 1, height: 1, title: '', bridge: 'local', processArgs: [] });
  const values = page.bridge.sendSync(SettingsChannel, { type: SettingsMessageTypes.get });
  expect(JSON.parse(values).applyProxyTo).toBe('vorn');
  rmSync(folder, { recursive: true });
});

test('who logs in at each start because the system keeps no passwords reads so once, from the second start on', async () => {
  const desktop = new FakeDesktop();
  desktop.paths.userData = mkdtempSync(join(tmpdir(), 'vorn-start-'));
  const none = () => Promise.reject(new Error('no keyring'));
  await prepareMainProcess(desktop, { get: none, set: none });
  tellOfLostLogIn();
  expect(desktop.messageBoxes).toHaveLength(0);
  setLastPlace({ workspaceId: 'mine', branchName: 'master' });
  for (const _ of ['second start', 'third start']) tellOfLostLogIn();
  expect(desktop.messageBoxes).toHaveLength(1);
  rmSync(desktop.paths.userData, { recursive: true });
});
