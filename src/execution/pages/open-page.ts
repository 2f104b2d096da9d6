import { setTimeout as delay } from 'node:timers/promises';
import { messageOf, type Phrase, say } from '../../model/page/index.ts';
import type { ChromeBrowser } from '../chrome/chrome-browser.ts';
import type { ChromeFrame } from '../chrome/chrome-frame.ts';
import type { ChromePage } from '../chrome/chrome-page.ts';
import { isGone } from '../chrome/script-worlds.ts';
import { soon } from '../chrome/waiting.ts';
import { expectWebAddress } from '../chrome/web-address.ts';
import { BrowserEvent, type Frame, type StepResult } from '../contract.ts';
import { StepFailure, Undecided } from '../step-failure.ts';

/** How long a server may take for its answer. */
export const longestAnswerMs = 30_000;
/** How long after the end of a navigation the browser may tell what has come of it. */
const outcomeMs = 1_000;
const firstError = 400;
const firstServerError = 500;
/** The answer of a proxy that does not know who asks; whatever page it shows is its own. */
const unknownToProxy = 407;
/** How long a server that is just waking up may let its visitors wait. */
const wakingMs = 10_000;

type Load = (options: { waitUntil: 'domcontentloaded'; timeout: number }) => Promise<unknown>;

interface Opening {
  browser: ChromeBrowser;
  page: ChromePage;
  address: string;
  /** How long the rest of a page may take that has begun to come. */
  patienceMs?: number | undefined;
  /** How the browser gets there; by the address when not given. */
  load?: Load;
}

/**
 * Settles once the page can be used; false: the address has led to a download. Fails with the reason, in a sentence for
 * people, when nothing has come of it.
 */
export async function openPage({ browser, page, address, patienceMs, load }: Opening): Promise<boolean> {
  if (!load) expectWebAddress(address);
  const { driver } = page;
  const main = page.mainFrame();
  const downloads = browser.downloads.all().length;
  let hasCome = false;
  const see = (frame: Frame) => {
    hasCome ||= frame === main;
  };
  const { promise: isReadable, resolve } = Promise.withResolvers<void>();
  const read = () => {
    if (hasCome) resolve();
  };
  const isThere = () => hasCome && !browser.navigations.isLeaving(main);
  const isOver = () => isThere() || browser.downloads.all().length > downloads || undefined;
  const failure = (reason: Phrase, cause?: unknown) =>
    Object.assign(new StepFailure(unopened(address, reason)), { cause });

  browser.on(BrowserEvent.FrameNavigated, see);
  driver.on('domcontentloaded', read);
  try {
    const options = { waitUntil: 'domcontentloaded', timeout: patienceMs ?? longestAnswerMs } as const;
    // The driver also waits for all frames of the page, and an advertisement may never come.
    await Promise.race([load ? load(options) : driver.goto(address, options), isReadable]);
    hasCome = true;
  } catch (error) {
    if (page.isClosed() || isGone(error)) throw error;
    const told = codeOf(error);
    const code =
      told === refusedLogin && browser.navigations.isAskedByProxy(main) ? `${unknownToProxy}` : told;
    // One slow part of a page does not keep anybody from using the rest. An address that was given up may have led to a
    // download, or on to another page; else the page is still the one from before.
    const left = { [tooLong]: longestAnswerMs - (patienceMs ?? longestAnswerMs), ERR_ABORTED: outcomeMs }[
      code
    ];
    if (left === undefined || !(await soon(isOver, left))) throw failure(explain(code), error);
  } finally {
    browser.off(BrowserEvent.FrameNavigated, see);
    driver.off('domcontentloaded', read);
  }
  if (hasCome) await judgePage(browser, main, address);
  return hasCome;
}

/** Fails where a server or the browser has put something else in place of the page. */
export async function judgePage(
  { navigations }: ChromeBrowser,
  frame: ChromeFrame,
  address?: string,
): Promise<void> {
  const hasFailed = () => {
    const { status } = navigations.arrival(frame);
    return status >= firstServerError || status === unknownToProxy;
  };
  const isThere = () => !navigations.isLeaving(frame) && !hasFailed();
  if (hasFailed() && !isErrorPage(frame) && (await loadsAgain(frame)))
    await soon(() => isThere() || undefined, wakingMs);
  navigations.settle(frame);
  const { url, status } = navigations.arrival(frame);
  const reason = hasFailed() ? explain(String(status)) : isErrorPage(frame) && (await reasonOnPage(frame));
  if (reason) throw new Undecided(unopened(address ?? url, reason));
}

