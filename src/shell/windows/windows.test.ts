/*
 * Runs the window modules together against a fake desktop, covering loading, placing, single
 * windows per page name, closing with and without the page's consent, lookups and external
 * addresses. Each test starts with a new fake shell and an empty tracker, and most read the result
 * from the fake's list of windows. Tests that depend on a page load wait for settle, because
 * showing a window or noting its failure happens in promise callbacks.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { openFakeShell } from '../../../test/fake-shell.ts';
import {
  CloseSecondaryWindowMessageEnum,
  DECIDE_CLOSING,
  LET_CLOSE,
  OpenSecondaryWindowMessageEnum,
  SECONDARY_WINDOW_CLOSING,
} from '../channels/local-pages.ts';
import { shell as state } from '../main/state.ts';
import { setTrainerSettings } from '../settings/settings.ts';
import { createNewAppWindow } from './app-window.ts';
import { setOpenNewWindowsInExternalBrowser } from './external-links.ts';
import { askToClose } from './page-decides.ts';
import { createSecondaryWindow, wishSecondaryWindowClosed } from './secondary-window.ts';
import { closeWindowsOfSession, findEditorOfSession, openSecondaryWindowFor } from './secondary-windows.ts';
import { WindowTracker } from './window-tracker.ts';

let shell: ReturnType<typeof openFakeShell>;
/**
 * Pending promise callbacks run before setImmediate fires, so the handlers after a fake page load
 * have had their turn.
 */
const settle = () => new Promise<void>(resolve => setImmediate(resolve));
/**
 * The first window belongs to the fake shell itself, so only those that a test opened are left.
 */
const opened = () => shell.desktop.windows.slice(1);

beforeEach(() => {
  for (const name of ['debug', 'warn', 'error'] as const) {
    vi.spyOn(console, name).mockImplementation(() => {});
  }
  shell = openFakeShell();
  // The state module is shared between tests, and a tracker kept from the last one would still
  // hold its records.
  state.windowTracker = new WindowTracker();
});

test('a window is shown when its page has loaded, at its place if it has one', async () => {
  const options = { title: 'Steps', pageName: 'steps', pathSearch: 'a=1', isVornTrainer: true };
  // An offset of 0 counts as not given: 0 && 40 yields 0, and spreading that adds neither x nor y,
  // as the check for x below shows.
  const window = createNewAppWindow({ ...options, path: 'trainer', xOffset: 0, yOffset: 40 });
  expect(window.isVisible()).toBe(false);
  await settle();
  expect(window.isVisible()).toBe(true);
  expect(window.page.url()).toMatch(/^\/trainer\?a=1.*page=steps$/);
  expect(opened()[0]!.options).not.toHaveProperty('x');
  expect(opened()[0]!.options.processArgs).toContain('_vornDesktopTrainer');
  // The added slash turns even a complete address into a route of the local application.
  createNewAppWindow({ disableControlBar: false, path: 'https://elsewhere.example/' });
  expect(opened()[1]!.page.url()).toBe('/https://elsewhere.example/?');
});

const notes = {
  pageName: 'notes',
  title: 'Notes',
  width: 700,
  height: 500,
  closeMessage: CloseSecondaryWindowMessageEnum.CLOSE_RELEASE_NOTES,
};

test('there is one window for a page name; any page closes it, and then there may be another', async () => {
  createSecondaryWindow(notes);
  createSecondaryWindow(notes);
  expect(opened()).toHaveLength(1);
  const [window] = opened();
  expect(window!.isFocused()).toBe(true);
  // The expected corner follows from a centre at 800, 500: 800 - 350 = 450 and 500 - 250 = 250.
  expect(window!.getBounds()).toEqual({ x: 450, y: 250, width: 700, height: 500 });
  expect(state.windowTracker.getAllSecondaryWindows()).toEqual([window]);
  // The message comes from the main window's page, not from the one that closes.
  shell.window.page.bridge.send(notes.closeMessage);
  expect(window!.isDestroyed()).toBe(true);
  expect(state.windowTracker.getAlreadyOpenWindowByName('notes')).toBeUndefined();
  // The lookup just above refreshed the tracker, which is what removed the record of the destroyed
  // window.
  expect(state.windowTracker.windowMetadataByWindowId).toEqual({});
  createSecondaryWindow(notes);
  expect(opened()).toHaveLength(1);
});

test('a trainer that stays on top covers no window that opens beside it', () => {
  setTrainerSettings({ alwaysOnTop: true });
  for (const isTraining of [false, true]) {
    shell.surroundings.testBrowser = { isTrainingWindowActive: () => isTraining } as never;
    // The page names have to differ, or the second call would only focus the first window.
    createSecondaryWindow({ ...notes, pageName: `notes ${isTraining}` });
  }
  expect(opened().map(({ options }) => options.alwaysOnTop)).toEqual([false, true]);
});

test('a window whose page never came stays hidden, and the next request opens another', async () => {
  const failure = { code: -6, description: 'ERR_FILE_NOT_FOUND', url: '', isMainFrame: true };
  const { createWindow } = shell.desktop;
  shell.desktop.createWindow = options => {
    // The method was taken off its object above, so it needs the fake desktop passed back as this.
    const window = createWindow.call(shell.desktop, options);
    window.page.failure = failure;
    return window;
  };
  createSecondaryWindow(notes);
  const [broken] = opened();
  // The failure is recorded only when the load rejects. Without this wait the second request would
  // find a window not yet known as failed and merely focus it.
  await settle();
  expect(console.error).toHaveBeenCalledWith('Error loading [Notes] window', expect.any(Error));
  expect(broken!.isVisible()).toBe(false);
  shell.desktop.createWindow = createWindow;
  createSecondaryWindow(notes);
  await settle();
  // A single entry shows that the broken window was destroyed, not just left hidden beside the new
  // one.
  expect(opened().map(window => window.isVisible())).toEqual([true]);
});

