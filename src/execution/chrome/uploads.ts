import type { Sessions } from './sessions.ts';

/** The page has to be given time to begin: it may read a file before it sends it. */
const quietMs = 500;
const firstError = 400;

/** Requests that carry files. */
export class Uploads {
  private readonly running = new Set<string>();
  private lastChange = 0;
  /** With which the last upload was refused that nobody has heard of yet. */
  private refusal: number | undefined;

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
      session.on('Network.responseReceived', ({ requestId, response: { status } }) => {
        if (this.running.has(requestId) && status >= firstError) this.refusal = status;
      });
      session.on('Network.loadingFinished', over);
      session.on('Network.loadingFailed', over);
    });
  }

  takeRefusal(): number | undefined {
    const { refusal } = this;
    this.refusal = undefined;
    return refusal;
  }

  areOver(): boolean {
    return this.running.size === 0 && performance.now() - this.lastChange > quietMs;
  }
}
