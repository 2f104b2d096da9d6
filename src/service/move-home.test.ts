/*
 * Checks that `moveHome` brings a folder to its new place whole, on one disk and across two, even
 * when it is broken off at any of its steps. `otherDisk` stands in for the file operations,
 * refuses renames between the two places and throws at a chosen step; calling `moveHome` again
 * then has to finish the work.
 */
import {
  cpSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { moveHome } from './move-home.ts';

let folder: string;
let old: string;
let home: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'move-home-'));
  old = join(folder, 'old');
  home = join(folder, 'data/tests');
  mkdirSync(join(old, 'files'), { recursive: true });
  // Only the parent of `home` is made: if `home` existed, the folder would land beside it.
  mkdirSync(join(folder, 'data'));
  writeFileSync(join(old, 'service.sqlite'), 'tests');
  writeFileSync(join(old, 'files/1'), 'upload');
});
afterEach(() => rmSync(folder, { recursive: true, force: true }));

const contentOf = (place: string) =>
  Object.fromEntries(
    ['service.sqlite', 'files/1'].map(name => [name, readFileSync(join(place, name), 'utf8')]),
  );
const whole = { 'service.sqlite': 'tests', 'files/1': 'upload' };

/** A disk that the old place is not on. The work breaks off in the middle of the step with this number. */
function otherDisk(lastStep = Number.POSITIVE_INFINITY) {
  let step = 0;
  const breakOff = () => {
    // Steps count from 0, and the default of infinity is never reached. A refused rename throws
    // before it is counted.
    if (step++ === lastStep) throw new Error('power cut');
  };
  return {
    rename(from: string, to: string) {
      if (from.startsWith(old) !== to.startsWith(old)) throw Object.assign(new Error(), { code: 'EXDEV' });
      breakOff();
      renameSync(from, to);
    },
    copy(from: string, to: string) {
      // Half of the work is done before the break, so a broken step leaves a partial folder
      // behind, as a real one can.
      cpSync(join(from, 'files'), join(to, 'files'), { recursive: true });
      breakOff();
      cpSync(from, to, { recursive: true });
    },
    remove(path: string) {
      rmSync(join(path, 'files'), { recursive: true, force: true });
      breakOff();
      rmSync(path, { recursive: true, force: true });
    },
  };
}

test('tests come to their new place as a whole, whenever the move breaks off', () => {
  expect(moveHome(old, home)).toBe(home);
  expect(contentOf(home)).toEqual(whole);
  // A move across disks has five steps: clear the old copy, copy, set the original aside, rename
  // the copy, remove the original.
  for (let lastStep = 0; lastStep < 5; lastStep++) {
    renameSync(home, old);
    expect(() => moveHome(old, home, otherDisk(lastStep)), `step ${lastStep}`).toThrow('power cut');
    // The result isn't compared: after a break in step 4 the folder is already in place, and this
    // call only clears up and returns `undefined`.
    moveHome(old, home, otherDisk());
    expect(contentOf(home)).toEqual(whole);
    // Neither the copy nor the original set aside may be left over.
    expect([readdirSync(folder), readdirSync(join(folder, 'data'))]).toEqual([['data'], ['tests']]);
  }
});

test('those of a second checkout come beside the first ones', () => {
  mkdirSync(home);
  writeFileSync(join(home, 'service.sqlite'), 'first');
  expect(moveHome(old, home)).toBe(`${home}-2`);
  expect(contentOf(`${home}-2`)).toEqual(whole);
  expect(readFileSync(join(home, 'service.sqlite'), 'utf8')).toBe('first');
  expect(moveHome(old, home)).toBeUndefined();
});