test('every kind of secondary window opens with a close message of its own', () => {
  for (const message of Object.values(OpenSecondaryWindowMessageEnum)) openSecondaryWindowFor(message);
  expect(opened()).toHaveLength(Object.keys(OpenSecondaryWindowMessageEnum).length);
  for (const message of Object.values(CloseSecondaryWindowMessageEnum)) {
    // Each message has to remove exactly one window; two kinds sharing a close message would make
    // the count fall by two.
    const before = opened().length;
    shell.desktop.channels.emit(message);
    expect(opened()).toHaveLength(before - 1);
  }
  // Every plain object inherits a member of this name, so a simple index would find something;
  // only the object's own keys may count as windows.
  openSecondaryWindowFor('constructor' as never);
  expect(opened()).toEqual([]);
});

test('a page that has something to lose is asked before its window closes, not when the session has ended', () => {
  openSecondaryWindowFor(OpenSecondaryWindowMessageEnum.OPEN_HTTP_REQUEST_EDITOR_MESSAGE);
  openSecondaryWindowFor(OpenSecondaryWindowMessageEnum.OPEN_RELEASE_NOTES);
  const [editor, news] = opened();
  // This marks the page as having something to lose; without it the wish below would close the
  // window at once.
  editor!.page.bridge.send(DECIDE_CLOSING, true);
  wishSecondaryWindowClosed('http-request-editor');
  expect(editor!.page.sent).toContainEqual([SECONDARY_WINDOW_CLOSING]);
  expect(opened()).toEqual([editor, news]);
  // The end of the session destroys the editor without asking its page, while the release notes
  // are marked to outlive it.
  closeWindowsOfSession();
  expect(opened()).toEqual([news]);
});

test('who closes the trainer is asked about an open editor first, and closes both or none', async () => {
  openSecondaryWindowFor(OpenSecondaryWindowMessageEnum.OPEN_CODE_EDITOR_MESSAGE);
  const [editor] = opened();
  const { bridge } = editor!.page;
  // An open editor alone does not count, only one whose page has asked to decide.
  expect(findEditorOfSession()).toBeUndefined();
  bridge.send(DECIDE_CLOSING, true);
  expect(findEditorOfSession()).toBe(editor);
  const kept = askToClose(editor!);
  // Sent a second time, while askToClose is waiting, the same message means that the person keeps
  // the window, and the promise gives false.
  bridge.send(DECIDE_CLOSING, true);
  expect(await kept).toBe(false);
  const closed = askToClose(editor!);
  // Letting go closes the window, and its closed event is what resolves the promise with true.
  bridge.send(LET_CLOSE);
  expect(await closed).toBe(true);
  expect(opened()).toEqual([]);
});

test('a page that hangs keeps its window open for a moment only', async () => {
  // The fake clock has to be in place before the close request starts the 15 second limit, or
  // advancing it would not reach that timer.
  vi.useFakeTimers();
  openSecondaryWindowFor(OpenSecondaryWindowMessageEnum.OPEN_CODE_EDITOR_MESSAGE);
  const [editor] = opened();
  editor!.page.bridge.send(DECIDE_CLOSING, true);
  editor!.close();
  await vi.advanceTimersByTimeAsync(60_000);
  // The page still answers the script it is given, so even a minute without a decision does not
  // close its window.
  expect(opened()).toEqual([editor]);
  // A promise that never settles plays the hanging page, so the limit runs out and the window
  // closes without its consent.
  vi.spyOn(editor!.page, 'run').mockReturnValue(new Promise(() => {}));
  editor!.close();
  await vi.advanceTimersByTimeAsync(60_000);
  vi.useRealTimers();
  expect(opened()).toEqual([]);
});

test('the newest window of a test is found, and none for an empty id', () => {
  const { windowTracker } = state;
  // Two windows share an id to show that the newer one wins, and one has an empty id that the
  // lookup must refuse to match.
  const windows = ['', 'i', 'i'].map(testInvariantId => {
    const window = createNewAppWindow({});
    windowTracker.registerWindow({ windowId: window.id, testInvariantId });
    return window;
  });
  expect(windowTracker.getAlreadyOpenWindow('i')).toBe(windows[2]);
  expect(windowTracker.getAlreadyOpenWindow('')).toBeUndefined();
  // The shell's own window was never registered, yet it is listed, and last because it is the
  // oldest.
  expect(windowTracker.getAllWindows().at(-1)).toBe(shell.window);
});

test('only addresses for a browser or a mail leave the application', () => {
  const { page } = shell.view;
  setOpenNewWindowsInExternalBrowser(page);
  // Two of these have schemes that are not on the list, and the last cannot be parsed at all,
  // which leaves it without a scheme.
  for (const url of [
    'https://a.example/',
    'file:///etc/passwd',
    'mailto:a@b.example',
    'smb://x/',
    'no address',
  ]) {
    page.newWindow.emit(url);
  }
  expect(shell.desktop.opened).toEqual(['https://a.example/', 'mailto:a@b.example']);
});
