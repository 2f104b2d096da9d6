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

export type SendResponse = (answer?: unknown) => void;

/** Returns true when it will answer later. Each names the fields of its own message, which a method's type accepts. */
export type ContentMessageHandler = {
  take(message: object, sender: MessageSender, sendResponse: SendResponse): unknown;
}['take'];

/** By the message's `action`. */
const CONTENT_MESSAGE_HANDLERS = new Map<string, ContentMessageHandler>();

export function registerContentMessage(action: string, handler: ContentMessageHandler): void {
  CONTENT_MESSAGE_HANDLERS.set(action, handler);
}

/** What the content script of a frame, or the main process in its place, has to say. Unknown messages are ignored. */
export function handleContentMessage(
  message: { action?: string; [field: string]: unknown } | undefined,
  sender: MessageSender = {},
  sendResponse: SendResponse = () => {},
): unknown {
  const handler = message?.action && CONTENT_MESSAGE_HANDLERS.get(message.action);
  if (!handler) return undefined;
  try {
    return handler(message, sender, sendResponse);
  } catch (error) {
    RollbarUtil.error('background message listener error', error, { requestAction: message.action, sender });
    return undefined;
  }
}
