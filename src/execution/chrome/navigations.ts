import type { Navigation } from '../contract.ts';
import type { ChromeFrame } from './chrome-frame.ts';
import type { Sessions } from './sessions.ts';

const kinds: [RegExp, Navigation['kind']][] = [
  [/^reload/i, 'reload'],
  [/^(?:history|restore)/i, 'history'],
];

/** How a frame has come to its document. */
interface Arrival {
  url: string;
  loaderId: string | undefined;
  /** Of the server's answer; 0 where none was needed. */
  status: number;
}

interface Document {
  url: string;
  loaderId: string;
  isSettled: boolean;
}

type Begun = Navigation & { isOfStep: boolean };

/** Knows which frames are about to get another document. What a step finds in the old one is not what it means. */
export class Navigations {
  private readonly leaving = new Set<string>();
  /** What a page has asked for. A busy browser begins with it a while later. */
  private readonly requested = new Map<string, Begun>();
  private readonly begun = new Map<string, Begun & { loaderId?: string }>();
  /** To another entry of the history that is the same document. */
  private readonly returning = new Set<string>();
  private readonly documents = new Map<string, Document>();
  private readonly answers = new Map<string, { loaderId: string; status: number }>();
  /** Who has last asked for a name and a password before a frame got its document. */
  private readonly askers = new Map<string, 'Server' | 'Proxy'>();
  /** Steps run, so that what the pages do is their doing. */
  areStepsRunning = false;

  constructor(sessions: Sessions) {
    sessions.prepare(session => {
      session.on('Page.frameRequestedNavigation', ({ frameId, disposition, url }) => {
        if (disposition !== 'currentTab') return;
        this.leaving.add(frameId);
        this.requested.set(frameId, {
          kind: 'document',
          url,
          isByPage: true,
          isOfStep: this.areStepsRunning,
        });
      });
      session.on('Page.frameStartedNavigating', ({ frameId, loaderId, navigationType, url }) => {
        // A page with two sessions tells of it twice, and was asked for it once.
        if (this.begun.get(frameId)?.loaderId === loaderId) return;
        const kind = kinds.find(([pattern]) => pattern.test(navigationType))?.[1] ?? 'document';
        const { isOfStep = this.areStepsRunning } = this.requested.get(frameId) ?? {};
        const isByPage = this.requested.delete(frameId);
        this.begun.set(frameId, { kind, url, isByPage, isOfStep, loaderId });
        if (!/sameDocument/i.test(navigationType)) this.leaving.add(frameId);
        else if (kind === 'history') this.returning.add(frameId);
      });
      const arrived = ({ frameId }: { frameId: string }) => this.leaving.delete(frameId);
      session.on('Network.responseReceived', ({ type, frameId, loaderId, response: { status } }) => {
        if (type === 'Document' && frameId) this.answers.set(frameId, { loaderId, status });
      });
      session.on('Fetch.authRequired', ({ frameId, authChallenge: { source = 'Server' } }) =>
        this.askers.set(frameId, source),
      );
      session.on('Page.frameNavigated', ({ frame: { id, url, unreachableUrl, loaderId } }) => {
        const before = this.documents.get(id);
        const isSettled = before?.loaderId === loaderId ? before.isSettled : !this.areStepsRunning;
        this.documents.set(id, { url: unreachableUrl ?? url, loaderId, isSettled });
        arrived({ frameId: id });
      });
      session.on('Page.navigatedWithinDocument', ({ frameId, url }) => {
        const isReturn = this.returning.delete(frameId);
        if (!isReturn)
          this.begun.set(frameId, { kind: 'sameDocument', url, isByPage: true, isOfStep: false });
        arrived({ frameId });
      });
      session.on('Page.javascriptDialogClosed', ({ result }) => {
        // Somebody does not want to leave the page, and nothing has begun.
        if (result) return;
        for (const frameId of this.requested.keys()) arrived({ frameId });
        this.requested.clear();
      });
      session.on('Page.frameStoppedLoading', arrived);
      session.on('Page.frameDetached', arrived);
    });
  }

  last(frame: ChromeFrame): Navigation | undefined {
    return this.begun.get(frame.id);
  }

  /** How the frame has come to the document that it shows. */
  arrival({ id }: ChromeFrame): Arrival {
    const { url = '', loaderId } = this.documents.get(id) ?? {};
    const answer = this.answers.get(id);
    return { url, loaderId, status: answer?.loaderId === loaderId ? (answer?.status ?? 0) : 0 };
  }

  isAskedByProxy({ id }: ChromeFrame): boolean {
    return this.askers.get(id) === 'Proxy';
  }

  /** Whether a step has led there of which nobody knows yet what has come of it. */
  isUnsettled({ id }: ChromeFrame): boolean {
    return this.documents.get(id)?.isSettled === false;
  }

  /** A step has found there what it looked for, or its user hears what is wrong with the page. */
  settle({ id }: ChromeFrame): void {
    const document = this.documents.get(id);
    if (document) document.isSettled = true;
  }

  isLeaving(frame: ChromeFrame): boolean {
    return this.leavingFrame(frame) !== undefined;
  }

  /** The address that the frame, or one around it, waits for. */
  awaited(frame: ChromeFrame): Begun | undefined {
    const { id = '' } = this.leavingFrame(frame) ?? {};
    return this.requested.get(id) ?? this.begun.get(id);
  }

  private leavingFrame(frame: ChromeFrame): ChromeFrame | undefined {
    for (let at: ChromeFrame | null = frame; at; at = at.parentFrame())
      if (this.leaving.has(at.id)) return at;
    return undefined;
  }
}
