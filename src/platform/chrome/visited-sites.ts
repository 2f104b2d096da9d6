import type { Session } from './connection.ts';

const longestWaitMs = 3000;

/** The sites that have been shown, and may have stored something: the browser writes it to the disk as it is. */
export class VisitedSites {
  private readonly origins = new Set<string>();
  private readonly local: string;

  constructor(local: string) {
    this.local = local;
  }

  visited(url: string): void {
    this.origins.add(new URL(url).origin);
  }

  async forget(session: Session, keepOwn = false): Promise<void> {
    const origins = [...this.origins].filter(origin => !keepOwn || origin !== this.local);
    await Promise.all([
      session.send('Network.clearBrowserCookies'),
      ...origins.map(origin => session.send('Storage.clearDataForOrigin', { origin, storageTypes: 'all' })),
    ]);
  }

  /** A log-in that a site keeps must not outlive the application; the application's own pages have none there. */
  async end(session: Promise<Session>): Promise<void> {
    const late = new Promise(resolve => setTimeout(resolve, longestWaitMs).unref());
    const done = session.then(open => this.forget(open, true)).catch(() => {});
    await Promise.race([done, late]);
  }
}
