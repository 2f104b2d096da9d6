/*
 * Answers the "mobile:" extensions that a script call can name. answerExtension refuses what
 * belongs to the other system, finds the answer by its full name and runs it on the phone. Most of
 * the work happens in the phone's page through control, and its results decide here whether a
 * protocol error is thrown.
 */
import { extensions, extensionsOf } from './commands.ts';
import { ProtocolError } from './protocol-error.ts';
import type { SamplePhone } from './sample-phone.ts';
import type { PhoneControl } from './screen/main.ts';

/**
 * Lives in the phone's page, so the functions given to evaluate can use it, but need ids, paths
 * and links as arguments.
 */
declare const control: PhoneControl;

type Answer = (phone: SamplePhone, options: Record<string, unknown>) => Promise<unknown>;

/**
 * The codes are compared strictly as numbers: 3 goes home, while the string "3" is refused as an
 * unknown key.
 */
const homeKey = 3;
const backKey = 4;
const enterKey = 66;

/**
 * Takes either system's name for the parameter; appId wins if both are given.
 */
const idOf = (options: Record<string, unknown>): string => {
  const id = options.appId ?? options.bundleId;
  if (typeof id !== 'string')
    throw new ProtocolError('invalid argument', 'It is not said which app is meant.');
  return id;
};

const answers: { [Name in keyof typeof extensions]: Answer } = {
  isKeyboardShown: ({ page }) => page.evaluate(() => control.keyboard.isShown),
  hideKeyboard: ({ page }) => page.evaluate(() => control.keyboard.hide()),
  getCurrentPackage: ({ page }) => page.evaluate(() => control.phone.currentPackage),
  async activateApp({ page }, options) {
    const id = idOf(options);
    // The page reports whether it could bring the app up, and only here does a "no" become an
    // error.
    const isThere = await page.evaluate(app => control.phone.activate(app), id);
    if (!isThere)
      throw new ProtocolError('unknown error', `The app "${id}" is not installed on the sample phone.`);
  },
  terminateApp: ({ page }, options) => page.evaluate(app => control.phone.terminate(app), idOf(options)),
  async installApp({ page }, { appPath, app }) {
    const isKnown = await page.evaluate(id => control.phone.install(id), String(appPath ?? app));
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
  async deepLink({ page }, { url, package: packageName, bundleId }) {
    const app = (packageName ?? bundleId) as string | undefined;
    // Text that is no URL does not reach the page and ends in the same error as a link that no app
    // opens.
    const isFollowed = URL.canParse(String(url))
      ? await page.evaluate((link, id) => control.phone.openLink(link, id), String(url), app)
      : false;
    if (!isFollowed) throw new ProtocolError('unknown error', `No app of the sample phone opens "${url}".`);
    // The frames can be judged only after loading: Chromium shows a failed page under an address
    // that begins with "chrome-error:".
    await page.evaluate(() => control.pageHasLoaded());
    if (!page.frames().some(frame => frame.url().startsWith('chrome-error:'))) return;
    // Leaves the failed page before the error is thrown, so the phone does not stay on it.
    await page.evaluate(() => control.phone.back());
    throw new ProtocolError(
      'unknown error',
      `The sample phone can't show "${url}": its site does not answer, or forbids to be shown inside another page.`,
    );
  },
  async pushFile({ page }, { remotePath, payload }) {
    // void keeps the result of set from being sent back from the page.
    await page.evaluate(
      (path, data) => void control.files.set(path, data),
      String(remotePath),
      String(payload),
    );
  },
  async pullFile({ page }, { remotePath }) {
    const content = await page.evaluate(path => control.files.get(path), String(remotePath));
    // Only undefined means that there is no such file; empty content is still returned.
    if (content === undefined) throw new ProtocolError('unknown error', `There is no file "${remotePath}".`);
    return content;
  },
  async source({ page }, { format = 'xml', excludedAttributes = '' }) {
    // "bounds,index" becomes the two names "bounds" and "index". Only the XML form uses them; the
    // description ignores them.
    const left = String(excludedAttributes).split(',');
    if (format === 'xml') return page.evaluate(names => control.tree().toString(names), left);
    if (format === 'description') return page.evaluate(() => control.tree().toDescription());
    throw new ProtocolError('invalid argument', `There is no format "${format}".`);
  },
  activeAppInfo: async ({ page }) => ({ bundleId: await page.evaluate(() => control.phone.currentPackage) }),
  async pressButton({ page }, { name }) {
    if (name !== 'home')
      throw new ProtocolError('invalid argument', `The sample phone has no button "${name}".`);
    await page.evaluate(() => control.phone.goHome());
  },
};

/**
 * Turns the keys around, from isKeyboardShown to "mobile: isKeyboardShown", the name that callers
 * send.
 */
const byName: Readonly<Record<string, Answer>> = Object.fromEntries(
  Object.entries(answers).map(([name, answer]) => [extensions[name as keyof typeof extensions], answer]),
);

/** By the name with which `execute` is called. */
export async function answerExtension(
  phone: SamplePhone,
  name: string,
  options: Record<string, unknown>,
): Promise<unknown> {
  // On iOS the names that only Android has are refused, and the other way round. "mobile:
  // pressKey" on iOS thus gets the same error as a name that does not exist.
  const isOfOther = extensionsOf[phone.system === 'ios' ? 'android' : 'ios'].includes(name);
  const answer = isOfOther ? undefined : byName[name];
  if (!answer) throw new ProtocolError('unknown command', `Unknown extension: ${name}`);
  return answer(phone, options);
}
