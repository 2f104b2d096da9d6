import type { Sessions } from './sessions.ts';

/** What scripts of the pages have asked their servers and have no answer to yet, such as entries for a few letters. */
export class ScriptRequests {
  /** When they began. */
  private readonly running = new Map<string, number>();

  constructor(sessions: Sessions) {
    sessions.prepare(session => {
      session.on('Network.requestWillBeSent', ({ requestId, type }) => {
        if (type === 'XHR' || type === 'Fetch') this.running.set(requestId, performance.now());
      });
      const over = ({ requestId }: { requestId: string }) => this.running.delete(requestId);
      session.on('Network.loadingFinished', over);
      session.on('Network.loadingFailed', over);
    });
  }

  /** Those from before may be of a kind that is never answered. */
  areRunningSince(time: number): boolean {
    return [...this.running.values()].some(begun => begun >= time);
  }
}
