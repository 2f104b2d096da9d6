import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { ClosedWorker, Off } from '../desktop.ts';
import { Listeners } from '../listeners.ts';
import type { Session } from './connection.ts';

/** Never asked for: the page stands here only because browsers give some of their functions to such addresses alone. */
const address = 'https://scripts.invalid/';

/** Nothing may be asked for from in here, whatever a script finds its way to. */
const policy = [
  "default-src 'none'",
  "script-src 'unsafe-eval' blob:",
  'worker-src blob:',
  "webrtc 'block'",
].join('; ');

/** Where the browser would send what leaves in spite of that. Nobody listens there. */
const proxy = { proxyServer: 'http://127.0.0.1:9', proxyBypassList: '<-loopback>' };

/** Letters that the worker says without being told anything. More would hold up the application. */
const mostUnanswered = 2 ** 26;
/** Each message costs as much as so many letters. */
const lettersOfMessage = 1000;

/** The page hands on what comes: to the worker from outside, and to the outside from the worker. */
const page = `
  const field = document.createElement('input');
  field.type = 'file';
  let worker;
  let unanswered = 0;
  const begin = program => {
    worker = new Worker(URL.createObjectURL(new Blob([program])));
    worker.onmessage = ({ data }) => {
      if (typeof data !== 'string') return;
      unanswered += data.length + ${lettersOfMessage};
      if (unanswered < ${mostUnanswered}) return said('+' + data);
      worker.terminate();
      said('!A script said more than anybody can take in.');
    };
    worker.onerror = event => said('!' + event.message);
  };
  const tell = text => {
    unanswered = 0;
    worker.postMessage(text);
  };
  const tellFile = async () => tell(await field.files[0].text());
`;

/** In the browser's own sandbox: a page that nobody sees, without a network, holds the worker. */
export class PageWorker implements ClosedWorker {
  private readonly session: Session;
  private readonly folder: string;
  private readonly end: () => void;
  private readonly said = new Listeners<[string]>();
  private readonly failed = new Listeners<[string]>();
  private turn: Promise<unknown> = Promise.resolve();

  private constructor(session: Session, folder: string, end: () => void) {
    this.session = session;
    this.folder = folder;
    this.end = end;
    session.on('Runtime.bindingCalled', ({ payload }) => {
      if (payload[0] === '+') this.said.emit(payload.slice(1));
      else this.failed.emit(payload.slice(1));
    });
    session.on('Inspector.targetCrashed', () => this.failed.emit('The page of the scripts has crashed.'));
    session.closed.add(() => this.failed.emit('The page of the scripts is gone.'));
  }

  static async open(
    browser: Session,
    attach: (targetId: string) => Promise<Session>,
    folder: string,
    program: string,
  ): Promise<PageWorker> {
    const { browserContextId } = await browser.send('Target.createBrowserContext', {
      disposeOnDetach: true,
      ...proxy,
    });
    const { targetId } = await browser.send('Target.createTarget', {
      url: 'about:blank',
      browserContextId,
      hidden: true,
      background: true,
    });
    const session = await attach(targetId);
    const worker = new PageWorker(session, folder, () => browser.tell('Target.closeTarget', { targetId }));
    // Never before: the browser would end a minute later.
    session.closed.add(() => {
      if (!browser.isClosed) browser.tell('Target.disposeBrowserContext', { browserContextId });
    });
    session.on('Fetch.requestPaused', ({ requestId }) =>
      session.tell('Fetch.fulfillRequest', {
        requestId,
        responseCode: 200,
        responseHeaders: [
          { name: 'content-type', value: 'text/html' },
          { name: 'content-security-policy', value: policy },
        ],
      }),
    );
    await Promise.all([
      session.send('Runtime.enable'),
      session.send('Runtime.addBinding', { name: 'said' }),
      session.send('Fetch.enable', { patterns: [{ urlPattern: address }] }),
      session.send('Page.navigate', { url: address }),
    ]);
    await session.send('Runtime.evaluate', { expression: page });
    await worker.run('begin', program);
    return worker;
  }

  tell(text: string | Uint8Array): void {
    this.turn = this.turn
      .then(() => (typeof text === 'string' ? this.run('tell', text) : this.tellByFile(text)))
      .catch((error: Error) => this.failed.emit(error.message));
  }

  onSaid(listener: (text: string) => void): Off {
    return this.said.add(listener);
  }

  onFailed(listener: (reason: string) => void): Off {
    return this.failed.add(listener);
  }

  close(): void {
    if (!this.session.isClosed) this.end();
  }

  private run(name: 'begin' | 'tell', text: string): Promise<unknown> {
    return this.session.send('Runtime.evaluate', { expression: `${name}(${JSON.stringify(text)})` });
  }

  /** The browser's remote control takes long for long texts. */
  private async tellByFile(text: Uint8Array): Promise<void> {
    const folder = await mkdtemp(join(this.folder, 'message-'));
    try {
      const path = join(folder, 'text');
      await writeFile(path, text, { mode: 0o600 });
      const { result } = await this.session.send('Runtime.evaluate', { expression: 'field' });
      await this.session.send('DOM.setFileInputFiles', { objectId: result.objectId!, files: [path] });
      await this.session.send('Runtime.evaluate', { expression: 'tellFile()', awaitPromise: true });
    } finally {
      await rm(folder, { recursive: true, force: true });
    }
  }
}
