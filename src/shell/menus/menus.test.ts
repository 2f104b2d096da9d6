import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { unzipSync } from 'fflate';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { openFakeShell, useRealTexts } from '../../../test/fake-shell.ts';
import type { MenuEntry } from '../../platform/index.ts';
import type { FakeWindow } from '../../platform/testing/fake-window.ts';
import { DECIDE_CLOSING } from '../channels/local-pages.ts';
import { LoggingType } from '../channels/settings.ts';
import { SupportedPlatforms } from '../config/platform.ts';
import { LOADING_WINDOW_TITLE } from '../main/loading-window.ts';
import { shell as state } from '../main/state.ts';
import { autoUpdater } from '../main/updater.ts';
import type { MobileTrainer, TestBrowserSessions } from '../surroundings.ts';
import { changeLanguage } from '../texts/texts.ts';
import { letPageDecide } from '../windows/page-decides.ts';
import { createWebAppViewContextMenu } from './context-menus.ts';
import { buildFakeUpdateInfo, relaunchCachedTrainingSession } from './internal-menu.ts';
import { MenuManager } from './menu-manager.ts';
import { saveMobileScreenAndSource } from './troubleshooting/mobile-bundle.ts';
import { applyNetworkLogging } from './troubleshooting/network-logging.ts';
import { resetAllAppData } from './troubleshooting/reset-data.ts';
import { refreshTrainer, savePageSnapshot } from './troubleshooting/test-browser-page.ts';

const folder = mkdtempSync(join(tmpdir(), 'menus-'));
let shell: ReturnType<typeof openFakeShell>;

const settle = () => new Promise<void>(resolve => setImmediate(resolve));
const labels = (menu: MenuEntry | undefined) =>
  menu?.submenu?.map(({ type, label, visible }) =>
    visible === false ? '' : type === 'separator' ? '-' : label,
  );

function showMenus(platform: SupportedPlatforms) {
  const manager = new MenuManager('prod', platform, autoUpdater, state.windowTracker);
  manager.setAppMenus();
  const menus: Record<string, MenuEntry> = Object.fromEntries(
    shell.desktop.applicationMenu.map(menu => [menu.label, menu]),
  );
  const choose = (menu: string, label: string) =>
    menus[menu]!.submenu!.find(entry => entry.label === label)!.click!();
  return { manager, menus, choose };
}

beforeAll(useRealTexts);
beforeEach(() => {
  for (const name of ['log', 'error'] as const) vi.spyOn(console, name).mockImplementation(() => {});
  shell = openFakeShell();
  shell.desktop.paths.downloads = folder;
});
afterAll(() => rmSync(folder, { recursive: true }));

test('the menus are those of the system', () => {
  const { menus: linux } = showMenus(SupportedPlatforms.linux);
  expect(Object.keys(linux)).toEqual(['File', 'Edit', 'View', 'Window', 'Troubleshooting']);
  expect(labels(linux.File)).toEqual(['Quit']);
  expect(labels(linux.Edit)?.slice(-4)).toEqual(['Paste', 'Delete', '-', 'Select All']);
  expect(labels(linux.View)?.slice(0, 6)).toEqual(['Reload', '', '', '', '-', 'Reset zoom']);
  shell.state.walkthrough.isInProgress = true;
  const { menus: mac } = showMenus(SupportedPlatforms.macos);
  expect(Object.keys(mac)[0]).toBe('vorn');
  expect(labels(mac.File)).toEqual(['Close']);
  expect(labels(mac.Edit)?.at(-1)).toBe('Speech');
  expect(labels(mac.View)?.slice(0, 4)).toEqual(['', '', '', '']);
});

test('the Window menu follows the windows, and every menu the language', async () => {
  const { manager } = showMenus(SupportedPlatforms.linux);
  manager.startWindowListener();
  const listed = () => labels(shell.desktop.applicationMenu[3])?.slice(2);
  const open = (title: string, show = true) =>
    shell.desktop.createWindow({ width: 1, height: 1, title, show, bridge: 'local', processArgs: [] });
  open(LOADING_WINDOW_TITLE);
  open('hidden', false);
  const notes = open('vorn :: Notes');
  shell.window.title = 'Main';
  await settle();
  expect(listed()).toEqual(['Notes', 'Main']);
  notes.destroy();
  shell.window.focus();
  await changeLanguage('ja');
  await settle();
  expect(listed()).toEqual(['Main']);
  expect(shell.desktop.applicationMenu[3]).toMatchObject({ label: 'ウィンドウ' });
  manager.stopWindowListener();
  await changeLanguage('en');
});

