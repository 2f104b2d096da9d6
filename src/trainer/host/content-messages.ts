import { RollbarUtil } from '../../model/page/index.ts';
import type { FrameId, TabId } from '../store/slices/training-context.ts';

/** Where a message comes from. */
export interface MessageSender {
  tab?: { id: TabId; [field: string]: unknown };
  frameId?: FrameId;
  origin?: string;
  url?: string;
  [field: string]: unknown;
}

export type SendResponse = (answer?: any) => void;

/** Returns true when it will answer later. */
export type ContentMessageHandler = (
  message: any,
  sender: MessageSender,
  sendResponse: SendResponse,
) => unknown;

/** By the message's `action`. */
const CONTENT_MESSAGE_HANDLERS = new Map<string, ContentMessageHandler>();

export function registerContentMessage(action: string, handler: ContentMessageHandler): void {
  CONTENT_MESSAGE_HANDLERS.set(action, handler);
}

/** What the content script of a frame, or the main process in its place, has to say. Unknown messages are ignored. */
export function handleContentMessage(
  message: any,
  sender: MessageSender = {},
  sendResponse: SendResponse = () => {},
): unknown {
  const handler = CONTENT_MESSAGE_HANDLERS.get(message?.action);
  try {
    return handler?.(message, sender, sendResponse);
  } catch (error) {
    RollbarUtil.error('background message listener error', error, { requestAction: message.action, sender });
    return undefined;
  }
}
