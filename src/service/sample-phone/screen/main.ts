/*
 * Starts the phone with its three apps, lets the keyboard listen, and puts one control object on
 * window for use from outside.
 */
import { browserApp, pageHasLoaded } from './browser-app.ts';
import { files, filesApp } from './files-app.ts';
import { invoicesApp } from './invoices-app.ts';
import { keyboard } from './keyboard.ts';
import { Phone } from './phone.ts';
import { WidgetTree } from './widget-tree.ts';

const place = document.querySelector<HTMLElement>('#app')!;
const phone = new Phone(place, [invoicesApp, filesApp, browserApp]);
keyboard.listen();

/** What the automation server does with the phone from outside the page. */
const control = {
  phone,
  keyboard,
  files,
  pageHasLoaded,
  // A tree keeps the screen as it was when made, so each call builds another.
  tree: () => new WidgetTree(phone.currentPackage),
};
export type PhoneControl = typeof control;
Object.assign(window, { control });
