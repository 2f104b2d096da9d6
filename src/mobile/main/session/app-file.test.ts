/*
 * Checks that `locateApp` goes by the file name alone: a path that exists but was never chosen is
 * not taken, while a chosen app is found again by its name, even under another folder.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { openFakeShell } from '../../../../test/fake-shell.ts';
import { locateApp } from './app-file.ts';

test('only an app that this person has chosen comes on a device, whatever path a test or a link says', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'apps-'));
  const [downloaded, own] = ['downloaded.apk', 'own.apk'].map(name => join(folder, name)) as [string, string];
  for (const path of [downloaded, own]) writeFileSync(path, '');
  const { desktop } = openFakeShell();
  expect(await locateApp(downloaded)).toBeUndefined();
  desktop.chosenPaths = [own];
  expect(await locateApp('/elsewhere/own.apk')).toBe(own);
  // With nothing to choose in the dialog, the answer can come only from the choice remembered
  // before.
  desktop.chosenPaths = undefined;
  expect(await locateApp('own.apk')).toBe(own);
  rmSync(folder, { recursive: true });
});
