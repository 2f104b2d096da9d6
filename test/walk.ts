import type { Page as DriverPage, Frame } from 'puppeteer-core';
import { expect } from 'vitest';
import type { DesktopPage } from '../src/platform/index.ts';
import type { Person } from '../src/platform/testing/person.ts';
import { startRunningShell } from './running-shell.ts';

/** A missing element alone is looked for during 10 seconds. */
const longestWaitMs = 60_000;

const quoted = (text: string) => (text.includes('"') ? `'${text}'` : `"${text}"`);
/** A control as people know it: by its words, or by what a screen reader says of it. */
const control = (name: string) =>
  `//*[self::button or self::a or @role="menuitem" or @role="option"]
    [@aria-label=${quoted(name)} or normalize-space()=${quoted(name)}]`.replace(/\s*\n\s*/, '');

/** The control that has the focus, as a screen reader calls it; below its name it may say what it is for. */
const nameOfFocus = `(() => {
  const element = document.activeElement;
  const labels = element.getAttribute('aria-labelledby')?.split(' ').map(id => document.getElementById(id)?.innerText);
  return element.ariaLabel || labels?.join(' ') || element.labels?.[0]?.innerText || element.innerText || '';
})()`;

/** A page of the application, seen and used as people do. */
class Screen {
  constructor(
    readonly person: Person,
    readonly page: DesktopPage,
  ) {}

  /** Nobody presses what cannot be pressed yet. */
  press = (name: string): Promise<void> =>
    this.person.click(`${control(name)}[not(@disabled or @aria-disabled="true")]`, this.page);
  /** Puts the keyboard into the field with this label. */
  enter = (label: string): Promise<void> =>
    this.person.click(`//input[@id=//label[normalize-space()=${quoted(label)}]/@for]`, this.page);
  type = (text: string): Promise<void> => this.person.type(text);
  key = (keys: string): Promise<void> => this.person.press(keys);
  /** Goes to a control with the Tab key. */
  async reach(name: string): Promise<void> {
    const passed = new Set<string>();
    for (const end = Date.now() + longestWaitMs; Date.now() < end; await this.key('Tab')) {
      const [focused = ''] = String(await this.page.run(nameOfFocus))
        .trim()
        .split('\n');
      if (focused.trim() === name) return;
      passed.add(focused);
    }
    throw new Error(`The Tab key does not lead to "${name}", only to: ${[...passed].join(', ')}`);
  }
  /** Each of them with the Tab key, and then Enter. */
  async go(...names: string[]): Promise<void> {
    for (const name of names) {
      await this.reach(name);
      await this.key('Enter');
    }
  }
  /** Waits until the page says this. */
  says = (text: string): Promise<void> =>
    this.person.until(`document.body.innerText.includes(${JSON.stringify(text)})`, this.page, longestWaitMs);

  protected texts(script: string): Promise<string[]> {
    return this.page.run(script) as Promise<string[]>;
  }
}

class WebApplication extends Screen {
  /** The steps of the test that is shown; those that do not run stand in brackets. */
  steps = (): Promise<string[]> =>
    this.texts(`[...document.querySelectorAll('ol > li > :last-child')].map(step => {
      const sentence = step.innerText.replaceAll('\\n', ' ');
      return getComputedStyle(step).textDecorationLine === 'none' ? sentence : '(' + sentence + ')';
    })`);

  async choose(list: string, key: string): Promise<void> {
    const focus = `(() => {
      const list = document.querySelector('[aria-label="${list}"]');
      list?.focus();
      return list !== null;
    })()`;
    await this.person.until(focus, this.page, longestWaitMs);
    await this.key(key);
  }
}

const rowOf = (sentence: string) => `//li[.//button[normalize-space()=${quoted(sentence)}]]`;

