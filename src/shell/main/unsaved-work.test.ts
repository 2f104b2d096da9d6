import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FakeDesktop } from '../../platform/testing/fake-desktop.ts';

const data = () => mkdtempSync(join(tmpdir(), 'unsaved-'));
let userData: string;
let desktop: FakeDesktop;
/** As after a start of the application. */
async function start() {
  vi.resetModules();
  const { setDesktop } = await import('../desktop.ts');
  desktop = new FakeDesktop();
  Object.assign(desktop.paths, { userData });
  setDesktop(desktop);
  return import('./unsaved-work.ts');
}
const workOf = (person: string, name: string) => () => ({
  kind: 'training' as const,
  person,
  name,
  content: { typed: 's3cret' },
});

beforeEach(() => {
  userData = data();
});
afterEach(() => rmSync(userData, { recursive: true }));

test('the next start offers a person what was not saved, and nobody else can read it', async () => {
  const before = await start();
  before.keepUnsavedWork('one', workOf('ann', 'Pay'));
  before.keepUnsavedWork('one', workOf('ann', 'Buy'));
  before.keepUnsavedWork('two', workOf('bob', 'Sell'));
  await before.finishUnsavedWork();

  const after = await start();
  expect(await after.readUnsavedWork('ann')).toEqual([
    expect.objectContaining({ id: 'one', name: 'Buy', content: { typed: 's3cret' } }),
  ]);
  const folder = join(userData, 'unsaved');
  for (const name of readdirSync(folder)) {
    expect(statSync(join(folder, name)).mode & 0o777).toBe(0o600);
    expect(readFileSync(join(folder, name), 'utf8')).not.toContain('s3cret');
  }
  // What can't be read stands in nobody's way.
  vi.spyOn(console, 'error').mockReturnValue();
  mkdirSync(join(folder, 'broken.work'));
  expect(await after.readUnsavedWork('ann')).toHaveLength(1);
});

test('what was saved or discarded stays away, whatever is still on its way', async () => {
  const work = await start();
  work.keepUnsavedWork('one', workOf('ann', 'Buy'));
  await vi.waitFor(async () => expect(await work.readUnsavedWork('ann')).toHaveLength(1));
  work.keepUnsavedWork('one', workOf('ann', 'Buy'));
  work.forgetUnsavedWork('one');
  work.keepUnsavedWork('one', workOf('ann', 'Buy'));
  await work.finishUnsavedWork();
  expect(await work.readUnsavedWork('ann')).toEqual([]);
});

test('who works learns once that nothing can be kept, and when it is kept again', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const work = await start();
  const folder = join(userData, 'unsaved');
  writeFileSync(folder, 'in the way');
  // A message would go with the window that lies over the others while a test is opened.
  const { setMainLoadingAnimationWindow } = await import('./state.ts');
  setMainLoadingAnimationWindow(desktop.createWindow({} as never));
  work.keepUnsavedWork('one', workOf('ann', 'Buy'));
  await work.unsavedWorkIsKept('one');
  expect(desktop.messageBoxes).toEqual([]);
  setMainLoadingAnimationWindow(undefined);
  for (const name of ['Buy', 'Pay']) {
    work.keepUnsavedWork('one', workOf('ann', name));
    await work.unsavedWorkIsKept('one');
  }
  expect(desktop.messageBoxes).toHaveLength(1);
  rmSync(folder);
  // What a full disk has made of the key.
  mkdirSync(folder);
  writeFileSync(join(folder, 'key'), '');
  // Nothing else has changed since.
  await work.unsavedWorkIsKept('one');
  expect(desktop.messageBoxes.map(({ type }) => type)).toEqual(['warning', 'info']);
  expect(await work.readUnsavedWork('ann')).toMatchObject([{ name: 'Pay' }]);
});
