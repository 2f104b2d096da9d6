/*
 * Answers WebDriver commands for one sample phone over HTTP. Each entry of commands becomes a
 * route that reads the parameters and hands them, with the current session, to the answer of the
 * same name. The answers work through the session, the phone, or code evaluated in the phone's
 * page. Commands other than GET wait for each other in a queue, and errors are turned into the
 * protocol's form in one place.
 */
import { type Context, Hono } from 'hono';
import { commands } from './commands.ts';
import { nativeContext, PhoneSession } from './phone-session.ts';
import { ProtocolError, phoneIsOff } from './protocol-error.ts';
import { type PhoneOrientation, type Point, type SamplePhone, sampleApp } from './sample-phone.ts';
import type { PhoneControl } from './screen/main.ts';

/**
 * Exists only in the phone's page. Functions given to evaluate run there and cannot see variables
 * of this module, so values such as sampleApp are passed as arguments.
 */
declare const control: PhoneControl;

interface Call {
  // biome-ignore lint/suspicious/noExplicitAny: each command reads its own parameters
  body: Record<string, any>;
  /** Of the path. */
  id: string;
  /**
   * The attribute asked for; empty where the command's path has none.
   */
  name: string;
}

type Answer = (session: PhoneSession, call: Call) => unknown;

interface Action {
  type: string;
  duration?: number;
  x?: number;
  y?: number;
  value?: string;
}

/**
 * The mapped type demands an answer for each name in commands, so a command added there does not
 * compile until it is answered here.
 */
const answers: { [Name in keyof typeof commands]: Answer } = {
  endSession: ({ phone }) => phone.page.evaluate(app => control.phone.terminate(app), sampleApp),
  takeScreenshot: ({ phone }) => phone.takeScreenshot(),
  getPageSource: ({ phone }) => phone.page.evaluate(() => control.tree().toString()),
  getWindowRect: ({ phone }) => ({ x: 0, y: 0, ...phone.size }),
  getOrientation: ({ phone }) => phone.getOrientation(),
  setOrientation({ phone }, { body: { orientation } }) {
    if (!['PORTRAIT', 'LANDSCAPE'].includes(orientation)) {
      throw new ProtocolError('invalid argument', `There is no orientation "${orientation}".`);
    }
    return phone.setOrientation(orientation as PhoneOrientation);
  },
  back: ({ phone }) => phone.page.evaluate(() => control.phone.back()),
  // Input sources are worked off one after the other, not side by side. Of keys only keyDown
  // counts: down "a", up "a", down "b" types "ab" in one go.
  async performActions({ phone }, { body }) {
    for (const { type, actions } of body.actions as { type: string; actions: Action[] }[]) {
      if (type === 'pointer') await touch(phone, actions);
      else await phone.type(actions.flatMap(({ type, value }) => (type === 'keyDown' ? value : [])).join(''));
    }
  },
  releaseActions: () => {},
  getActiveElement: session => session.activeElement(),
  // The first match wins. No match is an error here, while findElements passes on whatever list it
  // gets.
  async findElement(session, { body }) {
    const [element] = await session.find(body.using, body.value);
    if (element) return element;
    throw new ProtocolError('no such element', 'The screen shows no such element.');
  },
  findElements: (session, { body }) => session.find(body.using, body.value),
  getElementRect: async (session, { id }) => session.rectangle(await session.element(id)),
  getElementAttribute: async (session, { id, name }) => session.attribute(await session.element(id), name),
  getElementText: async (session, { id }) => session.attribute(await session.element(id), 'text'),
  async clickElement(session, { id }) {
    const center = await session.center(await session.element(id));
    await session.phone.touch(center, []);
  },
  async clearElement(session, { id }) {
    const element = await session.element(id);
    // execCommand acts on the focus and selection of its document, so the order counts: focus,
    // select all, delete. The document is taken from the node, which also fits an element inside a
    // frame.
    await element.evaluate(node => {
      (node as HTMLElement).focus();
      node.ownerDocument.execCommand('selectAll');
      node.ownerDocument.execCommand('delete');
    });
  },
  async sendKeysToElement(session, { id, body }) {
    const element = await session.element(id);
    await element.focus();
    await session.phone.type(String(body.text));
  },
  getContexts: async session => [nativeContext, ...(await session.webViews()).keys()],
  getContext: ({ context }) => context,
  async switchContext(session, { body: { name } }) {
    // Checked against the web views there are now, before anything is stored; a wrong name leaves
    // the context as it was.
    if (name !== nativeContext && !(await session.webViews()).has(name)) {
      throw new ProtocolError('invalid argument', `There is no context "${name}".`);
    }
    session.context = name;
  },
  execute: (session, { body }) => session.run(String(body.script), body.args ?? []),
};

