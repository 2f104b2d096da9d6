import { getTagNameFromElement, isHtmlElement, parentElementOf } from './element-kinds.ts';

export interface AdjustedTarget {
  /** Begins at the target; absent together with it. */
  path: EventTarget[] | undefined;
  target: Element | undefined;
}

const buttonTags: readonly unknown[] = ['button', 'input'];
const isButton = (target: EventTarget) => buttonTags.includes(getTagNameFromElement(target as Element));

/**
 * The element that an event is recorded against: the button around the icon or text that was hit, and never
 * a mere part of a drawing. `path` is the event's composed path.
 */
export function adjustTarget(target: Element, path: readonly EventTarget[]): AdjustedTarget {
  let adjusted: Element | null = target;
  while (adjusted && !isHtmlElement(adjusted)) adjusted = parentElementOf(adjusted);
  const start = isButton(target) ? -1 : path.findIndex(isButton);
  const button = path[start] as Element | undefined;
  const found = button ?? adjusted;
  if (!found || getTagNameFromElement(found) === 'html') return { path: undefined, target: undefined };
  return { path: path.slice(Math.max(path.indexOf(found), 0)), target: found };
}
