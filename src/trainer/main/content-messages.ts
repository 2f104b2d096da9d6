import type { FrameId, TabId } from '../store/slices/training-context.ts';

/** The frame that a message comes from. */
export interface MessageSender {
  tab?: { id: TabId; [field: string]: unknown };
  frameId?: FrameId;
  origin?: string;
  url?: string;
  [field: string]: unknown;
}

/** Returns true when it will answer later. */
export type ContentMessageHandler = (
  message: any,
  sender: MessageSender,
  sendResponse: (answer?: any) => void,
) => unknown;

/** By the message's `action`. */
export const CONTENT_MESSAGE_HANDLERS = new Map<string, ContentMessageHandler>();

export function registerContentMessage(action: string, handler: ContentMessageHandler): void {
  CONTENT_MESSAGE_HANDLERS.set(action, handler);
}
