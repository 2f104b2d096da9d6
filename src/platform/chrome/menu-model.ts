import type { MenuEntry, MenuRole } from '../desktop.ts';
import type { DrawnEntry } from './injected/menus.ts';

/** What the standard commands of menus do, in the window where one is chosen. */
export interface RoleActions {
  edit(command: string): void;
  zoom(change: number): void;
  reload(): void;
  toggleDevTools(): void;
  toggleFullScreen(): void;
  minimize(): void;
  close(): void;
  quit(): void;
  about(): void;
}

interface Role {
  label: string;
  keys?: string;
  act: (actions: RoleActions) => void;
}

const editing = (label: string, command: string, keys?: string): Role => ({
  label,
  act: actions => actions.edit(command),
  ...(keys ? { keys } : {}),
});

const roles: Partial<Record<MenuRole, Role>> = {
  undo: editing('Undo', 'undo', 'CmdOrCtrl+Z'),
  redo: editing('Redo', 'redo', 'CmdOrCtrl+Shift+Z'),
  cut: editing('Cut', 'cut', 'CmdOrCtrl+X'),
  copy: editing('Copy', 'copy', 'CmdOrCtrl+C'),
  paste: editing('Paste', 'paste', 'CmdOrCtrl+V'),
  pasteAndMatchStyle: editing('Paste and Match Style', 'pasteAndMatchStyle', 'CmdOrCtrl+Shift+V'),
  delete: editing('Delete', 'delete'),
  selectAll: editing('Select All', 'selectAll', 'CmdOrCtrl+A'),
  reload: { label: 'Reload', keys: 'CmdOrCtrl+R', act: actions => actions.reload() },
  forceReload: { label: 'Force Reload', keys: 'CmdOrCtrl+Shift+R', act: actions => actions.reload() },
  toggleDevTools: {
    label: 'Toggle Developer Tools',
    keys: 'CmdOrCtrl+Shift+I',
    act: actions => actions.toggleDevTools(),
  },
  resetZoom: { label: 'Actual Size', keys: 'CmdOrCtrl+0', act: actions => actions.zoom(0) },
  zoomIn: { label: 'Zoom In', keys: 'CmdOrCtrl+Plus', act: actions => actions.zoom(1) },
  zoomOut: { label: 'Zoom Out', keys: 'CmdOrCtrl+-', act: actions => actions.zoom(-1) },
  toggleFullScreen: { label: 'Toggle Full Screen', keys: 'F11', act: actions => actions.toggleFullScreen() },
  minimize: { label: 'Minimize', keys: 'CmdOrCtrl+M', act: actions => actions.minimize() },
  close: { label: 'Close', keys: 'CmdOrCtrl+W', act: actions => actions.close() },
  quit: { label: 'Quit', keys: 'CmdOrCtrl+Q', act: actions => actions.quit() },
  about: { label: 'About', act: actions => actions.about() },
};

/** Editing keys work in every page without the menu's help; the menu only shows them. */
const isEditing = (role: MenuRole | undefined) =>
  /^(un|re)do$|^(cut|copy|paste|delete|selectAll)/.test(role ?? '');

const isMac = process.platform === 'darwin';
const symbols: Record<string, string> = { ctrl: '⌃', alt: '⌥', shift: '⇧', meta: '⌘' };

/** "CmdOrCtrl+Shift+I" as pages name keys: "ctrl", "shift", "i". */
function keysOf(accelerator: string): string[] {
  const names = accelerator.toLowerCase().split('+');
  const modifiers = names.slice(0, -1).map(name => {
    if (name === 'cmdorctrl' || name === 'commandorcontrol') return isMac ? 'meta' : 'ctrl';
    if (name === 'cmd' || name === 'command' || name === 'super') return 'meta';
    if (name === 'option') return 'alt';
    return name === 'control' ? 'ctrl' : name;
  });
  const key = names.at(-1) === 'plus' ? '+' : names.at(-1)!;
  return [...['ctrl', 'meta', 'alt', 'shift'].filter(name => modifiers.includes(name)), key];
}

function shownKeys(accelerator: string): string {
  const named = keysOf(accelerator).map(key => key[0]!.toUpperCase() + key.slice(1));
  if (!isMac) return named.join('+');
  return named.map(key => symbols[key.toLowerCase()] ?? key).join('');
}

/** A menu ready to be drawn, and what its entries do when one is chosen by pointer or key. */
export class MenuModel {
  readonly entries: DrawnEntry[];
  readonly keys = new Map<string, number>();
  private readonly actions: ((actions: RoleActions) => void)[] = [];

  constructor(menu: MenuEntry[]) {
    this.entries = this.draw(menu);
  }

  choose(id: number, actions: RoleActions): void {
    this.actions[id]?.(actions);
  }

  private draw(menu: MenuEntry[]): DrawnEntry[] {
    const drawn = menu.flatMap(entry => this.drawEntry(entry) ?? []);
    // What is hidden leaves no separator at an edge nor two in a row.
    return drawn.filter(
      ({ kind }, at) =>
        kind !== 'separator' || (at > 0 && at < drawn.length - 1 && drawn[at - 1]!.kind !== 'separator'),
    );
  }

  private drawEntry(entry: MenuEntry): DrawnEntry | undefined {
    const role = entry.role ? roles[entry.role] : undefined;
    if (entry.role && !role) return undefined;
    const id = this.actions.length;
    this.actions.push(actions => (entry.click ? entry.click() : role?.act(actions)));
    const accelerator = entry.accelerator ?? role?.keys;
    // A hidden entry is not drawn, yet its keys work.
    if (accelerator && entry.enabled !== false && !isEditing(entry.role))
      this.keys.set(keysOf(accelerator).join('+'), id);
    if (entry.visible === false) return undefined;
    const { type = 'normal' } = entry;
    return {
      id,
      kind: type === 'submenu' ? 'normal' : type,
      label: entry.label ?? role?.label ?? '',
      keys: accelerator ? shownKeys(accelerator) : '',
      isChecked: entry.checked ?? false,
      isEnabled: entry.enabled !== false,
      ...(entry.submenu ? { entries: this.draw(entry.submenu) } : {}),
    };
  }
}
