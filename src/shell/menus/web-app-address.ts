import type { MenuEntry } from '../../platform/index.ts';
import { desktop } from '../desktop.ts';
import { generateAppUrl } from '../links/url-scheme.ts';
import { webApplicationAddress } from '../main/connection.ts';
import { menuText } from './entries.ts';

function copyAddress(change: (address: string) => string): void {
  const address = webApplicationAddress();
  if (!address) return;
  desktop()
    .clipboard.writeText(change(address))
    .catch(error => console.error('Could not copy the address', error));
}

/** Copy what the web application's view shows: for any browser, or as a link that opens the desktop. */
export const copyAddressEntries = (): MenuEntry[] => [
  { label: menuText('copy.browser.url'), click: () => copyAddress(address => address) },
  { label: menuText('copy.app.url'), click: () => copyAddress(generateAppUrl) },
];
