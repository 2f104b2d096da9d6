import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openFakeShell } from '../../../test/fake-shell.ts';
import type { FakeWindow } from '../../platform/testing/fake-window.ts';
import { DECIDE_CLOSING, LET_CLOSE } from '../../shell/channels/local-pages.ts';
import { shell as state } from '../../shell/main/state.ts';
import { readUnsavedWork } from '../../shell/main/unsaved-work.ts';
import { WindowTracker } from '../../shell/windows/window-tracker.ts';
import type { UnsavedApiTest } from '../editor-window/contract.ts';
import { openEditorWindow } from '../editor-window/editor-window.ts';
import { ApiTestEditorWindows } from './editor-windows.ts';

let shell: ReturnType<typeof openFakeShell>;
let editors: ApiTestEditorWindows;
const opened = () => shell.desktop.windows.slice(1) as FakeWindow[];

beforeEach(() => {
  shell = openFakeShell();
  state.windowTracker = new WindowTracker();
  editors = new ApiTestEditorWindows();
});
afterEach(() => {
  editors.closeAllApiTestWindows();
  vi.unstubAllGlobals();
});

/** The page of the last window, as it starts. */
async function startPage() {
  const window = opened().at(-1)!;
  await new Promise(setImmediate);
  const [, channelId = ''] = /[?]channel=([\w-]+)/.exec(window.page.url())!;
  vi.stubGlobal('window', { desktopApi: window.page.bridge });
  return { window, page: openEditorWindow(channelId) };
}

const edited = { workspaceId: 'w/1', testId: 't', testName: 'Orders', branchName: 'master' };

test('each test has one window, which knows what it was opened with', async () => {
  await editors.editApiTest({ ...edited, apiUrlOverride: 'http://api.example' });
  const { window, page } = await startPage();
  expect(window.page.url()).toMatch(/^\/main\/workspaces\/w%2F1\/tests\/t\/edit\?channel=/);
  expect(window.title).toContain('Orders');
  expect(page.config).toEqual({
    workspaceId: 'w/1',
    branchName: 'master',
    apiUrlOverride: 'http://api.example',
  });
  await editors.editApiTest(edited);
  expect(opened()).toHaveLength(1);
  expect(window.isFocused()).toBe(true);
  await editors.editApiTest({ ...edited, branchName: 'other' });
  await editors.editApiTest({ workspaceId: 'w', test: { name: 'New' } });
  expect(opened()).toHaveLength(3);
  expect((await startPage()).page.config.test).toEqual({ name: 'New' });
  await page.onTestPropertiesChange({ name: 'Orders 2' });
  expect(window.title).toContain('Orders 2');
  editors.closeAllApiTestWindows();
  expect(opened()).toEqual([]);
});

test('a window closes once its page agrees, and the web application has heard of the saved test', async () => {
  await editors.editApiTest(edited);
  opened()[0]!.close();
  expect(opened()).toEqual([]);

  const quit = vi.spyOn(shell.desktop, 'quit').mockImplementation(() => {});
  await editors.editApiTest(edited);
  const { window, page } = await startPage();
  const asked = vi.fn();
  page.onCloseRequested(asked);
  window.close(true);
  expect(asked).toHaveBeenCalledOnce();
  page.handleCancelClose();
  const isClosed = editors.askToCloseApiTestWindows();
  page.handleCancelClose();
  expect(await isClosed).toBe(false);
  // A dialog with something typed is asked first.
  const { bridge } = window.page;
  bridge.send(DECIDE_CLOSING, true);
  asked.mockClear();
  const isLeft = editors.askToCloseApiTestWindows();
  expect(asked).not.toHaveBeenCalled();
  bridge.send(DECIDE_CLOSING, true);
  expect(await isLeft).toBe(false);
  bridge.send(LET_CLOSE);
  expect(asked).toHaveBeenCalledOnce();
  bridge.send(DECIDE_CLOSING, false);
  window.close(true);
  expect(window.isDestroyed()).toBe(false);

  const test = { invariant_id: 't', organization_id: 'w' };
  await page.handleClose(test, 'master', { id: 'plan' });
  expect(window.isDestroyed()).toBe(true);
  expect(quit).toHaveBeenCalledOnce();
  await vi.waitFor(() => expect(shell.view.page.scripts.at(-1)).toContain('TRAINER_SAVE_REFRESH'));
  expect(shell.view.page.scripts.at(-1)).toContain(
    '"journeyVariantId":"t","branchName":"master","planId":"plan"',
  );
});

test('what a window leaves unsaved is taken up by another one, without the passwords in its file', async () => {
  const userData = mkdtempSync(join(tmpdir(), 'editors-'));
  Object.assign(shell.desktop.paths, { userData });
  const credentials = { id: 'c', properties: { password: 's3cret' } };
  await editors.editApiTest({ ...edited, credentials });
  const unsaved = { document: { test: { name: 'Orders 2' } }, branchName: 'other' } as UnsavedApiTest;
  (await startPage()).page.keepUnsaved(unsaved);
  const loadedAgain = (await startPage()).page;
  expect(loadedAgain.config).toMatchObject({ branchName: 'other', unsaved });
  editors.closeAllApiTestWindows();
  const [work] = await vi.waitFor(async () => {
    const found = await readUnsavedWork('');
    expect(found).toHaveLength(1);
    return found;
  });
  expect(work).toMatchObject({ kind: 'api-test', name: 'Orders 2' });
  expect(editors.isOpen(work!.id)).toBe(false);
  expect(JSON.stringify(work)).not.toContain('s3cret');

  await editors.takeUpApiTest(work!.id, work!.content);
  expect(editors.isOpen(work!.id)).toBe(true);
  const { page } = await startPage();
  expect(page.config).toMatchObject({ branchName: 'other', unsaved });
  await page.handleClose();
  expect(await readUnsavedWork('')).toEqual([]);
  rmSync(userData, { recursive: true });
});

test('a save that a window does not end is kept until it is taken back', async () => {
  const userData = mkdtempSync(join(tmpdir(), 'editors-'));
  Object.assign(shell.desktop.paths, { userData });
  await editors.editApiTest(edited);
  const { page } = await startPage();
  const save = { branch: 'master', flows: [] };
  const kept = async () => (await readUnsavedWork('', 'save-')).map(({ content }) => content);
  await page.keepSave(save);
  expect(await kept()).toEqual([save]);
  await page.keepSave(undefined);
  expect(await kept()).toEqual([]);
  await page.keepSave(save);
  editors.closeAllApiTestWindows();
  expect(await kept()).toEqual([save]);
  rmSync(userData, { recursive: true });
});

test('a web application that cannot be told keeps no window open', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await editors.editApiTest(edited);
  const { window, page } = await startPage();
  page.afterSave = () => Promise.reject(new Error('gone'));
  await page.handleClose({ invariant_id: 't' }, 'master');
  expect(window.isDestroyed()).toBe(true);
});
