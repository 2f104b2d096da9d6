import type { CDPSession, Connection } from 'puppeteer-core';
import { sessionsOf } from './driver-internals.ts';

export type Preparation = (session: CDPSession) => void;

/**
 * Reaches every page and frame before it has loaded anything: a new one stands still until the driver lets it go, and
 * what a preparation sends at once arrives before that. So headers, scripts and bindings are there for the first
 * request and the first script of a pop-up, too.
 */
export class Sessions {
  private readonly preparations: Preparation[] = [];

  constructor(
    private readonly connection: Connection,
    private readonly own: CDPSession,
  ) {
    connection.on('sessionattached', session => {
      for (const prepare of this.preparations) prepare(session);
    });
  }

  /** For all sessions there are and all to come. Some belong to workers and tabs, which know few commands. */
  prepare(preparation: Preparation): void {
    this.preparations.push(preparation);
    for (const session of this.all()) preparation(session);
  }

  all(): CDPSession[] {
    return sessionsOf(this.connection).filter(session => session !== this.own);
  }
}

/** For commands that a session may not know, or may be gone for, without anything being wrong. */
export function tell(session: CDPSession, method: string, params?: object): void {
  session.send(method as never, params as never).catch(() => {});
}
