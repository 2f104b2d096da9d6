import { getChildrenShadowRoots } from '../../find/index.ts';
import {
  createBaseEventMessage,
  createXPathFromElement,
  VORN_INSERTED_ELEMENTS,
} from '../../model/page/dom/index.ts';
import type { BaseEventMessage } from '../../model/page/index.ts';
import { getShadowParentsOf, type WithElementSelectors } from './records/shadow-parents.ts';
import { handleTrainerFrameAction, TRAINER_FRAME_ACTION } from './trainer-frames.ts';

/** Window messages by which the frames of a page tell each other where they sit. */
enum FrameTrackingMessage {
  REQUEST_FRAME_INFO = 'vorn-request-frame-info',
  FRAME_INFO = 'vorn-frame-info',
}

/** The element that holds a frame, as the target of a switch into it. */
function createFrameEventMessage(
  frame: Element,
  xPath: string | null,
): BaseEventMessage & WithElementSelectors {
  // Whoever does something in a frame sees it, though it may still be hidden now.
  const visible = 'true';
  const message = { ...createBaseEventMessage(frame, 'record', 'switch-context-to', xPath), visible };
  // The frame may be of another site, which need not know what stands around it.
  const shadowParents = getShadowParentsOf(frame).map(({ target: { localName }, xpath }) => ({
    tag_name: localName,
    xpath,
  }));
  return shadowParents.length ? { ...message, shadowParents } : message;
}

/** What the frame knows of itself. Its element is out of reach in the top page and in a frame of another origin. */
export function describeOwnFrame(): BaseEventMessage {
  const frame = ownFrameElement();
  if (frame) return createFrameEventMessage(frame, null);
  const standIn = document.createElement('iframe');
  standIn.name = window.name;
  standIn.src = window.location.href;
  return createFrameEventMessage(standIn, null);
}

function ownFrameElement(): Element | null {
  try {
    return window.frameElement;
  } catch {
    return null;
  }
}

/** Of the document and of the open shadow roots in it, without the frames that we have put there. */
export function getFrameElements(): HTMLIFrameElement[] {
  const roots = [document, ...getChildrenShadowRoots(document).map(host => host.shadowRoot!)];
  return ['iframe', 'frame']
    .flatMap(tag => roots.flatMap(root => [...root.querySelectorAll<HTMLIFrameElement>(tag)]))
    .filter(frame => !VORN_INSERTED_ELEMENTS.includes(frame.id));
}

export function handleFrameWindowMessage(event: MessageEvent): void {
  const action = event.data?.action;
  if (action === TRAINER_FRAME_ACTION) {
    if (isFromTrainerFrame(event)) handleTrainerFrameAction(event.data);
    return;
  }
  if (action !== FrameTrackingMessage.REQUEST_FRAME_INFO) return;
  event.stopImmediatePropagation();
  for (const frame of getFrameElements()) {
    const frameInfo = createFrameEventMessage(frame, createXPathFromElement(frame));
    frame.contentWindow?.postMessage({ action: FrameTrackingMessage.FRAME_INFO, frameInfo }, '*');
  }
}

/** The panel itself, a frame inside it, or a script of this very page. */
function isFromTrainerFrame({ source, data }: MessageEvent): boolean {
  if (source === window) return true;
  const panel = document.getElementById(String(data.frameName));
  const frames = [panel, ...(panel?.querySelectorAll('iframe') ?? [])] as (HTMLIFrameElement | null)[];
  return frames.some(frame => frame?.contentWindow === source && source !== null);
}

/** The parent may still be starting. */
const askAgainMs = 500;
const maxRequests = 20;

let hasArrived = false;

/** Calls back each time that the parent tells this frame where it sits. */
export function listenForOwnFrame(onFrameInfo: (frameInfo: BaseEventMessage) => void): void {
  window.addEventListener(
    'message',
    event => {
      if (event.data?.action !== FrameTrackingMessage.FRAME_INFO) return;
      event.stopImmediatePropagation();
      if (event.source !== window.parent) return;
      hasArrived = true;
      onFrameInfo(event.data.frameInfo);
    },
    true,
  );
  window.addEventListener('message', handleFrameWindowMessage, true);
}

/** Steps can go into this frame only when its element is known. */
export async function ensureContentIsTracked(): Promise<void> {
  if (window === window.parent) return;
  for (let request = 0; request < maxRequests && !hasArrived; request++) {
    window.parent.postMessage({ action: FrameTrackingMessage.REQUEST_FRAME_INFO }, '*');
    await new Promise(resolve => setTimeout(resolve, askAgainMs));
  }
  if (!hasArrived) throw new Error('The page around this frame does not say which element holds it.');
}
