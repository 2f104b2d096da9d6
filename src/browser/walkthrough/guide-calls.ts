import type { DesktopPage } from '../../platform/index.ts';
import type { GuideIdentity } from '../../trainer/store/guide-identity.ts';

/** The functions here run where a guide agent is. Sent as text, they see nothing but the page and their arguments. */

/** Other sites may have an agent of their own. */
export const isAgentReady = (origin: string): boolean =>
  window.location.origin === origin && (window.pendo?.isReady?.() ?? false);

export const canShowStep = (guideId: string, stepIndex: number): boolean =>
  window.pendo?.findGuideById?.(guideId)?.steps[stepIndex]?.canShow() ?? false;

export const showStep = (guideId: string, stepIndex: number): void =>
  window.pendo?.findGuideById?.(guideId)?.steps[stepIndex]?.show({ reason: 'api' });

/** The path of the page that a step belongs to. */
export const pageOfStep = (guideId: string, stepIndex: number): string | undefined =>
  window.pendo?.findGuideById?.(guideId)?.steps[stepIndex]?.page;

/** The first step up to this one whose field has nothing in it, or -1. A page that was loaded again forgets. */
export const firstEmptyStep = (guideId: string, stepIndex: number): number =>
  window.pendo
    ?.findGuideById?.(guideId)
    ?.steps.findIndex((step, at) => at <= stepIndex && step.isEmpty?.()) ?? -1;

export const dismissGuide = (): void => window.pendo?.onGuideDismissed?.();

/** Who looks at the guide is told to no other site. */
export function changeIdentity(identity: GuideIdentity, origin: string): void {
  if (window.location.origin === origin) window.pendo?.updateOptions(identity);
}

interface AgentStart {
  identity: GuideIdentity;
  /** Of the site that has the agent. */
  origin: string;
  guideId: string;
  messageType: string;
  messages: Record<'ready' | 'loaded' | 'failed', string>;
}

/**
 * False where there is no agent. What it has to say leaves the page in window messages. It says it once more where it was
 * started before our script in the page could pass that on: the person had left the page before for this one.
 */
export function startAgent({ identity, origin, guideId, messageType, messages }: AgentStart): boolean {
  const agent = window.location.origin === origin ? window.pendo : undefined;
  if (!agent) return false;
  const tell = (message: string, fields: object = {}) =>
    window.postMessage({ messageType, payload: { message, ...fields } }, origin);
  const ready = () => tell(messages.ready);
  const guidesLoaded = () =>
    tell(messages.loaded, {
      appropriateWalkthroughGuideLoaded: agent.findGuideById?.(guideId) !== undefined,
    });
  if (!window._pendoIsConfigured) {
    window._pendoIsConfigured = true;
    const guidesFailed = () => tell(messages.failed);
    agent.initialize({ ...identity, events: { ready, guidesLoaded, guidesFailed } });
  } else if (agent.isReady?.()) {
    ready();
    guidesLoaded();
  }
  return true;
}

/** Of the application's own pages only: whoever stands there instead gets nothing to run. */
export const callInWindow = <Args extends unknown[], Result>(
  page: DesktopPage,
  call: (...args: Args) => Result,
  ...args: Args
): Promise<Result> => page.run(`(${call})(...${JSON.stringify(args)})`, 'local') as Promise<Result>;
