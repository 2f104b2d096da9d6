import { extensions } from './commands.ts';
import { ProtocolError } from './protocol-error.ts';
import type { SamplePhone } from './sample-phone.ts';
import type { PhoneControl } from './screen/main.ts';

declare const control: PhoneControl;

type Answer = (phone: SamplePhone, options: Record<string, unknown>) => Promise<unknown>;

const homeKey = 3;
const backKey = 4;
const enterKey = 66;

const idOf = (options: Record<string, unknown>): string => {
  const id = options.appId ?? options.appPackage;
  if (typeof id !== 'string') throw new ProtocolError('invalid argument', 'The command needs "appId".');
  return id;
};

const answers: { [Name in keyof typeof extensions]: Answer } = {
  isKeyboardShown: ({ page }) => page.evaluate(() => control.keyboard.isShown),
  hideKeyboard: ({ page }) => page.evaluate(() => control.keyboard.hide()),
  getCurrentPackage: ({ page }) => page.evaluate(() => control.phone.currentPackage),
  async activateApp({ page }, options) {
    const id = idOf(options);
    const isThere = await page.evaluate(app => control.phone.activate(app), id);
    if (!isThere)
      throw new ProtocolError('unknown error', `The app "${id}" is not installed on the sample phone.`);
  },
  terminateApp: ({ page }, options) => page.evaluate(app => control.phone.terminate(app), idOf(options)),
  async installApp({ page }, { appPath }) {
    const isKnown = await page.evaluate(app => control.phone.install(app), String(appPath));
    if (!isKnown) throw new ProtocolError('unknown error', 'The sample phone runs its own apps only.');
  },
  removeApp: ({ page }, options) => page.evaluate(app => control.phone.remove(app), idOf(options)),
  async pressKey(phone, { keycode }) {
    const { page } = phone;
    if (keycode === homeKey) await page.evaluate(() => control.phone.goHome());
    else if (keycode === backKey) await page.evaluate(() => control.phone.back());
    else if (keycode === enterKey) await phone.type('\n');
    else throw new ProtocolError('invalid argument', `The sample phone has no key ${keycode}.`);
  },
  async deepLink({ page }, { url }) {
    const isFollowed = URL.canParse(String(url))
      ? await page.evaluate(link => control.phone.openLink(link), String(url))
      : false;
    if (!isFollowed) throw new ProtocolError('unknown error', `No app of the sample phone opens "${url}".`);
  },
  async pushFile({ page }, { remotePath, payload }) {
    await page.evaluate(
      (path, data) => void control.files.set(path, data),
      String(remotePath),
      String(payload),
    );
  },
  async pullFile({ page }, { remotePath }) {
    const content = await page.evaluate(path => control.files.get(path), String(remotePath));
    if (content === undefined) throw new ProtocolError('unknown error', `There is no file "${remotePath}".`);
    return content;
  },
};

/** By the name with which `execute` is called. */
export const extensionAnswers: Readonly<Record<string, Answer>> = Object.fromEntries(
  Object.entries(answers).map(([name, answer]) => [extensions[name as keyof typeof extensions], answer]),
);
