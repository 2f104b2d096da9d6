import type { Protocol } from 'puppeteer-core';
import { type Origins, type Place, type Speaker, speakerAt } from '../speakers.ts';
import type { Session } from './connection.ts';
import { ownChannel, ownWorld } from './injected/script.ts';
import type { PageMessage } from './injected/transport.ts';

/** What happens in a frame, told to whoever owns it. */
interface FrameEvents {
  said(message: PageMessage, speaker: Speaker): void;
  navigated?(frame: Protocol.Page.Frame): void;
  moved?(url: string): void;
  reached?(state: 'DOMContentLoaded' | 'load'): void;
  gone?(): void;
}

/**
 * The main process's end of one frame. Its page may change, and with it the process that it runs in. A document that
 * has no business in the frame is neither heard nor told anything.
 */
export class FrameLink {
  /** Number of the last message; a page that has read an answer knows by it what it has heard already. */
  sent = 0;
  readonly place: Place;
  readonly events: FrameEvents;
  private readonly inbox: string;
  private context: { session: Session; id: number; speaker: Speaker } | undefined;

  constructor(inbox: string, place: Place, events: FrameEvents) {
    this.inbox = inbox;
    this.place = place;
    this.events = events;
  }

  get session(): Session | undefined {
    return this.context?.session;
  }

  enter(session: Session, contextId: number, speaker: Speaker | undefined): void {
    this.context = speaker && { session, id: contextId, speaker };
  }

  leave(session: Session, contextId?: number): void {
    if (this.context?.session !== session) return;
    if (contextId === undefined || this.context.id === contextId) this.context = undefined;
  }

  /** A page that is being left hears nothing more; that is no failure. */
  send(channel: string, args: unknown[]): void {
    this.call(`message(${++this.sent}, ${JSON.stringify(channel)}, ${inScript(args)})`);
  }

  /** To the desktop's own script in the page. */
  instruct(what: string, ...args: unknown[]): void {
    this.send(ownChannel + what, args);
  }

  reply(id: number, value: unknown, error?: string): void {
    this.call(`reply(${id}, ${inScript(value)}, ${inScript(error)})`);
  }

  /** Runs a script as the page itself would and gives its result, awaited. */
  async run(expression: string, byGesture = false): Promise<unknown> {
    const { result } = await this.evaluate(expression, { returnByValue: true, userGesture: byGesture });
    return result.value;
  }

  /** The same, unless the frame shows somebody else's document: the script may hold what is not for them. */
  async runFor(speaker: Speaker, expression: string): Promise<unknown> {
    if (this.context?.speaker !== speaker) throw new Error('The page shows something else.');
    return this.run(expression);
  }

  /** Runs a script for an object that other commands name. */
  async handle(expression: string, byGesture = false): Promise<{ session: Session; objectId: string }> {
    const { session, result } = await this.evaluate(expression, { userGesture: byGesture });
    if (!result.objectId) throw new Error('The page gave no object.');
    return { session, objectId: result.objectId };
  }

  private async evaluate(expression: string, options: Partial<Protocol.Runtime.EvaluateRequest>) {
    if (!this.context) throw new Error('The page is not loaded.');
    const { session, id } = this.context;
    const answer = await session.send('Runtime.evaluate', {
      expression,
      contextId: id,
      awaitPromise: true,
      ...options,
    });
    const failure = answer.exceptionDetails;
    if (failure)
      throw new Error(failure.exception?.description ?? String(failure.exception?.value ?? failure.text));
    return { session, result: answer.result };
  }

  private call(expression: string): void {
    if (!this.context) return;
    const { session, id } = this.context;
    session
      .send('Runtime.evaluate', {
        expression: `globalThis[${JSON.stringify(this.inbox)}]?.${expression}`,
        contextId: id,
      })
      .catch(() => {});
  }
}

/** A value as a script reads it: the browser would take longer to compile a long one. */
function inScript(value: unknown): string {
  const text = JSON.stringify(value);
  return text === undefined ? 'undefined' : `JSON.parse(${JSON.stringify(text)})`;
}

/** The frames that the desktop knows, by the browser's names for them. */
export class FrameRegistry {
  private readonly links = new Map<string, FrameLink>();
  private readonly origins: Origins;

  constructor(origins: Origins) {
    this.origins = origins;
  }

  add(frameId: string, link: FrameLink): void {
    this.links.set(frameId, link);
  }

  remove(frameId: string): void {
    this.links.delete(frameId);
  }

  get(frameId: string | undefined): FrameLink | undefined {
    return frameId === undefined ? undefined : this.links.get(frameId);
  }

  /** Who speaks from a frame in which there is a document of that origin. */
  speaker(frameId: string, origin: string): Speaker | undefined {
    const link = this.get(frameId);
    return link && speakerAt(link.place, origin, this.origins);
  }

  /** Hears what the frames of a session do. A frame within a page has no link: the page answers for itself alone. */
  async follow(session: Session, script: string, binding: string): Promise<void> {
    const contexts = new Map<number, { frameId: string; origin: string }>();
    const link = (contextId: number) => this.get(contexts.get(contextId)?.frameId);
    session.on('Runtime.executionContextCreated', ({ context }) => {
      if (!context.auxData?.isDefault) return;
      const { frameId } = context.auxData;
      contexts.set(context.id, { frameId, origin: context.origin });
      link(context.id)?.enter(session, context.id, this.speaker(frameId, context.origin));
    });
    session.on('Runtime.executionContextDestroyed', ({ executionContextId }) => {
      link(executionContextId)?.leave(session, executionContextId);
      contexts.delete(executionContextId);
    });
    session.on('Runtime.executionContextsCleared', () => {
      for (const contextId of contexts.keys()) link(contextId)?.leave(session, contextId);
      contexts.clear();
    });
    session.on('Runtime.bindingCalled', ({ payload, executionContextId }) => {
      const context = contexts.get(executionContextId);
      const speaker = context && this.speaker(context.frameId, context.origin);
      if (speaker) link(executionContextId)?.events.said(JSON.parse(payload), speaker);
    });
    session.on('Page.frameNavigated', ({ frame }) => this.get(frame.id)?.events.navigated?.(frame));
    session.on('Page.navigatedWithinDocument', ({ frameId, url }) => this.get(frameId)?.events.moved?.(url));
    session.on('Page.lifecycleEvent', ({ frameId, name }) => {
      if (name === 'load' || name === 'DOMContentLoaded') this.get(frameId)?.events.reached?.(name);
    });
    await Promise.all([
      session.send('Page.enable'),
      session.send('Page.setLifecycleEventsEnabled', { enabled: true }),
      session.send('Runtime.addBinding', { name: binding }),
      session.send('Page.addScriptToEvaluateOnNewDocument', { source: script }),
      session.send('Page.addScriptToEvaluateOnNewDocument', ownWorld),
      session.send('Runtime.enable'),
    ]);
  }
}