/** A page that is not there passes, as it may be what a test is about, but not without a word. */
export const remarkOn = ({ navigations }: ChromeBrowser, frame: ChromeFrame): Pick<StepResult, 'remark'> =>
  remarkOnStatus(navigations.arrival(frame).status);

export const remarkOnStatus = (status = 0): Pick<StepResult, 'remark'> =>
  status >= firstError ? { remark: say`The server answers with the error ${status}.` } : {};

/** Whether the page may go on to another one by itself; while it does, it gives no answer. */
function loadsAgain(frame: ChromeFrame): Promise<boolean> {
  const find = () => document.querySelector('script, meta[http-equiv=refresh i]') !== null;
  return Promise.race([frame.evaluate(find).catch(() => true), delay(outcomeMs, true, { ref: false })]);
}

/** The browser has put a page of its own in place of one that did not come. */
const isErrorPage = (frame: ChromeFrame): boolean => frame.url().startsWith('chrome-error:');

async function reasonOnPage(frame: ChromeFrame): Promise<Phrase> {
  // biome-ignore lint/performance/useDomNodeTextContent: its scripts name other errors, too
  const read = () => /ERR_\w+|(?<=HTTP ERROR )\d+/.exec(document.documentElement.innerText)?.[0];
  // The page is there before its words are.
  const code = await soon(() => frame.evaluate(read).catch(() => undefined), outcomeMs);
  return explain(code ?? 'ERR_ABORTED');
}

/**
 * Fails where a frame shows nothing of the application: nobody can say what is there and what is not. True: another page
 * has come meanwhile.
 */
export async function expectPage(browser: ChromeBrowser, frame: ChromeFrame): Promise<boolean> {
  const before = browser.navigations.arrival(frame);
  await judgePage(browser, frame);
  return browser.navigations.arrival(frame).loaderId !== before.loaderId;
}

const unopened = (address: string, reason: Phrase) =>
  say`Could not open ${shownAddress(address)}: ${reason}.`;

const tooLong = 'too long';
/** The browser says no more of it, whether a server or a proxy has asked. */
const refusedLogin = 'ERR_INVALID_AUTH_CREDENTIALS';

/** What browsers say of a page that does not come, and what people understand of it. */
const troubles: [RegExp, Phrase][] = [
  [/^ERR_NAME_NOT_RESOLVED/, say`there is no server of this name`],
  [/^ERR_CONNECTION_REFUSED/, say`the server refuses connections`],
  [/^ERR_INTERNET_DISCONNECTED/, say`there is no connection to the internet`],
  [/^ERR_(CONNECTION_(RESET|CLOSED)|EMPTY_RESPONSE)/, say`the server breaks off without an answer`],
  [/^ERR_TOO_MANY_REDIRECTS/, say`it leads in a circle from one address to the next`],
  [/^ERR_CERT_DATE/, say`the server's certificate has run out, or the clock of this computer is wrong`],
  [/^ERR_CERT_COMMON_NAME/, say`the server's certificate was made for another address`],
  [/^ERR_CERT_AUTHORITY/, say`this computer has to trust the server's certificate first`],
  [/^ERR_(CERT|SSL)/, say`the server's certificate is not valid`],
  [new RegExp(refusedLogin), say`it asks for a login`],
  [/^(407|ERR_PROXY_AUTH)/, say`the proxy does not accept the user name or the password`],
  [/^ERR_(PROXY|TUNNEL)/, say`the proxy does not pass the request on`],
  [/^ERR_ABORTED/, say`the server gives no page`],
  [/^(too long|ERR_(CONNECTION_)?TIMED_OUT)/, say`it takes too long to load`],
];

function explain(code: string): Phrase {
  const trouble = troubles.find(([pattern]) => pattern.test(code))?.[1];
  if (trouble) return trouble;
  return /^\d+$/.test(code) ? say`the server answers with the error ${code}` : say`the browser says ${code}`;
}

/** The message also names the address, which can hold any word. */
function codeOf(error: unknown): string {
  if ((error as Error).name === 'TimeoutError') return tooLong;
  const message = messageOf(error);
  return /^net::(ERR_\w+)/.exec(message)?.[1] ?? message;
}

/** Without the name and password that may stand in it. */
export function shownAddress(address: string): string {
  try {
    const url = new URL(address);
    url.username = '';
    url.password = '';
    return url.href;
  } catch {
    return address;
  }
}