test('the address of the web application is copied as it is, or as a link to the desktop', async () => {
  const { choose } = showMenus(SupportedPlatforms.linux);
  const address = 'https://app.vorn.example/workspaces/w1';
  await shell.view.page.load(address);
  choose('Edit', 'Copy URL for browser');
  expect(await shell.desktop.clipboard.readText()).toBe(address);
  choose('Edit', 'Copy URL for app');
  expect(await shell.desktop.clipboard.readText()).toBe(
    'vorn-app://openLink?appPath=%2Fworkspaces%2Fw1&workspaceId=w1',
  );
  createWebAppViewContextMenu(shell.view);
  shell.view.page.contextMenu.emit({ x: 1, y: 2, selectionText: 'a', isEditable: false });
  expect(labels({ submenu: shell.desktop.popup!.menu })?.slice(0, 8)).toEqual([
    'Back',
    'Forward',
    'Reload',
    '-',
    'Copy URL for browser',
    'Copy URL for app',
    '-',
    'Copy',
  ]);
});

test('no command to reload takes what is typed into a form of the trainer, whose steps can be searched', () => {
  const trainer = shell.desktop.createWindow({
    width: 1,
    height: 1,
    title: 'Trainer',
    bridge: 'local',
    processArgs: [],
  }) as FakeWindow;
  letPageDecide(trainer);
  const find = () =>
    showMenus(SupportedPlatforms.linux).menus.Edit!.submenu!.find(({ label }) => label === 'Find');
  expect(find()).toMatchObject({ enabled: false });
  shell.surroundings.testBrowser = {
    getTrainingWindow: () => trainer,
    isTrainingWindowActive: () => true,
  } as unknown as TestBrowserSessions;
  expect(find()).toMatchObject({ enabled: true });
  const { menus } = showMenus(SupportedPlatforms.linux);
  const reloads = menus.View!.submenu!.filter(
    ({ label, accelerator }) => /reload/i.test(label!) && accelerator !== '',
  );
  const reloadAll = () => {
    for (const { click } of reloads) click!();
    return trainer.page.calls.filter(call => call === 'reload').length;
  };
  trainer.focus();
  trainer.page.bridge.send(DECIDE_CLOSING, true);
  expect(reloadAll()).toBe(0);
  trainer.page.bridge.send(DECIDE_CLOSING, false);
  expect(reloadAll()).toBe(2);
  delete shell.surroundings.testBrowser;
});

test('network logging warns of what it writes unless it is switched off', () => {
  const { menus } = showMenus(SupportedPlatforms.linux);
  const levels = (menu = menus.Troubleshooting) => menu!.submenu![0]!.submenu!;
  levels()[0]!.click!();
  expect(levels(shell.desktop.applicationMenu.at(-1)).map(({ checked }) => checked)).toEqual([
    true,
    false,
    false,
  ]);
  applyNetworkLogging(LoggingType.off);
  const [on, off] = shell.desktop.messageBoxes;
  expect(on).toMatchObject({
    type: 'warning',
    message: expect.stringMatching(/\[verbose\]\.\n\nThis setting/),
  });
  expect(off).toMatchObject({
    type: 'info',
    message: 'The network logging settings have been updated to [off].',
  });
});

test('a reset empties the data folder of all but what people have made', async () => {
  const data = join(folder, 'vorn');
  const fill = () => {
    mkdirSync(join(data, 'Logs'), { recursive: true });
    writeFileSync(join(data, 'Logs', 'a.log'), '');
  };
  Object.assign(shell.desktop.paths, { appData: folder, userData: data });
  fill();
  await resetAllAppData();
  shell.desktop.choose = () => 1;
  shell.desktop.name = 'other';
  await resetAllAppData();
  expect(readdirSync(data)).toEqual(['Logs']);
  expect(shell.desktop.ends).toEqual([]);
  shell.desktop.name = 'vorn';
  const work = ['service', 'service-running.json', 'unsaved'];
  for (const name of work) mkdirSync(join(data, name));
  vi.stubEnv('VORN_SERVICE_DATA', join(data, 'service'));
  await expect(resetAllAppData()).rejects.toThrow('exit 0');
  expect(readdirSync(data).toSorted()).toEqual(work);
  expect(shell.desktop.ends).toEqual(['relaunch', 0]);
});

