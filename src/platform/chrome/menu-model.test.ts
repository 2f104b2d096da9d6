import { expect, test, vi } from 'vitest';
import { MenuModel, type RoleActions } from './menu-model.ts';

const actions = { edit: vi.fn(), zoom: vi.fn() } as unknown as RoleActions;

test('a menu is drawn without what is hidden or impossible, and every key still works', () => {
  const click = vi.fn();
  const menu = new MenuModel([
    { role: 'services' },
    { type: 'separator' },
    { label: 'Find', accelerator: 'CmdOrCtrl+Shift+F', click },
    { label: 'Closer', role: 'zoomIn', visible: false },
    { type: 'separator' },
    { type: 'separator' },
    { role: 'copy' },
    { label: 'Off', accelerator: 'Ctrl+O', enabled: false, click },
    { type: 'separator' },
  ]);
  expect(menu.entries.map(({ label, keys }) => `${label} ${keys}`)).toEqual([
    'Find Ctrl+Shift+F',
    ' ',
    'Copy Ctrl+C',
    'Off Ctrl+O',
  ]);
  // Pages copy by themselves.
  expect([...menu.keys.keys()]).toEqual(['ctrl+shift+f', 'ctrl++']);
  menu.choose(menu.keys.get('ctrl+shift+f')!, actions);
  menu.choose(menu.keys.get('ctrl++')!, actions);
  menu.choose(menu.entries[2]!.id, actions);
  expect(click).toHaveBeenCalledTimes(1);
  expect(actions.zoom).toHaveBeenCalledWith(1);
  expect(actions.edit).toHaveBeenCalledWith('copy');
});
