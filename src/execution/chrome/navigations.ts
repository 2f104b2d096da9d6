import type { Navigation } from '../contract.ts';
import type { ChromeFrame } from './chrome-frame.ts';
import type { Sessions } from './sessions.ts';

const kinds: [RegExp, Navigation['kind']][] = [
  [/^reload/i, 'reload'],
  [/^(?:history|restore)/i, 'history'],
];

/** Knows which frames are about to get another document. What a step finds in the old one is not what it means. */
export class Navigations {
  private readonly leaving = new Set<string>();
  private readonly requested = new Set<string>();
  private readonly begun = new Map<string, Navigation>();
  /** To another entry of the history that is the same document. */
  private readonly returning = new Set<string>();

  constructor(sessions: Sessions) {
    sessions.prepare(session => {
      session.on('Page.frameRequestedNavigation', ({ frameId, disposition }) => {
        if (disposition !== 'currentTab') return;
        this.leaving.add(frameId);
        this.requested.add(frameId);
      });
      session.on('Page.frameStartedNavigating', ({ frameId, navigationType, url }) => {
        const kind = kinds.find(([pattern]) => pattern.test(navigationType))?.[1] ?? 'document';
        this.begun.set(frameId, { kind, url, isByPage: this.requested.delete(frameId) });
        if (!/sameDocument/i.test(navigationType)) this.leaving.add(frameId);
        else if (kind === 'history') this.returning.add(frameId);
      });
      const arrived = ({ frameId }: { frameId: string }) => this.leaving.delete(frameId);
      session.on('Page.frameNavigated', ({ frame }) => arrived({ frameId: frame.id }));
      session.on('Page.navigatedWithinDocument', ({ frameId, url }) => {
        const isReturn = this.returning.delete(frameId);
        if (!isReturn) this.begun.set(frameId, { kind: 'sameDocument', url, isByPage: true });
        arrived({ frameId });
      });
      session.on('Page.javascriptDialogClosed', ({ result }) => {
        // Somebody does not want to leave the page, and nothing has begun.
        if (result) return;
        for (const frameId of this.requested) arrived({ frameId });
        this.requested.clear();
      });
      session.on('Page.frameStoppedLoading', arrived);
      session.on('Page.frameDetached', arrived);
    });
  }

  last(frame: ChromeFrame): Navigation | undefined {
    return this.begun.get(frame.id);
  }

  isLeaving(frame: ChromeFrame): boolean {
    return this.leavingFrame(frame) !== undefined;
  }

  /** The address that the frame, or one around it, waits for. */
  awaited(frame: ChromeFrame): string | undefined {
    return this.begun.get(this.leavingFrame(frame)?.id ?? '')?.url;
  }

  private leavingFrame(frame: ChromeFrame): ChromeFrame | undefined {
    for (let at: ChromeFrame | null = frame; at; at = at.parentFrame())
      if (this.leaving.has(at.id)) return at;
    return undefined;
  }
}
