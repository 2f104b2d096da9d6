/*
 * Changes the size through one Zoom and reads it back through a new one on the same file: two
 * steps up from 1 lead to 1.25, and a stored 40 is no step, so 1 stands.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { Zoom } from './zoom.ts';

test('the next start finds the size of texts, and the usual one where the file holds none', () => {
  const folder = mkdtempSync(join(tmpdir(), 'zoom-'));
  const file = join(folder, 'zoom');
  const zoom = new Zoom(file);
  for (let step = 0; step < 2; step++) zoom.change(1);
  expect(new Zoom(file).factor).toBe(1.25);
  zoom.change(0);
  expect(new Zoom(file).factor).toBe(1);
  writeFileSync(file, '40');
  expect(new Zoom(file).factor).toBe(1);
  rmSync(folder, { recursive: true });
});