class Trainer extends Screen {
  /** The steps around the cursor, each with its outcome and what there is to say about it. */
  steps = (): Promise<string[]> =>
    this.texts(`[...document.querySelectorAll('li')].map(row => [
      row.querySelector('button[aria-expanded]:not([aria-haspopup])')?.innerText.replaceAll('\\n', ' '),
      ...[...row.querySelectorAll('[role=img]')].map(sign => sign.ariaLabel),
      row.querySelector(':scope > * p')?.innerText,
    ].filter(Boolean).join(' | '))`);

  /** Waits until the last steps are these. */
  async endsWith(...steps: string[]): Promise<void> {
    let all: string[] = [];
    const last = async () => {
      all = await this.steps();
      return all.slice(-steps.length);
    };
    await expect
      .poll(last, { interval: 20, timeout: longestWaitMs })
      .toEqual(steps)
      .catch(error => {
        throw new Error(`The steps are\n${all.join('\n')}`, { cause: error });
      });
  }

  /** An entry in the menu of a step. */
  async choose(entry: string, sentence: string): Promise<void> {
    await this.person.click(`${rowOf(sentence)}//button[@aria-haspopup="menu"]`, this.page);
    await this.press(entry);
  }

  /** An entry that says below its name what it is for. */
  pick = (name: string): Promise<void> =>
    this.person.click(`//button[.//b[normalize-space()=${quoted(name)}]]`, this.page);

  dragAbove = (sentence: string, other: string): Promise<void> =>
    this.person.drag(rowOf(sentence), rowOf(other), this.page);
}

/** Starts the application for tests that walk through it as its users do. */
export async function startWalk(options: Parameters<typeof startRunningShell>[0]) {
  const app = await startRunningShell(options);
  // Changed and missing elements are waited for, and nothing is slow here.
  app.setBrowserSettings({ ...app.getBrowserSettings(), pageInteractionSpeed: 'FAST' });
  const { testBrowser } = await import('../src/browser/control/test-browser.ts');
  return {
    app,
    webApplication: new WebApplication(app.person, app.view()),
    /** The trainer window of a session that somebody has just asked for, and what they read until it was there. */
    async trainer(): Promise<{ trainer: Trainer; notices: string }> {
      const notices = new Set<unknown>();
      const look = async () => {
        const loading = app.desktop.allWindows().find(({ title }) => title === 'vorn Loading');
        notices.add(await loading?.page.run('document.body.innerText').catch(() => undefined));
        return app.sessions.getTrainingWindow();
      };
      await expect.poll(look, { interval: 20, timeout: longestWaitMs }).toBeTruthy();
      const window = app.sessions.getTrainingWindow()!;
      return { trainer: new Trainer(new app.Person(window), window.page), notices: [...notices].join('\n') };
    },
    /** The window of the application whose title ends so, as soon as it is there. */
    async window(title: string): Promise<Screen> {
      const find = () =>
        app.desktop.allWindows().find(open => open.title.endsWith(title) && open.isVisible());
      await expect.poll(find, { interval: 20, timeout: longestWaitMs }).toBeTruthy();
      const window = find()!;
      return new Screen(new app.Person(window), window.page);
    },
    /** The tab of the test browser whose title begins so. */
    async tab(title: string): Promise<DriverPage> {
      let found: DriverPage | undefined;
      const look = async () => {
        for (const page of (await testBrowser.browser?.pages()) ?? []) {
          if ((await page.title()).startsWith(title))
            found = (page as unknown as { driver: DriverPage }).driver;
        }
        return found;
      };
      await expect.poll(look, { interval: 20, timeout: longestWaitMs }).toBeTruthy();
      return found!;
    },
    async end(): Promise<void> {
      await app.sessions.closeSession();
      await app.end();
    },
  };
}
export type Walk = Awaited<ReturnType<typeof startWalk>>;

/** Clicks what is called so in a page under test. */
export const clickOn = (place: DriverPage | Frame, role: string, name: string): Promise<void> =>
  place.locator(`::-p-aria([name="${name}"][role="${role}"])`).click();
