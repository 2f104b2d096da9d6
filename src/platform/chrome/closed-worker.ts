import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { nowhere } from '../../chrome/flags.ts';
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
const proxy = { proxyServer: `http://${nowhere}`, proxyBypassList: '<-loopback>' };

/** Letters that the worker says without being told anything. More would hold up the application. */
const mostUnanswered = 2 ** 26;
/** Each message costs as much as so many letters. */
const lettersOfMessage = 1000;

/** The page only holds the worker, and hands it long texts. */
const page = `
  const field = document.createElement('input');
  field.type = 'file';
  let worker;
  const answer = () => new Promise(resolve => { worker.onmessage = () => resolve(); });
  const begin = () => {
    worker = new Worker(URL.createObjectURL(new Blob(['postMessage("")'])));
    worker.onerror = event => said('!' + event.message);
    return answer();
  };
  const tellFile = async () => {
    const text = await field.files[0].text();
    const isThere = answer();
    worker.postMessage(text);
    await isThere;
  };
`;

/**
 * In the worker, before the program: texts go out and come in without the page, which would cost each as much time again.
 * What scripts change in this world later must not change this part.
 */
const before = `(() => {
  const { said, MessageEvent } = self;
  const [confirm, dispatch] = [postMessage, dispatchEvent].map(take => take.bind(self));
  delete self.said;
  let unanswered = 0;
  self.postMessage = text => {
    if (typeof text !== 'string' || unanswered >= ${mostUnanswered}) return;
    unanswered += text.length + ${lettersOfMessage};
    said(unanswered < ${mostUnanswered} ? '+' + text : '!A script said more than anybody can take in.');
  };
  addEventListener('message', ({ isTrusted }) => {
    if (!isTrusted) return;
    unanswered = 0;
    confirm('');
  });
  return text => {
    unanswered = 0;
    dispatch(new MessageEvent('message', { data: text }));
  };
})()`;

/** In the browser's own sandbox: a page that nobody sees, without a network, holds the worker. */
export class PageWorker implements ClosedWorker {
  private readonly session: Session;
  private readonly folder: string;
  private readonly end: () => void;
  private readonly said = new Listeners<[string]>();
  private readonly failed = new Listeners<[string]>();
  /** The worker, and the function in it that takes what it is told. */
  private place!: { session: Session; objectId: string };
  /** Only while a long text is on its way: the others wait for it. */
  private turn: Promise<unknown> | undefined;

  private constructor(session: Session, folder: string, end: () => void) {
    this.session = session;
    this.folder = folder;
    this.end = end;
    this.listen(session);
    session.on('Inspector.targetCrashed', () => this.failed.emit('The page of the scripts has crashed.'));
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
    await worker.begin(program);
    return worker;
  }

  tell(text: string | Uint8Array): void {
    const hand = () => (typeof text === 'string' ? this.call(text) : this.tellByFile(text));
    const isFirst = !this.turn;
    const told = (isFirst ? hand() : this.turn!.then(hand)).catch((error: Error) =>
      this.failed.emit(error.message),
    );
    if (isFirst && typeof text === 'string') return;
    this.turn = told;
    void told.then(() => {
      if (this.turn === told) this.turn = undefined;
    });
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

  private listen(session: Session): void {
    session.on('Runtime.bindingCalled', ({ payload }) => {
      if (payload[0] === '+') this.said.emit(payload.slice(1));
      else this.failed.emit(payload.slice(1));
    });
    session.closed.add(() => this.failed.emit('The page of the scripts is gone.'));
  }

  /** Before the worker has run a script of its own, its world lacks half of what belongs there. */
  private async begin(program: string): Promise<void> {
    const attached = new Promise<Session>(resolve =>
      this.session.on('Target.attachedToTarget', ({ sessionId }) =>
        resolve(this.session.attached(sessionId)),
      ),
    );
    const options = { autoAttach: true, flatten: true, waitForDebuggerOnStart: false };
    await this.session.send('Target.setAutoAttach', options);
    await this.session.send('Runtime.evaluate', { expression: 'begin()', awaitPromise: true });
    const session = await attached;
    this.listen(session);
    await session.send('Runtime.addBinding', { name: 'said' });
    const run = async (expression: string) => {
      const { result, exceptionDetails } = await session.send('Runtime.evaluate', { expression });
      if (exceptionDetails) throw new Error(result.description);
      return result;
    };
    this.place = { session, objectId: (await run(before)).objectId! };
    // A long text comes on another way, and would be there before the program.
    await run(program);
  }

  private call(text: string): Promise<unknown> {
    const { session, objectId } = this.place;
    return session.send('Runtime.callFunctionOn', {
      functionDeclaration: 'function (text) { this(text); }',
      objectId,
      arguments: [{ value: text }],
      silent: true,
    });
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
