import { writeFile } from 'node:fs/promises';
import { ChromePage } from '../chrome/chrome-page.ts';
import { ChromeWindow } from '../chrome/chrome-window.ts';
import { ClosedError } from '../chrome/connection.ts';
import type { DesktopPage, DesktopWindow } from '../desktop.ts';

/** What was pressed may have closed its window. */
function mayHaveClosed(error: unknown): void {
  if (!(error instanceof ClosedError)) throw error;
}

const modifierBits: Record<string, number> = { Alt: 1, Control: 2, Meta: 4, Shift: 8 };
const keyCodes: Record<string, number> = {
  Backspace: 8,
  Tab: 9,
  Enter: 13,
  Escape: 27,
  ' ': 32,
  PageUp: 33,
  PageDown: 34,
  End: 35,
  Home: 36,
  ArrowLeft: 37,
  ArrowUp: 38,
  ArrowRight: 39,
  ArrowDown: 40,
  Delete: 46,
  Alt: 18,
};

/**
 * A person at a window of the running desktop, for tests: what they do goes through the browser's own input, so it
 * hits what lies on top and does what a click or a key does.
 */
export class Person {
  private readonly window: ChromeWindow;

  constructor(window: DesktopWindow) {
    if (!(window instanceof ChromeWindow)) throw new Error('A person needs a real window.');
    this.window = window;
  }

  /**
   * Clicks the middle of the first element that the selector finds, in a page or, without one, in the window itself.
   * What begins with "//" is an XPath.
   */
  async click(
    selector: string,
    page?: DesktopPage,
    options: { button?: 'left' | 'right'; count?: number } = {},
  ) {
    const { x, y } = await this.find(selector, page);
    if (page) await this.pointAt(x, y, page);
    await this.clickAt(x, y, options);
  }

  /** A page that has just come gets no pointer until the browser has drawn it into its window. */
  private async pointAt(x: number, y: number, page: DesktopPage) {
    const isReached = () => page.run(`!!document.querySelector('html:hover')`);
    for (const end = Date.now() + 20_000; Date.now() < end; ) {
      await this.window.session.send('Input.dispatchMouseEvent', { type: 'mouseMoved', x, y });
      if (await isReached()) return;
      await new Promise(resolve => setTimeout(resolve, 20));
    }
    throw new Error(`The pointer does not reach the page at ${x}, ${y}.`);
  }

  async clickAt(
    x: number,
    y: number,
    { button = 'left', count = 1 }: { button?: 'left' | 'right'; count?: number } = {},
  ) {
    const at = { x, y, button, clickCount: count } as const;
    await this.window.session.send('Input.dispatchMouseEvent', { type: 'mouseMoved', x, y });
    await this.window.session.send('Input.dispatchMouseEvent', { type: 'mousePressed', ...at });
    await this.window.session
      .send('Input.dispatchMouseEvent', { type: 'mouseReleased', ...at })
      .catch(mayHaveClosed);
  }

  /** Takes one element by its middle and lets go of it at the upper edge of another one. */
  async drag(selector: string, onto: string, page?: DesktopPage) {
    const { session } = this.window;
    const from = await this.find(selector, page);
    const move = ({ x, y }: { x: number; y: number }) =>
      session.send('Input.dispatchMouseEvent', { type: 'mouseMoved', x, y, button: 'left', buttons: 1 });
    await session.send('Input.dispatchMouseEvent', { type: 'mouseMoved', x: from.x, y: from.y });
    const held = { x: from.x, y: from.y, button: 'left', clickCount: 1 } as const;
    await session.send('Input.dispatchMouseEvent', { type: 'mousePressed', ...held });
    // The browser takes the first few pixels for a click that trembles.
    await move({ x: from.x + 8, y: from.y });
    const to = await this.find(onto, page);
    const edge = { x: to.x, y: to.y - to.height / 2 + 2 };
    await move(edge);
    await move(edge);
    await session.send('Input.dispatchMouseEvent', { type: 'mouseReleased', ...held, ...edge });
  }

  /** Goes down at one point of the window, along a line, and up at the other. */
  async swipe(from: { x: number; y: number }, to: { x: number; y: number }) {
    const { session } = this.window;
    const held = { button: 'left', buttons: 1, clickCount: 1 } as const;
    await session.send('Input.dispatchMouseEvent', { type: 'mouseMoved', ...from });
    await session.send('Input.dispatchMouseEvent', { type: 'mousePressed', ...held, ...from });
    for (const share of [0.25, 0.5, 0.75, 1]) {
      const at = { x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share };
      await session.send('Input.dispatchMouseEvent', { type: 'mouseMoved', ...held, ...at });
    }
    await session.send('Input.dispatchMouseEvent', { type: 'mouseReleased', ...held, ...to });
  }

  /** Goes down there, and up once something has come of it. */
  async hold({ x, y }: { x: number; y: number }, isDone: () => Promise<unknown>) {
    const at = { x, y, button: 'left', clickCount: 1 } as const;
    await this.window.session.send('Input.dispatchMouseEvent', { type: 'mouseMoved', x, y });
    await this.window.session.send('Input.dispatchMouseEvent', { type: 'mousePressed', ...at });
    await isDone();
    await this.window.session.send('Input.dispatchMouseEvent', { type: 'mouseReleased', ...at });
  }

  /** Types into what has the focus. */
  async type(text: string) {
    await this.focusHasMoved();
    for (const letter of text) await this.key(letter);
  }

  /** A key with its modifiers: "Enter", "Control+Shift+f". */
  async press(keys: string) {
    await this.focusHasMoved();
    await this.key(keys);
  }

