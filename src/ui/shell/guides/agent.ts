import { GUIDED_WALKTHROUGH_MARKER } from '../../../shell/channels/local-pages.ts';
import { PENDO_TO_SHELL_MESSAGE_TYPE } from '../../../trainer/store/apis/walkthrough-vocabulary.ts';
import type { GuideAgent } from '../../../trainer/store/guide-agent.ts';
import { WalkthroughMessage } from '../../../trainer/store/walkthrough-messages.ts';
import { LocalGuideAgent } from './local-agent.ts';

/** Calls that the agent's script carries out once it is here. */
const queued = ['initialize', 'identify', 'updateOptions', 'pageLoad', 'track'];

/** The script's address, when it may be loaded: only over an encrypted connection. */
export function guideScript(address: string | undefined): URL | undefined {
  const url = address && URL.canParse(address) ? new URL(address) : undefined;
  return url?.protocol === 'https:' ? url : undefined;
}

const known: readonly string[] = Object.values(WalkthroughMessage);

/** What the guides' own code has to say, in the trainer as in the page under test. */
function passOnGuideMessage({ data, source }: MessageEvent): void {
  const { messageType, payload } = data ?? {};
  if (source !== window || messageType !== PENDO_TO_SHELL_MESSAGE_TYPE) return;
  if (known.includes(payload?.message)) window.desktopApi.send(payload.message, payload);
}

/** First thing in a window: the global stands before anybody calls it. */
export function installGuideAgent(script: URL | undefined): void {
  if (!script) {
    const { desktopApi } = window;
    // Only the trainer window of a guided tour has guides to show.
    const isInTour = desktopApi.processArgs?.includes(GUIDED_WALKTHROUGH_MARKER);
    window.pendo = new LocalGuideAgent({
      place: 'trainer',
      guidesAddress: isInTour ? window.__vorn_envConfig.guidesUrl : undefined,
      tell: (...message) => desktopApi.send(...message),
    });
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
  window.addEventListener('message', passOnGuideMessage);
  const element = document.createElement('script');
  element.async = true;
  element.src = script.href;
  document.head.append(element);
}
