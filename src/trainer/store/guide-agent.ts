import type { GuideIdentity } from './guide-identity.ts';

/**
 * What the application asks of the agent that shows guides: in its own windows, and in the page on which new users take
 * the guided tour.
 */
export interface GuideAgent {
  initialize(options: GuideOptions): void;
  updateOptions(identity: GuideIdentity): void;
  /** The agent's own script has these; its queue, which stands in until then, has not. */
  location?: { setUrl(url: string): void };
  isReady?(): boolean;
  findGuideById?(id: string): Guide | undefined;
  /** Takes away what is shown. */
  onGuideDismissed?(): void;
}

export interface GuideOptions extends GuideIdentity {
  events: { ready(): void; guidesLoaded(): void; guidesFailed(): void };
  location?: { setUrl: string };
}

export interface Guide {
  steps: {
    show(reason: { reason: 'api' }): void;
    canShow(): boolean;
    /** The path of the only page that can show it, where the agent knows it. */
    page?: string | undefined;
    /** Whether it is about a field of this page with nothing in it. */
    isEmpty?(): boolean;
  }[];
}

declare global {
  interface Window {
    pendo?: GuideAgent;
    /** Set when the window's agent has started; it must not be started again. */
    _pendoIsConfigured?: boolean;
  }
}
