import type { ChromeWindow, WindowHome } from './chrome-window.ts';
import type { RoleActions } from './menu-model.ts';

/** By which a page knows commands that it may have a meaning of its own for. */
const keyNames: Readonly<Record<string, string>> = { undo: 'Undo', redo: 'Redo' };

/** The standard commands of menus, in the window where one was chosen. */
export function windowCommands(window: ChromeWindow, { quit, about, zoom }: WindowHome): RoleActions {
  const toggle = (wanted: 'fullscreen' | 'minimized') =>
    window.whenOpen(async ({ session, windowId }) => {
      const { bounds } = await session.send('Browser.getWindowBounds', { windowId });
      const windowState = bounds.windowState === wanted ? 'normal' : wanted;
      await session.send('Browser.setWindowBounds', { windowId, bounds: { windowState } });
    });

  return {
    quit,
    about,
    /** The menu had the focus; the command is for the page that has it again. */
    edit: command =>
      window.whenOpen(async ({ session }) => {
        const key = { key: keyNames[command] ?? 'Unidentified', commands: [command] };
        await window.refocused;
        await session.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', ...key });
        await session.send('Input.dispatchKeyEvent', { type: 'keyUp', ...key });
      }),
    zoom,
    reload() {
      for (const page of window.pages()) page.reload();
    },
    toggleDevTools: () => window.showDevTools(true),
    toggleFullScreen: () => toggle('fullscreen'),
    minimize: () => toggle('minimized'),
    close: () => window.close(),
  };
}
