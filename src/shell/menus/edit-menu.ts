import type { MenuEntry } from '../../platform/index.ts';
import { SupportedPlatforms } from '../config/platform.ts';
import { surroundings } from '../surroundings.ts';
import { type Menu, menuText, separator, shortcut, standard } from './entries.ts';
import { preferencesEntry } from './preferences.ts';
import { copyAddressEntries } from './web-app-address.ts';

const TOGGLE_SEARCH = 'TOGGLE_SEARCH';

export class EditMenu implements Menu {
  menuConstructorOptions: MenuEntry;

  constructor(private readonly platform: SupportedPlatforms) {
    this.menuConstructorOptions = this.generateMenu();
  }

  generateMenu(): MenuEntry {
    const { platform } = this;
    return {
      id: 'Edit',
      label: menuText('edit'),
      submenu: [
        standard('undo'),
        standard('redo'),
        {
          label: menuText('find'),
          accelerator: shortcut(platform, 'F'),
          // The entry finds steps; elsewhere the key is the page's.
          enabled: surroundings().testBrowser?.isTrainingWindowActive() ?? false,
          click: () => surroundings().testBrowser?.getTrainingWindow()?.page.send(TOGGLE_SEARCH),
        },
        separator,
        ...copyAddressEntries(),
        preferencesEntry(platform),
        separator,
        standard('cut'),
        standard('copy'),
        standard('paste'),
        ...(platform === SupportedPlatforms.macos
          ? macEntries()
          : [standard('delete'), separator, standard('selectAll')]),
      ],
    };
  }
}

const macEntries = (): MenuEntry[] => [
  standard('pasteAndMatchStyle'),
  standard('delete'),
  standard('selectAll'),
  separator,
  { label: menuText('speech'), submenu: [standard('startSpeaking'), standard('stopSpeaking')] },
];
