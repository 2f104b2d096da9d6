import type { Sessions } from './sessions.ts';

interface Running {
  begunAt: number;
  frameId: string | undefined;
  /** Of the document that has asked. */
  loaderId: string;
  address: string;
}

/** Pages that ask for news name what they know already, in the query or as a part of the way. */
const kindOf = (url: string): string =>
  url
    .replace(/[?#].*/, '')
    .split('/')
    .map(part => (/\d/.test(part) && !part.includes('.') ? '0' : part))
    .join('/');

const savingMethods = ['POST', 'PUT', 'PATCH'];

/** The server of an application may have another name of the same domain. */
const domainOf = (url: string): string | undefined => URL.parse(url)?.hostname.split('.').slice(-2).join('.');

/**
 * What scripts of the pages have asked their servers and have no answer to yet, such as entries for a few letters or a
 * further part of the application.
 */
export class ScriptRequests {
  private readonly running = new Map<string, Running>();
  /** Of those that are answered when there is news, and not before. */
  private readonly givenUp = new Set<string>();
  /** When pages have last given something to their own servers, by where. */
  private readonly saves = new Map<string, number>();

  constructor(sessions: Sessions) {
    sessions.prepare(session => {
      session.on(
        'Network.requestWillBeSent',
        ({ requestId, type, frameId, loaderId, documentURL, request }) => {
          if (type !== 'XHR' && type !== 'Fetch' && type !== 'Script') return;
          const { url, method } = request;
          const [address, begunAt] = [kindOf(url), performance.now()];
          this.running.set(requestId, { begunAt, frameId, loaderId, address });
          const isOwn = domainOf(url) === domainOf(documentURL);
          if (isOwn && savingMethods.includes(method)) this.saves.set(URL.parse(address)!.pathname, begunAt);
        },
      );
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

  /** Where the last of it went. */
  savedBetween(from: number, to: number): string | undefined {
    const within = [...this.saves].filter(([, at]) => at >= from && at <= to);
    return within.sort(([, one], [, other]) => other - one)[0]?.[0];
  }

  hasSavedSince(time: number, to: string): boolean {
    return (this.saves.get(to) ?? Number.NEGATIVE_INFINITY) >= time;
  }

  /** Requests from before may be of a kind that is never answered. */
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
