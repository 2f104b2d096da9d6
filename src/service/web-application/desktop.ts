/*
 * Carries messages between this page and the desktop around it. Both directions use the page's own
 * window, so what tellDesktop posts also reaches the listener of onDesktopMessage. The messageType
 * tells them apart: outgoing messages have one, and the listener passes on only messages without
 * it.
 */
import {
  type TrainerMessageToUiAction,
  VORN_APP_MESSAGE_TYPE,
  VORN_DESKTOP_ENVIRONMENT_ACTIVE,
  type VornAppAction,
} from '../../shell/channels/web-application.ts';

export function isInDesktop(): boolean {
  // Only a strict true counts, so a browser that lacks the property gives false.
  return (window as unknown as Record<string, unknown>)[VORN_DESKTOP_ENVIRONMENT_ACTIVE] === true;
}

export function tellDesktop(action: VornAppAction, fields: object = {}) {
  // The spread comes first, so that fields can't replace the messageType or the action.
  window.postMessage({ ...fields, messageType: VORN_APP_MESSAGE_TYPE, action }, window.location.origin);
}

interface DesktopMessage {
  action: TrainerMessageToUiAction;
  [field: string]: unknown;
}

/** The desktop posts inside this very page, so messages of other windows are none of its. */
export function onDesktopMessage(listener: (message: DesktopMessage) => void): () => void {
  const listen = ({ data, origin, source }: MessageEvent) => {
    // A MessageEvent that a script creates and dispatches has a null source unless it names one,
    // hence the second case.
    const isOurs = origin === window.location.origin && (source === window || source === null);
    if (isOurs && typeof data?.action === 'string' && data.messageType === undefined) listener(data);
  };
  window.addEventListener('message', listen);
  // Removal needs the same function object that was added, so the caller has to keep this result
  // and call it when done.
  return () => window.removeEventListener('message', listen);
}