/** One finger, from where it goes down to where it is lifted. */
async function touch(phone: SamplePhone, actions: readonly Action[]): Promise<void> {
  // Moving to (10, 20), down, a pause of 500 and up becomes one touch that starts at (10, 20) with
  // the single move {durationMs: 500}.
  let place: Point = { x: 0, y: 0 };
  let start: Point | undefined;
  let moves: { to?: Point; durationMs: number }[] = [];
  for (const { type, duration: durationMs = 0, x = 0, y = 0 } of actions) {
    if (type === 'pointerMove') {
      place = { x, y };
      moves.push({ to: place, durationMs });
    } else if (type === 'pause') moves.push({ durationMs });
    else if (type === 'pointerDown') {
      start = place;
      // Drops the moves that only brought the finger to its starting place.
      moves = [];
    } else if (type === 'pointerUp' && start) {
      await phone.touch(start, moves);
      // A further pointerUp without a new pointerDown does nothing.
      start = undefined;
    }
  }
}

/** The automation server of one phone, at whatever path it is put. */
export function automationServer(phone: SamplePhone): Hono {
  const app = new Hono({ strict: false });
  // There is one session at a time: a new one replaces it, and requests with the old id are
  // refused from then on.
  let session: PhoneSession | undefined;
  /** A phone does one thing after the other, however many ask; looking at it meanwhile is free. */
  let busy: Promise<unknown> = Promise.resolve();
  // Each piece of work starts when the one before has settled. The queue continues from a copy
  // whose failure is swallowed, so one failed command does not block the next, while its own
  // caller still gets the error.
  const inTurn = <Result>(work: () => Result | Promise<Result>): Promise<Result> => {
    const turn = busy.then(work);
    busy = turn.catch(() => {});
    return turn;
  };
  app.onError(error => {
    // Whatever was being done when it went off.
    if (!phone.isOn) return phoneIsOff().answer();
    const known = error instanceof ProtocolError ? error : new ProtocolError('unknown error', error.message);
    return known.answer();
  });
  // JSON would leave out an undefined value altogether, so an answer without a result is sent as
  // null.
  const value = (context: Context, answer: unknown) => context.json({ value: answer ?? null });

  app.get('/status', context => value(context, { ready: true, message: 'The sample phone is ready.' }));
  app.post('/session', async context => {
    session = new PhoneSession(phone);
    // Closed first, so that the app is started anew for the session even if it was already open.
    await phone.page.evaluate(id => {
      control.phone.terminate(id);
      control.phone.activate(id);
    }, sampleApp);
    return value(context, { sessionId: session.id, capabilities: session.capabilities });
  });
  // Has to be registered before the commands, since Hono runs matching handlers in that order; the
  // session! below relies on it.
  app.use('/session/:session/*', async (context, next) => {
    if (session?.id === context.req.param('session')) return next();
    throw new ProtocolError('invalid session id', 'This session has ended.');
  });
  for (const [name, route] of Object.entries(commands)) {
    const [method, path] = route.split(' ') as [string, string];
    app.on(method, `/session/:session${path === '/' ? '' : path}`, async context => {
      // A missing or unreadable body counts as an empty one.
      const body = method === 'POST' ? ((await context.req.json().catch(() => ({}))) as Call['body']) : {};
      const { id = '', name: attribute = '' } = context.req.param() as Partial<Call>;
      const work = () => answers[name as keyof typeof commands](session!, { body, id, name: attribute });
      const answer = await (method === 'GET' ? work() : inTurn(work));
      // Reached only when the answer succeeded; if closing the app fails, the session stays.
      if (name === 'endSession') session = undefined;
      return value(context, answer);
    });
  }
  app.notFound(() => new ProtocolError('unknown command', 'The sample phone has no such command.').answer());
  return app;
}
