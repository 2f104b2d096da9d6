import type { Sessions } from './sessions.ts';

/** The page has to be given time to begin: it may read a file before it sends it. */
const quietMs = 500;

/** Requests that carry files. */
export class Uploads {
  private readonly running = new Set<string>();
  private lastChange = 0;

  constructor(sessions: Sessions) {
    sessions.prepare(session => {
      session.on('Network.requestWillBeSent', ({ requestId, request }) => {
        const type = Object.entries(request.headers).find(
          ([name]) => name.toLowerCase() === 'content-type',
        )?.[1];
        const carriesFiles =
          /^(?:multipart\/form-data|application\/octet-stream|image\/|video\/|audio\/)/.test(
            String(type ?? ''),
          );
        if (request.method === 'GET' || !carriesFiles) return;
        this.running.add(requestId);
        this.lastChange = performance.now();
      });
      const over = ({ requestId }: { requestId: string }) => {
        if (this.running.delete(requestId)) this.lastChange = performance.now();
      };
      session.on('Network.loadingFinished', over);
      session.on('Network.loadingFailed', over);
    });
  }

  areOver(): boolean {
    return this.running.size === 0 && performance.now() - this.lastChange > quietMs;
  }
}
