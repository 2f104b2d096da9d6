import type { ContextMenuRequest, DesktopPage, DesktopView, MenuEntry } from '../../platform/index.ts';
import { isRunningInDevServer } from '../config/platform.ts';
import { desktop } from '../desktop.ts';
import { reloadWebApplication } from '../main/connection.ts';
import { menuText, separator, standard } from './entries.ts';
import { copyAddressEntries } from './web-app-address.ts';

const followed = new WeakSet<DesktopPage>();

/** Gives every window the usual entries; a window that has them already keeps them. */
export function createWindowContextMenus(): void {
  for (const { page } of desktop().allWindows()) followContextMenu(page, () => []);
}

export function createWebAppViewContextMenu(view: DesktopView): void {
  const { page } = view;
  followContextMenu(page, () => [
    { label: menuText('back'), click: () => page.back() },
    { label: menuText('forward'), click: () => page.forward() },
    { label: menuText('reload'), click: reloadWebApplication },
    separator,
    ...copyAddressEntries(),
  ]);
}

function followContextMenu(page: DesktopPage, ownEntries: () => MenuEntry[]): void {
  if (followed.has(page)) return;
  followed.add(page);
  page.onContextMenu(request => {
    const groups = [
      ownEntries(),
      editingEntries(request),
      linkEntries(request),
      developerEntries(page, request),
    ];
    const menu = groups
      .filter(group => group.length)
      .flatMap((group, at) => (at ? [separator, ...group] : group));
    if (menu.length) desktop().popupMenu(menu, page);
  });
}

function editingEntries({ isEditable, selectionText }: ContextMenuRequest): MenuEntry[] {
  if (isEditable) return [standard('cut'), standard('copy'), standard('paste'), standard('selectAll')];
  return selectionText ? [standard('copy')] : [];
}

function linkEntries({ linkUrl }: ContextMenuRequest): MenuEntry[] {
  if (!linkUrl) return [];
  const copy = () => void desktop().clipboard.writeText(linkUrl);
  return [{ label: menuText('copy.link'), click: copy }];
}

const developerEntries = (page: DesktopPage, { x, y }: ContextMenuRequest): MenuEntry[] =>
  isRunningInDevServer() ? [{ label: menuText('inspect'), click: () => page.inspect(x, y) }] : [];
