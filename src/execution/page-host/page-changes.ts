import { insertedSelector } from '../../model/page/dom/index.ts';

const isOurs = (node: Node): boolean => node instanceof Element && node.closest(insertedSelector) !== null;

/** Whether the page itself has changed, and not only what we show in it, such as the frame around an element. */
export const hasPageChanged = (changes: MutationRecord[]): boolean =>
  changes.some(({ type, target, addedNodes, removedNodes }) => {
    if (isOurs(target)) return false;
    return type !== 'childList' || ![...addedNodes, ...removedNodes].every(isOurs);
  });
