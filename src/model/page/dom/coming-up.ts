import { insertedSelector } from './inserted-elements.ts';

const anyComingUp = { attributes: true, childList: true, subtree: true };

/** In the page, and in the components around what has the keyboard, which keep their changes to themselves. */
export function watchComingUp(observer: MutationObserver): void {
  observer.observe(document, anyComingUp);
  for (let root = document.activeElement?.shadowRoot; root; root = root.activeElement?.shadowRoot)
    observer.observe(root, anyComingUp);
}

/** Whether the page may show more to choose from: elements that it has put in, or a layer with words that was hidden before. */
export const bringsUp = (changes: readonly MutationRecord[]): boolean =>
  changes.some(({ type, target, addedNodes }) =>
    type === 'attributes'
      ? isLayer(target as Element) && !isOurs(target as Element)
      : [...addedNodes].some(node => node instanceof Element && !isOurs(node)),
  );

const isOurs = (element: Element): boolean => element.closest(insertedSelector) !== null;

/** What holds the field itself is a part of the page. */
const isLayer = (element: Element): boolean =>
  !element.contains(document.activeElement) &&
  ['absolute', 'fixed'].includes(getComputedStyle(element).position) &&
  element.checkVisibility({ visibilityProperty: true }) &&
  Boolean(element.textContent?.trim());
