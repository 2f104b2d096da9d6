/*
 * Puts a fake desktop, a window, a view and a store without logic in the places where the shell
 * looks for the real ones. These places are shared by the whole module graph, so a later call
 * replaces what an earlier one has set. The caller gets the same objects back, to change the state
 * or to read what was dispatched.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { vi } from 'vitest';
import { FakeDesktop } from '../src/platform/testing/fake-desktop.ts';
import { setDesktop } from '../src/shell/desktop.ts';
import { setMainWindow, setVornAppView } from '../src/shell/main/state.ts';
import { type Surroundings, setSurroundings } from '../src/shell/surroundings.ts';
import { readTexts, writeTexts } from '../src/shell/texts/text-files.ts';
import { startTexts } from '../src/shell/texts/texts.ts';

/** A desktop without a screen, with a main window and the web application's view in it, and nothing around. */
export function openFakeShell(given: Partial<Surroundings> = {}) {
  // As for users.
  process.env.DESKTOP_IS_DEV ??= '0';
  const desktop = new FakeDesktop();
  setDesktop(desktop);
  const window = desktop.createWindow({
    width: 1000,
    height: 800,
    title: 'vorn',
    bridge: 'local',
    processArgs: [],
  });
  const view = desktop.createView({ bridge: 'webApp' });
  setMainWindow(window);
  setVornAppView(view);
  // Hands the action back, and the mock keeps each call for the test to look at.
  const dispatch = vi.fn((action: unknown) => action);
  // getState returns this very object, so a test can change it in place; subscribers are not told.
  const state = {
    main: { appUpdateAvailable: false },
    walkthrough: { isInProgress: false },
    training: { mobile: {} as Record<string, any> },
  };
  // For example, setSystemOS('linux') gives { type: 'setSystemOS', args: ['linux'] }.
  const action =
    (type: string) =>
    (...args: unknown[]) => ({ type, args });
  const surroundings: Surroundings = {
    store: { dispatch, getState: () => state, subscribe: () => () => {} },
    actions: {
      cancelSelection: action('cancelSelection'),
      closeAndResetTraining: action('closeAndResetTraining'),
      handleLoginResult: action('handleLoginResult'),
      resetUpdateAvailableAction: action('resetUpdateAvailable'),
      setCurrentWorkspace: action('setCurrentWorkspace'),
      setSystemOS: action('setSystemOS'),
      updateAvailableAction: action('updateAvailable'),
    },
    ...given,
  };
  // What was given replaces whole entries: whoever passes actions has to pass all that are needed.
  setSurroundings(surroundings);
  return { desktop, window, view, state, dispatch, surroundings };
}

/** The texts as people read them; without this a text is its key. */
export async function useRealTexts(): Promise<void> {
  const folder = mkdtempSync(join(tmpdir(), 'vorn-texts-'));
  writeTexts(readTexts(join(import.meta.dirname, '../resources/texts')), [folder]);
  await startTexts(folder);
  // Only after startTexts has finished with the folder.
  rmSync(folder, { recursive: true });
}
