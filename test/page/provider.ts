import { defineBrowserProvider } from '@vitest/browser';
import type { Browser, Page } from 'puppeteer-core';
import type { BrowserProvider, TestProject } from 'vitest/node';
import { launchChromium } from '../chromium.ts';

/** Runs a test file inside a page of the installed Chromium. */
export function chromium() {
  return defineBrowserProvider({
    name: 'chromium',
    providerFactory: (project: TestProject) => {
      project.browser!.registerCommand('__vitest_viewport' as never, setViewport as never);
      return new ChromiumProvider();
    },
  } as never);
}

function setViewport({ page }: { page: Page }, size: { width: number; height: number }) {
  return page.setViewport(size);
}

class ChromiumProvider implements BrowserProvider {
  name = 'chromium';
  supportsParallelism = true;
  private browser: Promise<Browser> | undefined;
  private pages = new Map<string, Page>();

  getCommandsContext(sessionId: string) {
    return { page: this.pages.get(sessionId) };
  }

  async openPage(sessionId: string, url: string) {
    this.browser ??= launchChromium({ defaultViewport: null });
    // In a window of its own, and with the focus: what lies in the background draws nothing and hears no keys.
    const page = await (await this.browser).newPage({ type: 'window' });
    await page.emulateFocusedPage(true);
    this.pages.set(sessionId, page);
    await page.goto(url, { waitUntil: 'domcontentloaded' });
  }

  async getCDPSession(sessionId: string) {
    const session = await this.pages.get(sessionId)!.createCDPSession();
    return {
      send: (method: string, params?: object) => session.send(method as never, params as never),
      on: (event: string, listener: (...args: unknown[]) => void) => session.on(event as never, listener),
      off: (event: string, listener: (...args: unknown[]) => void) => session.off(event as never, listener),
      once: (event: string, listener: (...args: unknown[]) => void) => session.once(event as never, listener),
    } as never;
  }

  async close() {
    await (await this.browser)?.close();
  }
}
