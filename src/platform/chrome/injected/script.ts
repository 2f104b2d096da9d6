import type { BridgeTransport, ChannelArguments } from '../../bridge-transport.ts';
import { keepEarlyKeys } from './early-keys.ts';
import { openFolderDialogs } from './folder-dialog.ts';
import { desktopHabits, keyName, passOtherAddresses, rememberKeys } from './habits.ts';
import { look } from './look.ts';
import { openMenus } from './menus.ts';
import { openMessageBoxes } from './message-box.ts';
import { openOverlay } from './overlay.ts';
import { openStage } from './stage.ts';
import { openTransport, type PageMessage } from './transport.ts';
import { coverWhileWaiting } from './waiting.ts';

/** What a frame is to the desktop; it decides what its page is given. */
export interface FrameRole {
  kind: 'window' | 'local' | 'webApp' | 'plain';
  processArgs: string[];
  /** In place of the browser's own. */
  language?: string;
}

export interface InjectionOptions {
  /** Names of the global functions by which page and main process reach each other, drawn anew for each run. */
  binding: string;
  inbox: string;
  localOrigin: string;
  browserKeys: string[];
  bridges: { local: string; webApp: string };
}

/** Beside it every document has a script in a world of its own, with what the main process may believe. */
export const ownWorld = { worldName: 'desktop', source: `(${rememberKeys})(${keyName})` };

/** Channels of the desktop itself begin with this; bridges never see them. */
export const ownChannel = 'desktop:';

const parts = {
  openTransport,
  passOtherAddresses,
  desktopHabits,
  keyName,
  openStage,
  openMenus,
  openMessageBoxes,
  openFolderDialogs,
  openOverlay,
  coverWhileWaiting,
  keepEarlyKeys,
};

/**
 * The script that every document of a browser session runs first. Frames with a process of their own get their
 * `role` with it; those that share the window's process find it on the frame's element.
 */
export function injectedScript(options: InjectionOptions, role?: FrameRole): string {
  const { bridges, ...site } = options;
  const functions = Object.entries(parts).map(([name, part]) => `${name}: ${part}`);
  const scripts = Object.entries(bridges).map(([name, text]) => `${name}(desktopTransport) {\n${text}\n}`);
  return `(${start})(${JSON.stringify({ ...site, role, look, ownChannel })}, {${functions}}, {${scripts}})`;
}

type Site = Omit<InjectionOptions, 'bridges'> & { role?: FrameRole; look: string; ownChannel: string };
type Bridges = Record<'local' | 'webApp', (transport: BridgeTransport) => void>;

function start(site: Site, desktop: typeof parts, bridges: Bridges): void {
  const scope = globalThis as unknown as Record<string, ((text: string) => void) | undefined>;
  const binding = scope[site.binding];
  delete scope[site.binding];
  if (!binding || location.href === 'about:blank') return;

  const isTop = window === window.top;
  if (!isTop && window.parent !== window.top) return;
  const onElement = isTop ? undefined : window.frameElement?.getAttribute('data-page');
  const role: FrameRole | undefined =
    site.role ??
    (isTop ? { kind: 'window', processArgs: [] } : onElement ? JSON.parse(onElement) : undefined);
  const isOwn = location.origin === site.localOrigin;
  if (!role || (role.kind === 'window' && !isOwn)) return;

  const post = (message: PageMessage) => binding(JSON.stringify(message));
  const tell = (what: string, ...args: unknown[]) => post({ tell: what, args });
  desktop.passOtherAddresses(tell);
  if (role.kind === 'plain') return;

  const isLocal = role.kind === 'local' && isOwn;
  const transport = desktop.openTransport(post, {
    inbox: site.inbox,
    processArgs: role.processArgs,
    ...(isLocal ? { blockingAddress: `${site.localOrigin}/.desktop/send` } : {}),
  });
  const hear = (what: string, listener: (...args: ChannelArguments) => void) =>
    void transport.on(site.ownChannel + what, listener);

  const habits = desktop.desktopHabits(tell, {
    isWindowPage: role.kind === 'local',
    browserKeys: site.browserKeys,
    keyName: desktop.keyName,
  });
  hear('menu-keys', habits.setKeys);
  hear('title', habits.setTitle);
  hear('refocus', habits.refocus);
  desktop.keepEarlyKeys({ tell, hear });
  if (role.kind === 'window') {
    addEventListener('DOMContentLoaded', () => {
      const tools = { tell, hear, openOverlay: desktop.openOverlay };
      desktop.openStage(tools, site.look);
      desktop.openMenus(tools);
      desktop.openMessageBoxes(tools);
      desktop.openFolderDialogs(tools);
      desktop.coverWhileWaiting(tools);
      tell('ready');
    });
  } else {
    tell('ready');
    if (isLocal) bridges.local(transport);
    if (role.kind === 'webApp') bridges.webApp(transport);
  }
}
