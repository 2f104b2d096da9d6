import type { GuideIdentity } from '../../../trainer/store/guide-identity.ts';
import { LocalGuideAgent } from './local-agent.ts';

/** What the application asks of the agent that shows guides inside its windows. */
export interface GuideAgent {
  initialize(options: GuideOptions): void;
  updateOptions(identity: GuideIdentity): void;
  /** The agent's own script has these; its queue, which stands in until then, has not. */
  location?: { setUrl(url: string): void };
  isReady?(): boolean;
  findGuideById?(id: string): Guide | undefined;
}

export interface GuideOptions extends GuideIdentity {
  events: { ready(): void; guidesLoaded(): void; guidesFailed(): void };
  location: { setUrl: string };
}

export interface Guide {
  steps: { show(reason: { reason: 'api' }): void; canShow(): boolean }[];
}

declare global {
  interface Window {
    pendo?: GuideAgent;
    /** Set when the window's agent has started; a second router must not start it again. */
    _pendoIsConfigured?: boolean;
  }
}

/** Calls that the agent's script carries out once it is here. */
const queued = ['initialize', 'identify', 'updateOptions', 'pageLoad', 'track'];

/** The script's address, when it may be loaded: only over an encrypted connection. */
export function guideScript(address: string | undefined): URL | undefined {
  const url = address && URL.canParse(address) ? new URL(address) : undefined;
  return url?.protocol === 'https:' ? url : undefined;
}

/** First thing in a window: the global stands before anybody calls it. */
export function installGuideAgent(script: URL | undefined): void {
  if (!script) {
    window.pendo = new LocalGuideAgent();
    return;
  }
  const calls: unknown[][] = [];
  const queue = Object.fromEntries(
    queued.map(name => [
      name,
      (...args: unknown[]) => calls[name === 'initialize' ? 'unshift' : 'push']([name, ...args]),
    ]),
  );
  window.pendo = Object.assign(queue, { _q: calls }) as unknown as GuideAgent;
  const element = document.createElement('script');
  element.async = true;
  element.src = script.href;
  document.head.append(element);
}
