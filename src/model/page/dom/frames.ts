import type { BaseEventMessage } from '../index.ts';
import { createBaseEventMessage } from './event-message.ts';
import { VORN_INSERTED_ELEMENTS } from './inserted-elements.ts';
import { createXPathFromElement } from './xpath.ts';

interface IframeInfo extends BaseEventMessage {
  /** The resolved address. */
  absoluteSrc: string;
}

/** The page's own frames, each described as the target of a switch into it. For hosts that list them. */
export function getIframesInfo(): IframeInfo[] {
  return [...document.querySelectorAll('iframe')]
    .filter(iframe => !VORN_INSERTED_ELEMENTS.includes(iframe.id))
    .map(iframe => ({
      ...createBaseEventMessage(
        iframe,
        'record',
        'switch-context-to',
        createXPathFromElement(iframe),
        undefined,
        false,
        false,
      ),
      absoluteSrc: iframe.src,
    }));
}
