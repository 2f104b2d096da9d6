import { insertedSelector } from './inserted-elements.ts';

export const anyComingUp = { attributes: true, childList: true, subtree: true };

/** Whether the page may show more to choose from: elements that it has put in, or a layer with words that was hidden before. */
export const bringsUp = (changes: readonly MutationRecord[]): boolean =>
  changes.some(({ type, target, addedNodes }) =>
    type === 'attributes'
      ? isLayer(target as Element) && !isOurs(target as Element)
      : [...addedNodes].some(node => node instanceof Element && !isOurs(node)),
  );

const isOurs = (element: Element): boolean => element.closest(insertedSelector) !== null;

const isLayer = (element: Element): boolean =>
  ['absolute', 'fixed'].includes(getComputedStyle(element).position) &&
  element.checkVisibility({ visibilityProperty: true }) &&
  Boolean(element.textContent?.trim());
