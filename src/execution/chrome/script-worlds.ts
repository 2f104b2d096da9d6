import type { CDPSession, Frame as DriverFrame, Page as DriverPage } from 'puppeteer-core';
import { messageOf } from '../../model/page/index.ts';
import type { WorldName } from '../contract.ts';
import { protocolIdOf, sessionOf } from './driver-internals.ts';
import { isolatedWorldName, type ScriptContext, type ScriptContexts } from './script-contexts.ts';

/** The document was replaced, or its frame or page removed, while a script ran in it or was about to. */
export class DocumentGone extends Error {}

/** How long a frame may have no document to run scripts in, as in the middle of a change of pages. */
const patienceMs = 5_000;
const retryPeriodMs = 20;

const neverRan = /Cannot find context|uniqueContextId not found|No frame (?:for|with) given id/i;
const gone =
  /context was destroyed|navigated or closed|frame was detached|Session closed|Target closed|Session with given id|Connection closed/i;

/** Runs scripts in either world of a frame's present document. */
export class ScriptWorlds {
  /** Their processes have ended, and show nothing until the page is loaded again. */
  private readonly crashed = new WeakSet<DriverPage>();

  constructor(private readonly contexts: ScriptContexts) {}

  follow(page: DriverPage): void {
    page.on('error', () => this.crashed.add(page));
    page.on('framenavigated', frame => {
      if (frame === page.mainFrame()) this.crashed.delete(page);
    });
  }

  /** `declaration` is the text of a function; arguments and result are what JSON can hold. */
  call<Result>(
    frame: DriverFrame,
    world: WorldName,
    declaration: string,
    args: unknown[] = [],
  ): Promise<Result> {
    return this.inContext(frame, world, async ({ session, uniqueId }) => {
      const answer = await session.send('Runtime.callFunctionOn', {
        functionDeclaration: declaration,
        uniqueContextId: uniqueId,
        arguments: args.map(value => ({ value })),
        awaitPromise: true,
        returnByValue: true,
        userGesture: true,
      });
      return valueGiven(answer) as Result;
    });
  }

  async callOn<Result>(
    session: CDPSession,
    objectId: string,
    declaration: string,
    args: unknown[] = [],
  ): Promise<Result> {
    const answer = await session.send('Runtime.callFunctionOn', {
      functionDeclaration: declaration,
      objectId,
      arguments: args.map(value => ({ value })),
      awaitPromise: true,
      returnByValue: true,
    });
    return valueGiven(answer) as Result;
  }

  /** The protocol's handle of the object that the function gives. */
  callForHandle(frame: DriverFrame, world: WorldName, declaration: string, args: unknown[] = []) {
    return this.inContext(frame, world, async ({ session, uniqueId }) => {
      const answer = await session.send('Runtime.callFunctionOn', {
        functionDeclaration: declaration,
        uniqueContextId: uniqueId,
        arguments: args.map(value => ({ value })),
      });
      valueGiven(answer);
      return { session, objectId: answer.result.objectId };
    });
  }

  /** Runs a script text and gives the value of its last expression. */
  evaluate<Result>(frame: DriverFrame, world: WorldName, expression: string): Promise<Result> {
    return this.inContext(frame, world, async ({ session, uniqueId }) => {
      const answer = await session.send('Runtime.evaluate', {
        expression,
        uniqueContextId: uniqueId,
        awaitPromise: true,
        returnByValue: true,
        userGesture: true,
      });
      return valueGiven(answer) as Result;
    });
  }

  /** For a sign of life of the frame's page. */
  async ask(frame: DriverFrame): Promise<void> {
    await sessionOf(frame).send('Runtime.evaluate', { expression: '0' });
  }

  /** The same for scripts whose value does not matter, and may be one that cannot leave the page. */
  async run(frame: DriverFrame, world: WorldName, source: string): Promise<void> {
    await this.evaluate(frame, world, `${source}\n;undefined`);
  }

  async inContext<Result>(
    frame: DriverFrame,
    world: WorldName,
    use: (context: ScriptContext) => Promise<Result>,
  ): Promise<Result> {
    const page = frame.page();
    for (const until = performance.now() + patienceMs; ; ) {
      if (this.crashed.has(page)) throw new Error('The page has crashed. Load it again to go on.');
      try {
        const context = this.contexts.find(frame, world) ?? (await this.create(frame, world));
        if (context) return await use(context);
      } catch (error) {
        if (!neverRan.test(messageOf(error)))
          throw isGone(error) ? new DocumentGone(messageOf(error)) : error;
      }
      const isOver = frame.detached || page.isClosed() || performance.now() > until;
      if (isOver) throw new DocumentGone('The frame has no document');
      await new Promise(resolve => setTimeout(resolve, retryPeriodMs));
    }
  }

  /** The page's own world comes with its document. */
  private async create(frame: DriverFrame, world: WorldName): Promise<ScriptContext | undefined> {
    if (world === 'page') return undefined;
    const session = sessionOf(frame);
    const { executionContextId } = await session.send('Page.createIsolatedWorld', {
      frameId: protocolIdOf(frame),
      worldName: isolatedWorldName,
    });
    return this.contexts.byId(session, executionContextId);
  }
}

export const isGone = (error: unknown): boolean =>
  error instanceof DocumentGone || gone.test(messageOf(error)) || neverRan.test(messageOf(error));

/** Nothing where its document has gone meanwhile. */
export const unlessGone = <Answer>(asked: Promise<Answer>): Promise<Answer | undefined> =>
  asked.catch(error => {
    if (!isGone(error)) throw error;
    return undefined;
  });

interface ScriptAnswer {
  result: { value?: unknown };
  exceptionDetails?: { text: string; exception?: { description?: string; value?: unknown } };
}

/** What a page's script throws becomes an error with its message, without the stack that came along. */
function valueGiven({ result, exceptionDetails }: ScriptAnswer): unknown {
  if (!exceptionDetails) return result.value;
  const { text, exception } = exceptionDetails;
  const described =
    exception?.description ?? (exception && 'value' in exception ? String(exception.value) : text);
  throw new Error(described.replace(/\n\s+at [\s\S]*$/, '').replace(/^(?:Uncaught )?(?:\w*Error): /, ''));
}
