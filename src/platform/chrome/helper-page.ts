/*
 * Works out the usable area of each display and keeps a hidden browser page through which the main
 * process reaches the clipboard and sends requests. `open` creates the page, attaches to it and
 * prepares it before anybody gets the object. Clipboard calls return the value of a script run in
 * the page. For a request the script only starts a fetch; its outcome comes back through the
 * callbacks registered with `Requests`.
 */
import type { Display, SessionResponse } from '../desktop.ts';
import type { Session } from './connection.ts';
import type { LocalSite } from './local-site.ts';
import type { OutgoingRequest, Requests } from './requests.ts';

/** Window managers of this kind put it above what they are told is the window; there it has to be seen, too. */
const titleBarHeight = process.platform === 'linux' ? 30 : 0;

/**
 * With a title bar of 30, an available area that starts at 0 and is 1080 high becomes one that
 * starts at 30 and is 1050 high, so its lower edge stays where it was.
 */
export async function displaysOf(session: Session): Promise<Display[]> {
  const { screenInfos } = await session.send('Emulation.getScreenInfos');
  return screenInfos.map(({ left, top, width, height, availLeft, availTop, availWidth, availHeight }) => ({
    bounds: { x: left, y: top, width, height },
    workArea: {
      x: availLeft,
      y: availTop + titleBarHeight,
      width: availWidth,
      height: availHeight - titleBarHeight,
    },
  }));
}

/** A page that nobody sees. It does for the main process what only a page can: clipboard and requests. */
export class HelperPage {
  readonly session: Session;
  private readonly requests: Requests;

  private constructor(session: Session, requests: Requests) {
    this.session = session;
    this.requests = requests;
  }

  static async open(
    browser: Session,
    attach: (targetId: string) => Promise<Session>,
    site: LocalSite,
    requests: Requests,
  ) {
    const url = `${site.origin}/.desktop/helper`;
    const { targetId } = await browser.send('Target.createTarget', { url, hidden: true, background: true });
    const session = await attach(targetId);
    // The clipboard answers only a page that has the focus.
    const takeFocus = () => session.send('Emulation.setFocusEmulationEnabled', { enabled: true });
    // After a crash the same target loads its address again, and the focus emulation is set anew;
    // the session stays the one that callers hold.
    session.on('Inspector.targetCrashed', () => {
      session.send('Page.navigate', { url }).then(takeFocus, () => {});
    });
    await Promise.all([
      takeFocus(),
      browser.send('Browser.grantPermissions', {
        origin: site.origin,
        permissions: ['clipboardReadWrite', 'clipboardSanitizedWrite'],
      }),
    ]);
    return new HelperPage(session, requests);
  }

  readText(): Promise<string> {
    return this.run('navigator.clipboard.readText()') as Promise<string>;
  }

  async writeText(text: string): Promise<void> {
    await this.run(`navigator.clipboard.writeText(${JSON.stringify(text)})`);
  }

  /** One request without redirects, with the browser's proxy, certificates and cookies. No answer stays on disk. */
  send(request: Omit<OutgoingRequest, 'answered' | 'failed'>, stop: AbortSignal): Promise<SessionResponse> {
    // A signal that is aborted already fires no event any more, so the listener below would never
    // hear of it.
    stop.throwIfAborted();
    return new Promise((resolve, reject) => {
      // Takes the listener off the signal, which may outlive this request.
      const done = (settle: () => void) => {
        stop.removeEventListener('abort', end);
        settle();
      };
      const outgoing: OutgoingRequest = {
        ...request,
        answered: answer => done(() => resolve(answer)),
        failed: error => done(() => reject(error)),
      };
      // The page fetches the address that `replace` gives for this request, not the request's own.
      // It also serves as the key under which the page keeps the means to stop it.
      const address = JSON.stringify(this.requests.replace(outgoing));
      const end = () => {
        this.requests.forget(outgoing);
        this.session.tell('Runtime.evaluate', { expression: `globalThis.stops.get(${address})?.abort()` });
        reject(stop.reason);
      };
      stop.addEventListener('abort', end, { once: true });
      const method = JSON.stringify(request.method);
      // The text only makes the fetch one that has a body; the real body stays in `outgoing`.
      const body = request.body ? `body: 'sent by the main process',` : '';
      // The braces keep `stop` local to this run; as a global constant it would clash with that of
      // the next request. What the fetch itself gives is ignored, failures too.
      this.session.tell('Runtime.evaluate', {
        expression: `{
          const stop = new AbortController();
          (globalThis.stops ??= new Map()).set(${address}, stop);
          void fetch(${address}, { method: ${method}, ${body} redirect: 'manual', cache: 'no-store', signal: stop.signal })
            .catch(() => {}).finally(() => stops.delete(${address}));
        }`,
      });
    });
  }

  /**
   * Waits for the promise that the expression gives and turns an exception in the page into an
   * error here. The run counts as a user's gesture.
   */
  private async run(expression: string): Promise<unknown> {
    const { result, exceptionDetails } = await this.session.send('Runtime.evaluate', {
      expression,
      awaitPromise: true,
      returnByValue: true,
      userGesture: true,
    });
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
    return result.value;
  }
}