  /** The browser hears a moment late that the focus has left a page of another process, and gives it the keys until then. */
  private async focusHasMoved() {
    for (const page of this.window.pages()) {
      const isLeft = () => this.window.link.run(`document.activeElement?.id !== 'page-${page.id}'`);
      const hasFocus = () => page.run('document.hasFocus()').catch(() => false);
      while ((await isLeft()) && (await hasFocus())) await new Promise(resolve => setTimeout(resolve, 5));
    }
  }

  private async key(keys: string) {
    const names = keys === '+' ? ['+'] : keys.split('+');
    const key = names.at(-1)!;
    const modifiers = names.slice(0, -1).reduce((bits, name) => bits | modifierBits[name]!, 0);
    const isLetter = key.length === 1;
    const event = {
      key,
      modifiers,
      code: /^[a-z]$/i.test(key)
        ? `Key${key.toUpperCase()}`
        : /^\d$/.test(key)
          ? `Digit${key}`
          : isLetter
            ? ''
            : key,
      // The codes of signs are those of other keys: 37 is "%" and the left arrow.
      windowsVirtualKeyCode: keyCodes[key] ?? (/^[a-z\d]$/i.test(key) ? key.toUpperCase().charCodeAt(0) : 0),
    };
    const text = key === 'Enter' ? '\r' : isLetter && !(modifiers & ~modifierBits.Shift!) ? key : undefined;
    const { session } = this.window;
    const isOpen = !session.isClosed;
    try {
      await session.send('Input.dispatchKeyEvent', {
        type: text ? 'keyDown' : 'rawKeyDown',
        ...event,
        ...(text ? { text } : {}),
      });
      await session.send('Input.dispatchKeyEvent', { type: 'keyUp', ...event });
    } catch (error) {
      // The key may have closed the window.
      if (!isOpen || !(error instanceof ClosedError)) throw error;
    }
  }

  /** Answers the system's file dialog that `ask` opens. */
  async chooseFiles<T>(paths: string[], ask: () => Promise<T>): Promise<T> {
    const { session } = this.window;
    await session.send('Page.setInterceptFileChooserDialog', { enabled: true });
    const off = session.on('Page.fileChooserOpened', ({ backendNodeId }) =>
      session.tell('DOM.setFileInputFiles', { files: paths, backendNodeId: backendNodeId! }),
    );
    try {
      return await ask();
    } finally {
      off();
      await session.send('Page.setInterceptFileChooserDialog', { enabled: false });
    }
  }

  /** Ends the process that the page runs in, as a fault in it would. */
  crash(page: DesktopPage) {
    if (page instanceof ChromePage) page.link.session?.send('Page.crash').catch(() => {});
  }

  /** The button in the window's frame; settles when the window is closed or was kept open. */
  async closeWindow() {
    const { session } = this.window;
    const answered = new Promise<boolean>(resolve => {
      session.on('Page.javascriptDialogClosed', ({ result }) => result || resolve(false));
      session.closed.add(() => resolve(true));
    });
    session.tell('Page.close');
    // A kept window takes no other wish before its page has heard the answer.
    if (!(await answered)) await this.window.link.run('0');
  }

  /** Waits until a script in the page, or in the window itself, gives something true, and returns that. */
  // biome-ignore lint/suspicious/noExplicitAny: whoever writes the script knows what it gives
  async until(script: string, page?: DesktopPage, timeoutMs = 20_000): Promise<any> {
    const place = page ?? this.window.link;
    let last: unknown;
    for (const end = Date.now() + timeoutMs; Date.now() < end; ) {
      last = await place.run(script).catch((error: Error) => {
        last = error.message;
      });
      if (last) return last;
      await new Promise(resolve => setTimeout(resolve, 20));
    }
    throw new Error(`Not within ${timeoutMs} ms: ${script}`);
  }

  async screenshot(path: string) {
    const { data } = await this.window.session.send('Page.captureScreenshot', { format: 'png' });
    await writeFile(path, Buffer.from(data, 'base64'));
  }

  /** Waits until it is there and can be used. */
  private async find(
    selector: string,
    page?: DesktopPage,
  ): Promise<{ x: number; y: number; height: number }> {
    const middle = (element: string) => `(() => {
      const element = ${element};
      if (element?.matches(':disabled')) return;
      element?.scrollIntoView({ block: 'nearest' });
      const { left, top, width, height } = element?.getBoundingClientRect() ?? {};
      return width ? { left, top, height, x: left + width / 2, y: top + height / 2 } : undefined;
    })()`;
    const query = selector.startsWith('//')
      ? `document.evaluate(${JSON.stringify(selector)}, document, null, 9).singleNodeValue`
      : `document.querySelector(${JSON.stringify(selector)})`;
    let inside = await this.until(middle(query), page);
    // Nobody clicks what is not painted yet: before its styles are there, a page has everything in other places, and
    // the browser would give the click to what lay there before. Nor what still moves, as dialogs do when they open.
    const isPainted = 'new Promise(done => requestAnimationFrame(() => requestAnimationFrame(done)))';
    for (let isMoving = true; isMoving; ) {
      for (const place of page ? [page, undefined] : [undefined]) await this.until(isPainted, place);
      const now = await this.until(middle(query), page);
      isMoving = now.x !== inside.x || now.y !== inside.y;
      inside = now;
    }
    if (!page) return inside;
    const frame = await this.until(middle(`document.getElementById('page-${page.id}')`));
    return { x: frame.left + inside.x, y: frame.top + inside.y, height: inside.height };
  }
}
