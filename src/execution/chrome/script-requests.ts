import type { Sessions } from './sessions.ts';

interface Running {
  begunAt: number;
  frameId: string | undefined;
  /** Of the document that has asked. */
  loaderId: string;
  address: string;
}

/** Those who ask for news name what they know already, in the query or as a part of the way. */
const kindOf = (url: string): string =>
  url
    .replace(/[?#].*/, '')
    .split('/')
    .map(part => (/\d/.test(part) && !part.includes('.') ? '0' : part))
    .join('/');

/**
 * What scripts of the pages have asked their servers and have no answer to yet, such as entries for a few letters or a
 * further part of the application.
 */
export class ScriptRequests {
  private readonly running = new Map<string, Running>();
  /** Of those that are answered when there is news, and not before. */
  private readonly givenUp = new Set<string>();

  constructor(sessions: Sessions) {
    sessions.prepare(session => {
      session.on('Network.requestWillBeSent', ({ requestId, type, frameId, loaderId, request: { url } }) => {
        if (type !== 'XHR' && type !== 'Fetch' && type !== 'Script') return;
        this.running.set(requestId, { begunAt: performance.now(), frameId, loaderId, address: kindOf(url) });
      });
      const over = ({ requestId }: { requestId: string }) => this.running.delete(requestId);
      session.on('Network.loadingFinished', over);
      session.on('Network.loadingFailed', over);
      session.on('Network.responseReceived', ({ requestId, response }) => {
        if (response.mimeType === 'text/event-stream') over({ requestId });
      });
      // Nobody tells of the answers that a document has not lived to see.
      session.on('Page.frameNavigated', ({ frame }) => {
        for (const [requestId, { frameId, loaderId }] of this.running)
          if (frameId === frame.id && loaderId !== frame.loaderId) this.running.delete(requestId);
      });
    });
  }

  /** Those from before may be of a kind that is never answered. */
  areRunningSince(time: number): boolean {
    return this.since(time).length > 0;
  }

  /** Nobody waits for their like again. */
  giveUpSince(time: number): void {
    for (const { address } of this.since(time)) this.givenUp.add(address);
  }

  private since(time: number): Running[] {
    return [...this.running.values()].filter(
      ({ begunAt, address }) => begunAt >= time && !this.givenUp.has(address),
    );
  }
}