test('the first visible page of the test browser is saved', async () => {
  const frames: string[] = [];
  const page = (name: string, isVisible: boolean) => ({
    evaluate: async () => isVisible,
    frames: () => [`${name}1`, `${name}2`],
    makeCDPCall: async () => ({ data: name }),
  });
  const getCurrentBrowser = vi.fn();
  const addScriptTagToFrame = async (frame: string) => void frames.push(frame);
  shell.surroundings.testBrowser = {
    getCurrentBrowser,
    addScriptTagToFrame,
  } as unknown as TestBrowserSessions;
  await savePageSnapshot();
  await refreshTrainer();
  expect(shell.desktop.errorBoxes.map(({ detail }) => detail)).toEqual([
    'There was an error getting the page snapshot: No active browser found',
    'There was an error while refreshing the trainer: No active browser found',
  ]);
  const pages = async () => [page('a', false), page('b', true)];
  getCurrentBrowser.mockReturnValue({ isConnected: () => true, pages });
  await savePageSnapshot();
  const saved = readdirSync(folder).find(name => name.endsWith('.mhtml'))!;
  expect(readFileSync(join(folder, saved), 'utf8')).toBe('b');
  await refreshTrainer();
  expect(frames).toEqual(['a1', 'a2', 'b1', 'b2']);
});

test.each([
  ['android', 4],
  ['ios', 5],
])('the bundle of a device with %s has %i files', async (platformName, count) => {
  shell.surroundings.mobile = {
    getActiveMobileTestEnvironment: () => ({
      getDriver: () => ({ takeScreenshot: async () => btoa('PNG') }),
      getConfig: () => ({ app: { platformName } }),
    }),
    getPageSource: async (level: string) => `<${level}/>`,
    parsePageSource: () => ({ a: 1 }),
  } as unknown as MobileTrainer;
  shell.state.training.mobile = { deviceDetails: { pixelRatio: 2 }, windowSize: { width: 9 } };
  await saveMobileScreenAndSource();
  const name = readdirSync(folder).find(file => file.endsWith('.zip'))!;
  const files = unzipSync(readFileSync(join(folder, name)));
  rmSync(join(folder, name));
  expect(Object.keys(files)).toHaveLength(count);
  expect(Buffer.from(files['pageScreenshot.png']!).toString()).toBe('PNG');
  expect(JSON.parse(Buffer.from(files['device.json']!).toString())).toMatchObject({
    sdkVersion: 'unknown',
    scaleFactor: 2,
    nativeScreenWidth: 9,
  });
});

test('the last session starts again as what it was', async () => {
  const editBrowserTest = vi.fn();
  shell.surroundings.testBrowser = {
    getLastTrainingSessionPayload: () => ({ payload: 'p', sessionType: 'edit' }),
    editBrowserTest,
  } as unknown as TestBrowserSessions;
  await relaunchCachedTrainingSession();
  expect(editBrowserTest).toHaveBeenCalledWith('p');
  delete shell.surroundings.testBrowser;
  await relaunchCachedTrainingSession();
  expect(shell.desktop.errorBoxes).toMatchObject([{ title: 'No cached training payload found' }]);
});

test('a made-up release follows the running version', () => {
  shell.desktop.version = '1.4.7';
  const { version, path, releaseNotes } = buildFakeUpdateInfo(true, {
    '1.4.7': { releaseDate: '2027-01-01' },
  });
  expect([version, path]).toEqual(['1.5.0', 'vorn-dev-1.5.0-mac-arm64.zip']);
  expect(Object.keys(JSON.parse(releaseNotes!))).toEqual(['1.5.0', '1.4.7']);
  shell.desktop.version = 'next';
  expect(buildFakeUpdateInfo(false, {}).version).toBe('2.2.2');
});
