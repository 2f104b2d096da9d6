import type { CDPSession, Frame as DriverFrame } from 'puppeteer-core';
import type { WorldName } from '../contract.ts';
import { protocolIdOf, sessionOf } from './driver-internals.ts';
import { type Sessions, tell } from './sessions.ts';

/** Our isolated world. What runs in it sees the page's document and none of the page's scripts. */
export const isolatedWorldName = 'vorn';

/** One script world of one document. */
export interface ScriptContext {
  session: CDPSession;
  id: number;
  /** Never given to another context, as `id` may be after a change of processes. */
  uniqueId: string;
  frameId: string;
  world: WorldName;
}

interface ContextDescription {
  id: number;
  uniqueId: string;
  name: string;
  auxData?: { frameId?: string; isDefault?: boolean };
}

/** Knows the script worlds of all documents that are open now. */
export class ScriptContexts {
  private readonly contexts = new WeakMap<CDPSession, Map<number, ScriptContext>>();

  constructor(sessions: Sessions) {
    sessions.prepare(session => this.watch(session));
  }

  byId(session: CDPSession, id: number): ScriptContext | undefined {
    return this.contexts.get(session)?.get(id);
  }

  find(frame: DriverFrame, world: WorldName): ScriptContext | undefined {
    const frameId = protocolIdOf(frame);
    const known = [...(this.contexts.get(sessionOf(frame))?.values() ?? [])];
    return known.findLast(context => context.frameId === frameId && context.world === world);
  }

  private watch(session: CDPSession): void {
    const known = new Map<number, ScriptContext>();
    this.contexts.set(session, known);
    session.on('Runtime.executionContextCreated', ({ context }) => {
      const { id, uniqueId, name, auxData } = context as ContextDescription;
      const world = auxData?.isDefault ? 'page' : name === isolatedWorldName ? 'isolated' : undefined;
      if (!auxData?.frameId || !world) return;
      known.set(id, { session, id, uniqueId, frameId: auxData.frameId, world });
    });
    session.on('Runtime.executionContextDestroyed', ({ executionContextId }) => {
      known.delete(executionContextId);
    });
    session.on('Runtime.executionContextsCleared', () => known.clear());
    // Without these, scripts and bindings that are set up now would miss a new page's first document.
    tell(session, 'Page.enable');
    tell(session, 'Runtime.enable');
  }
}
