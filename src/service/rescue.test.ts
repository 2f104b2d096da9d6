/*
 * Damages a real database file in a temporary folder in two ways, then checks that openRecords
 * brings back what is readable, complains once and keeps one damaged file. Every case opens the
 * file twice: the first start does the rescue, the second has to find a sound file.
 */
import { mkdtempSync, readdirSync, rmSync, statSync, truncateSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openRecords } from './rescue.ts';

const count = 200;
let folder: string;
let path: string;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'rescue-'));
  path = join(folder, 'service.sqlite');
});
afterEach(() => {
  vi.restoreAllMocks();
  rmSync(folder, { recursive: true });
});

test.each<[string, () => void, least: number]>([
  ['was only half written', () => truncateSync(path, statSync(path).size / 2), count / 4],
  ['holds something else', () => writeFileSync(path, 'no database'.repeat(1000)), 0],
])('of a file that %s, what can be read is there again, and the file is kept', (_, damage, least) => {
  const told = vi.spyOn(console, 'error').mockImplementation(() => {});
  const before = openRecords(path);
  for (let at = 0; at < count; at++) before.create('test', { name: `${at}`, note: 'x'.repeat(3000) });
  before.close();
  damage();
  for (let start = 0; start < 2; start++) {
    const records = openRecords(path);
    const { length } = records.list('test');
    expect(length).toBeGreaterThanOrEqual(least);
    // The second start also counts the record created at the end of the first, so the rescued rows
    // plus one must still stay below 200.
    expect(length).toBeLessThan(count);
    records.create('test', {});
    records.close();
  }
  expect(told).toHaveBeenCalledOnce();
  expect(readdirSync(folder).filter(name => name.includes('damaged'))).toHaveLength(1);
});
