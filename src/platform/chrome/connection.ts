import type { Readable, Writable } from 'node:stream';
import type { CDPEvents, CDPSession } from 'puppeteer-core';
import type { Off } from '../desktop.ts';
import { Listeners } from '../listeners.ts';

type Command = Parameters<CDPSession['send']>[0];
type Waiting = { method: string; resolve: (result: unknown) => void; reject: (error: Error) => void };

/** The other side is gone: its page was closed, or the browser has ended. */
export class ClosedError extends Error {}

/** Commands to the browser itself or, with an id, to one of its pages or frames; and the events of it. */
export class Session {
  readonly id: string | undefined;
  isClosed = false;
  readonly closed = new Listeners<[]>();
  // biome-ignore lint/suspicious/noExplicitAny: the type of `on` says what each event brings
  private readonly listeners = new Map<string, Listeners<[any]>>();
  private readonly connection: Connection;

  constructor(connection: Connection, id?: string) {
    this.connection = connection;
    this.id = id;
  }

  send: CDPSession['send'] = (method, params) => this.connection.send(this, method, params);

  /** For a command whose answer nobody needs. That its page is gone by then is no trouble. */
  tell<M extends Command>(method: M, params?: Parameters<CDPSession['send']>[1]): void {
    this.send(method, params as never).catch((error: Error) => {
      if (!(error instanceof ClosedError))
        console.error(`The window system refused ${method}: ${error.message}`);
    });
  }

  /** Of a worker that came with this one. */
  attached(id: string): Session {
    return this.connection.session(id);
  }

  on<E extends keyof CDPEvents>(event: E, listener: (params: CDPEvents[E]) => void): Off {
    const listeners = this.listeners.get(event) ?? new Listeners();
    this.listeners.set(event, listeners);
    return listeners.add(listener);
  }

  emit(event: string, params: unknown): void {
    this.listeners.get(event)?.emit(params);
  }
}

/** The browser's remote control over two pipes: JSON messages, each ended by a zero byte. */
export class Connection {
  readonly browser = new Session(this);
  private readonly sessions = new Map<string, Session>();
  private readonly waiting = new Map<number, Waiting & { session: Session }>();
  private readonly output: Writable;
  private lastId = 0;
  private unread: Buffer[] = [];

  constructor(output: Writable, input: Readable) {
    this.output = output;
    output.on('error', () => this.close());
    input.on('error', () => this.close());
    input.on('data', (data: Buffer) => this.read(data));
    input.on('close', () => this.close());
  }

  /** The session of an attached page or frame. */
  session(id: string): Session {
    const session = this.sessions.get(id) ?? new Session(this, id);
    this.sessions.set(id, session);
    return session;
  }

  // biome-ignore lint/suspicious/noExplicitAny: the type of the session's `send` says what each command answers
  send(session: Session, method: string, params: unknown): Promise<any> {
    if (session.isClosed) return Promise.reject(new ClosedError(`${method}: the page is gone.`));
    const id = ++this.lastId;
    return new Promise((resolve, reject) => {
      this.waiting.set(id, { method, resolve, reject, session });
      this.output.write(`${JSON.stringify({ id, method, params, sessionId: session.id })}\0`);
    });
  }

  close(): void {
    if (this.browser.isClosed) return;
    for (const session of [this.browser, ...this.sessions.values()]) this.end(session);
  }

  private read(data: Buffer): void {
    let rest = data;
    for (let end = rest.indexOf(0); end >= 0; end = rest.indexOf(0)) {
      const message = Buffer.concat([...this.unread, rest.subarray(0, end)]).toString();
      this.unread = [];
      rest = rest.subarray(end + 1);
      try {
        this.receive(JSON.parse(message));
      } catch (error) {
        // What one listener does wrong must not cost the messages that came along.
        console.error('A message of the window system was not dealt with', error);
      }
    }
    if (rest.length) this.unread.push(rest);
  }

  private receive(
    message: { id?: number; method: string; params: { sessionId: string }; sessionId?: string } & Answer,
  ): void {
    if (message.id !== undefined) {
      const waiting = this.waiting.get(message.id);
      this.waiting.delete(message.id);
      if (message.error) waiting?.reject(failure(waiting.method, message.error.message));
      else waiting?.resolve(message.result);
      return;
    }
    if (message.method === 'Target.attachedToTarget') this.session(message.params.sessionId);
    const session = message.sessionId ? this.sessions.get(message.sessionId) : this.browser;
    session?.emit(message.method, message.params);
    if (message.method === 'Target.detachedFromTarget') {
      const gone = this.sessions.get(message.params.sessionId);
      if (gone) this.end(gone);
    }
  }

  private end(session: Session): void {
    session.isClosed = true;
    if (session.id) this.sessions.delete(session.id);
    for (const [id, waiting] of this.waiting) {
      if (waiting.session !== session) continue;
      this.waiting.delete(id);
      waiting.reject(new ClosedError(`${waiting.method}: the page is gone.`));
    }
    session.closed.emit();
  }
}

function failure(method: string, reason: string): Error {
  const isGone = /Target crashed|Session with given id not found|detached/.test(reason);
  return new (isGone ? ClosedError : Error)(`${method}: ${reason}`);
}

type Answer = { result?: unknown; error?: { message: string } };
